#pragma once
void RegisterAgentTypes();  // the classes of this folder that saves or content may name
