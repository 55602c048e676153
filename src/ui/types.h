#pragma once
void RegisterUiTypes();  // the classes of this folder that content may name
