#pragma once

namespace Controls {
void RegisterTypes();  // the classes that content may name
}
