#include "engine/world/animator.h"

#include "engine/base/log.h"
#include "engine/base/name_hash.h"
#include "engine/base/random.h"
#include "engine/scene/wired_event.h"
#include "engine/world/camera.h"
#include "engine/world/motion.h"
#include "engine/world/running_list.h"

namespace {
constexpr int32_t idle = NameHash("Idle");
RunningList<Animator> running;

// What the camera sees in this frame, and so much around it that whoever comes into the picture stands as he should.
class Sight {
public:
    void Look() {
        camera = Camera::Newest();
        if (!camera) return;
        Box window = camera->PixelRect();
        view = camera->View();
        unit = 1.f / (camera->size * vec2(window.width / window.height, 1));
    }
    bool Has(const SceneObject& body, const PreparedClip* clip) const {  // or what the clip sends out
        if (!camera) return true;
        constexpr float around = 12;  // units: more than a shadow is long
        vec2 at(view * body.WorldMatrix()[3]), reach = 1.f + unit * (around + (clip ? clip->reach : 0));
        return (std::abs(at.x) < reach.x && std::abs(at.y) < reach.y) || IsInInterface(body);
    }

private:
    static bool IsInInterface(const SceneObject& body) {  // as a portrait; the camera has no part in it
        const SceneObject* at = &body;
        while (at && !at->Placement()) at = at->Parent().Get();
        return at;
    }
    const Camera* camera = nullptr;
    mat4 view{1};
    vec2 unit{1};  // of the world, in the window
};
Sight sight;

SceneObject* FindBelow(const SceneObject& object, std::string_view name) {
    for (const Ref<SceneObject>& child : object.Children()) {
        if (child->Name() == name) return child.Get();
        if (SceneObject* found = FindBelow(*child, name)) return found;
    }
    return nullptr;
}
}  // namespace

void Animator::AdvanceAll(float seconds) {
    sight.Look();
    running.Each([seconds](Animator& one) {
        if (one.Running()) one.Advance(seconds);
    });
}

void Animator::OnEnable() {
    running.Add(*this);
    if (state || !clips) return;
    Choose(idle);
    Enter(idle, clip && clip->loop ? Chance().Float(0, clip->length) : 0, 0);  // or a crowd breathes as one
}

void Animator::OnDisable() {
    running.Remove(*this);
    if (Owner().ActiveInHierarchy()) return;
    for (Part& part : parts) part.Show({});
    entries++;
    clip = nullptr;
    state = queued = 0;
    time = fadeLeft = 0;
}

void Animator::Play(int32_t to, float normalizedTime) {
    if (Choose(to)) Enter(to, clip ? normalizedTime * clip->length : 0, 0);
}

void Animator::CrossFade(int32_t to, float seconds, float startSeconds) {
    if (Choose(to)) Enter(to, startSeconds, seconds);
}

void Animator::Queue(int32_t next) { queued = next; }

// Draws the clip for a state; false when there is no such state, and then nothing has changed.
bool Animator::Choose(int32_t to) {
    if (!clips) return false;
    if (bound != clips) Bind();
    const std::vector<PreparedClip>* found = bound->Find(to);
    if (!found && to != idle) {
        bound->ReportMissing(to);
        return false;
    }
    clip = found ? &(*found)[size_t(Chance().Int(0, int(found->size())))] : nullptr;
    return true;
}

void Animator::Enter(int32_t to, float start, float fadeSeconds) {
    int entry = ++entries;
    int32_t left = std::exchange(state, to);
    queued = 0;
    StandAt(start);
    FadeFromHere(fadeSeconds);
    ShowPose();

    if (left) onExit.Publish(left);
    if (entry == entries) onEnter.Publish(to);
}

void Animator::FadeFromHere(float seconds) {
    fade = fadeLeft = std::max(seconds, 0.0f);
    if (fade > 0)
        for (Part& part : parts) part.before = part.shown;
}

void Animator::BeginRound() {
    constexpr float betweenClips = 0.3f;
    time = 0;
    nextEvent = 0;
    const PreparedClip* last = clip;
    if (last->varies && Choose(state) && clip != last) FadeFromHere(betweenClips / std::max(speed, 1.f));
}

// An event at the very point is skipped, unless that is the clip's beginning.
void Animator::StandAt(float seconds) {
    time = 0;
    nextEvent = 0;
    if (!clip || !(seconds > 0)) return;
    time = clip->loop ? std::fmod(seconds, clip->length) : std::min(seconds, clip->length);
    while (time > 0 && nextEvent < clip->events.size() && clip->events[nextEvent].at <= time) nextEvent++;
}

void Animator::Bind() {
    float normalizedTime = NormalizedTime();
    const PreparedClip* same = bound == clips ? clip : nullptr;
    entries++;
    fadeLeft = 0;
    for (Part& part : parts) part.Rest();  // so that it can be read anew
    parts.clear();
    bound = clips;
    clip = nullptr;
    if (!bound) return;
    for (const std::string& name : bound->PartNames()) {
        Part& part = parts.emplace_back();
        part.object = FindBelow(Owner(), name);
        if (!part.object) continue;
        part.position = part.object->Local().position;
        part.rotation = part.object->Local().rotation;
        part.scale = part.object->Scale();
    }
    const std::vector<PreparedClip>* found = bound->Find(state);
    clip = same || !found ? same : &found->front();
    StandAt(clip ? normalizedTime * clip->length : 0);
    ShowPose();
}

// The play head stops at each event, calls, and goes on at the speed it then finds. Where nobody sees them, parts
// take a pose only for an event and where they come to rest. What doesn't repeat itself may lead far: a truck's
// arrival.
void Animator::Advance(float seconds) {
    float before = time;
    bool fading = fadeLeft > 0;
    fadeLeft = std::max(fadeLeft - seconds, 0.0f);
    Ref<Clips> held = bound;  // an event may dress this anew
    int entry = entries;
    bool isOver = false;
    while (clip && speed > 0) {
        float rate = Rate();
        bool atEvent = nextEvent < clip->events.size();
        float stop = atEvent ? clip->events[nextEvent].at : clip->length;
        float needed = (stop - time) / rate;
        if (needed > seconds) {
            time += seconds * rate;
            break;
        }
        seconds -= needed;
        time = stop;
        if (atEvent) {
            const ClipEvent& event = clip->events[nextEvent++];
            ShowPose();
            Guard(event.call, {}, [&] { CallByName(Owner(), event.call, event.with); });
            if (entry != entries || !Running()) return;
        } else if (queued) {
            entry++;
            Play(std::exchange(queued, 0));
            if (entry != entries) return;
        } else if (clip->loop) {
            BeginRound();
        } else {
            isOver = true;
            break;
        }
    }
    bool rests = isOver || (fading && fadeLeft == 0);
    bool isSeen = Motion::IsSeen() && (clip || fading) && ((clip && !clip->loop) || sight.Has(Owner(), clip));
    if (rests ? time != before || fading : isSeen) ShowPose();
}

void Animator::ShowPose() {
    size_t track = 0;
    for (size_t i = 0; i < parts.size(); i++) {
        PartPose pose;  // a part that the clip does not name goes back to rest
        if (clip && track < clip->parts.size() && clip->parts[track] == i) pose = clip->At(time, track++);
        if (fadeLeft > 0) pose = Mix(parts[i].before, pose, 1 - fadeLeft / fade);
        parts[i].Show(pose);
    }
}

void Animator::Part::Show(const PartPose& pose) {
    SceneObject* to = object.Get();
    if (!to || pose == shown) return;
    to->SetLocal({position + pose.move, pose.turn * rotation});
    if (pose.scale != shown.scale) to->SetScale(scale * pose.scale);
    shown = pose;
}

void Animator::Part::Rest() {
    if (!object) return;
    object->SetLocal({position, rotation});
    object->SetScale(scale);
    shown = {};
}
