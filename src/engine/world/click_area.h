#pragma once
#include "engine/world/box_area.h"
#include "engine/world/camera.h"

// Takes the pointer where no interface does.
class ClickArea : public BoxArea {
public:
    static Weak<SceneObject> Under(const Ray& ray);  // the nearest; none when it meets no area

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::optional<float> DistanceOn(const Ray& ray) const;
};
