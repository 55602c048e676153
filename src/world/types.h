#pragma once
void RegisterWorldTypes();  // the classes of this folder that saves or content may name
