#pragma once
void RegisterAllTypes();  // every class that saves or content may name; once is enough
