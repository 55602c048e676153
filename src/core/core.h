#pragma once

// Entities, components, controllers, saves, state machines.
namespace Core {
void RegisterTypes();  // every class that saves or content may name; once
}  // namespace Core
