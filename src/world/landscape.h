#pragma once
#include "engine/content/content.h"
#include "engine/world/shape.h"

class Random;

// What lies around a hospital, drawn with a few numbers. It is made when the scene awakes, always the same.

// Where no Woods of the same scene grow, if they stand as high as this lies.
struct IClearing {
    virtual bool Covers(vec2 point, float margin) const = 0;  // x and z of the world
    virtual float Height() const = 0;
};

class Clearing : public Behaviour, public IClearing {
public:
    vec2 size{10};
    FIELDS(size);
    bool Covers(vec2 point, float margin) const override;
    float Height() const override { return Owner().World().position.y; }
};

// A road, a river, a path: strips along a smooth line. Lies in the Shapes beside it.
class Ribbon : public Behaviour, public IClearing {
public:
    struct Strip {
        std::string color;
        float width = 1, aside = 0;  // aside: of the line, to the right
        float height = 0;            // of its upper side
        float dash = 0, gap = 0;     // lengths; without a dash it is unbroken
        Solid solid{};
        FIELDS(color, width, aside, height, dash, gap, solid);
    };
    std::vector<vec2> points;  // x and z
    float step = 4;            // from bend to bend; a straight line has none
    std::vector<Strip> strips;
    FIELDS(points, step, strips);

    bool Covers(vec2 point, float margin) const override;
    float Height() const override { return Owner().World().position.y; }

private:
    void OnAwake() override;
    const std::vector<vec2>& Line() const;
    mutable std::vector<vec2> line;
};

// The same thing again and again along straight lines, as fences and lamps stand.
class Row : public Behaviour {
public:
    Ref<Template> of;
    std::vector<vec2> points;
    float step = 5;
    bool joined = true;  // each piece reaches to the next and is stretched for it; else one stands at every step
    FIELDS(of, points, step, joined);

private:
    void OnAwake() override;
};

// Trees, rocks or whatever grows in groups.
class Woods : public Behaviour {
public:
    std::vector<Ref<Template>> of;  // named twice: twice as often
    std::vector<vec4> groves;       // x, height, z and radius
    float distance = 7;             // between two of them, about
    vec2 sizes{0.8f, 1.4f};
    float lift = 0;  // each one lies so much higher than the one before: for what lies flat. It minds no clearing
    FIELDS(of, groves, distance, sizes, lift);

private:
    void OnAwake() override;
    void Grow(vec4 grove, const std::vector<Weak<IClearing>>& clearings, std::vector<vec2>& grown, Random& chance);
};
