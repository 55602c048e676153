#pragma once

class SceneObject;
class Template;

// Lets a person stand in a picture, in place of whoever stood there. `stand` hangs below a ModelView whose origin is at
// its lower edge; `height` is that of the picture.
enum class Portion { HeadAndShoulders, Whole };
void LetStand(const Template& look, SceneObject& stand, float height, Portion portion);
