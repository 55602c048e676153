#pragma once
void RegisterScreenTypes();  // the classes of this folder that content may name
