#include "engine/canvas/layout.h"

void Layout::Run() {}
void Layout::Rebuild(Rect&) {}
