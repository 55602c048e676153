#pragma once
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"
#include "stage/engine_test.h"
#include "stage/picture.h"

// The whole engine off screen, for tests that play like a person: they touch what they see and read what it says.
//   Tap("Build");
//   RunSeconds(60);
//   EXPECT_TRUE(Sees("The stove is lonely"));
//
// Each step takes the frames it needs. One that cannot be done throws, says why, and lists what there is to see.
class Stage : public EngineTest {
protected:
    // A place to touch: a pixel (y up), a text on the screen, or the name of an object, also one in the world.
    struct Spot {
        Spot(vec2 pixel) : pixel(pixel) {}
        Spot(std::string_view thing) : thing(thing) {}
        Spot(const char* thing) : thing(thing) {}
        vec2 pixel{0};
        std::string thing;
    };

    explicit Stage(ivec2 window = {540, 960});
    // Draws what somebody looks at, and a frame now and then. `Engine::DrawOnRequest(false)` afterwards draws all.
    void StartEngine(bool isSeen = true);

    void Tap(const Spot& spot);
    void Press(const Spot& spot);  // holds, until `Release`
    void DragBy(vec2 pixels);      // what is held, over some frames
    void Release();
    void Drag(const Spot& spot, vec2 pixels);
    void Wheel(const Spot& spot, float notches);
    void Back();  // the Escape key

    // Of several the topmost. `Find` throws when there is none.
    SceneObject& Find(std::string_view textOrName);
    template <class T>
    T& Find(std::string_view textOrName) {
        return *Find(textOrName).template Above<T>();
    }
    bool Sees(std::string_view textOrName);
    std::vector<std::string> Texts();  // everything there is to read, in drawing order

    bool RunUntil(const std::function<bool()>& happens, double seconds = 60);  // false: it never did
    Picture Look();                      // the next frame; `Look().Save("build/x.png")`
    void Keep(const std::string& name);  // for people who want to see the pictures

private:
    vec2 Where(const Spot& spot);
    SceneObject* Search(std::string_view textOrName);
    vec2 finger{0};
};
