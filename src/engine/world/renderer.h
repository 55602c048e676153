#pragma once
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/world/material.h"
#include "engine/world/shape.h"

class Model;
class Renderer;

// A body of boxes, tubes and balls, drawn by the nearest Renderer above.
class Shapes : public Behaviour {
public:
    std::vector<Shape> shapes;  // a change shows when this is enabled again
    FIELDS(shapes);

protected:
    void OnEnable() override { TellRenderer(); }
    void OnDisable() override { TellRenderer(); }
    void OnNewParent() override { TellRenderer(); }

private:
    friend class Renderer;
    void TellRenderer();
    Weak<Renderer> drawnBy;
};

// Who has this on its object draws the renderers below by itself, as it were a world of its own: cameras leave them
// out.
struct IStage {
    virtual ~IStage() = default;
};

// Draws the Shapes of its object and of all below, down to the next Renderer, in one material.
class Renderer : public Behaviour {
public:
    ~Renderer() override { ForgetParts(); }
    Ref<Material> material;  // none: as it is, in full sun
    FIELDS(material, colors);

    const std::map<std::string, Color>& Colors() const { return colors; }  // for the names that the shapes use
    void Paint(std::map<std::string, Color> with);

    Bounds WorldBounds() const;  // also while it is off

    // For whoever draws. `Refresh` takes over what has changed since the last call and says whether anything has.
    bool Refresh();
    void Release();  // what it took over: by whoever refreshed it without switching it on
    const Model* Body() const { return model.Get(); }    // none without shapes
    std::span<const vec4> Rows() const { return rows; }  // its colours, then three rows of a matrix for each part
    float Scale() const;                                 // of its first part
    const Bounds& LastBounds() const { return bounds; }
    const SceneObject* Stage() const { return stage.Get(); }  // what `Rows` are measured from; none: the world
    static std::span<const Ref<Renderer>> All();              // that are on

    struct Rest {            // for the picture of what stands
        int frames = 0;      // unchanged for so long
        bool moves = false;  // has ever changed
        bool still = false;  // in the picture
    } rest;
    static std::vector<Bounds> TakeGone();  // places of those in the picture that were switched off since the last call

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnNewParent() override { stale = true; }

private:
    friend class Shapes;
    void Collect();
    void ForgetParts();
    bool PlaceParts();

    bool stale = true;
    bool moved = true;  // has any of `parts`; they say so
    Ref<SceneObject> stage;
    Ref<Material> lastMaterial;
    Ref<Model> model;
    std::vector<Ref<SceneObject>> parts;  // none while off: they own this
    Bounds bounds;
    std::vector<vec4> rows;
    size_t place = 0;  // among the running ones
    std::map<std::string, Color> colors;
};
