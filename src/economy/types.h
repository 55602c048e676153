#pragma once
void RegisterEconomyTypes();  // the classes of this folder that saves or content may name
