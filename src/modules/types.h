#pragma once
void RegisterModuleTypes();  // the classes of this folder that saves or content may name
