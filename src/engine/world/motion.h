#pragma once

// What moves by itself in the world: animators, walking agents and trigger volumes, in this order.
namespace Motion {
void Start(bool isSeen = true);  // from now on they move with every frame
bool IsSeen();
void RegisterTypes();  // the classes that content may name
}  // namespace Motion
