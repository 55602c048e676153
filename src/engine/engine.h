#pragma once

// The engine as a whole: its parts in their order.
namespace Engine {
void RegisterTypes();  // every class that content may name; once
}  // namespace Engine
