#pragma once
void RegisterProgressionTypes();  // the classes of this folder that content may name
