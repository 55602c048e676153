#pragma once
void RegisterServiceTypes();  // the classes of this folder that content may name
