#pragma once

class Rect;
class SceneObject;

// Whether two rectangles of the interface share more than an edge.
bool Overlaps(const Rect& target, const Rect& area);
