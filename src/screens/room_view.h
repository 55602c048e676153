#pragma once
#include "engine/scene/scene_object.h"
#include "engine/world/shape.h"

class ModuleController;
class Rect;
class SkinSwitcher;

// Beside the screen of a room: keeps the whole room in the part of the window that the screen leaves free, whatever the
// size of either. After the last room one sees as much as before the first. A tap on the ground leaves the room.
class RoomView : public Behaviour {
public:
    Weak<Rect> sheet, header;  // what lies over the world: along the lower rim, and in the upper left corner
    Weak<SkinSwitcher> skins;  // by `ModulesExtensions::SkinIndex`
    Weak<Rect> steps;          // the keys to other rooms, over the sheet, or beside it in a wide window
    float highestSheet = 0;    // of the usual rooms
    FIELDS(sheet, header, skins, steps, highestSheet);

    void Show(const ModuleController& module);
    void Show(const Bounds& piece);  // of the room; the view moves no further than it must
    void End();

private:
    void OnDisable() override { End(); }
    void OnLateUpdate(float) override;
    Box FreePart() const;  // above the sheet, where one looks for the room
    void KeepSteps();

    void WatchGround();
    Weak<SceneObject> ground;
    std::optional<Bounds> room;
    std::optional<Box> framed;  // the free part that it stands in
    int framesToSettle = 0;
    bool isOpen = false;
};
