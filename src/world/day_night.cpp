/*
 * Colours the materials of a center by its time of day and by fog. UpdateTint runs on a slow
 * timer, blends the two presets around the current time and writes the result to the start
 * materials, the outdoor copies of skins and the lights. Fog has a timer of its own, which MoveFog
 * starts and StepFog ends when the transition is complete. OnAwake has to come first, as it
 * records the alphas that lights and mist are scaled from.
 */
#include "world/day_night.h"

#include <algorithm>

#include "engine/flow/loop.h"
#include "world/center_time.h"

namespace {
constexpr float fogInterval = 0.07f, tintInterval = 2.17f;  // seconds
constexpr float hourOnPeople = 0.6f;                        // the rest is as indoors: at night one still finds them

TimeSpan StartOf(const DayNightPreset& preset) { return preset.start.ToTimeSpan(); }

// On from one time of day to the next such time.
TimeSpan Forward(TimeSpan from, TimeSpan to) { return to >= from ? to - from : to - from + std::chrono::hours(24); }
}  // namespace

void DayNightPresetsConfig::OnLoaded() {
    // GetPresets takes the first or last preset when it wraps around midnight, so there must be
    // one.
    if (presets.empty()) throw Error("{} needs a preset at least.", Name());
    std::ranges::stable_sort(presets, {}, StartOf);
}

std::pair<const DayNightPreset&, const DayNightPreset&> DayNightPresetsConfig::GetPresets(TimeSpan timeOfDay) const {
    // Finds the first preset that starts later than now; the one before it is in force. With
    // starts at 06:00 and 20:00, noon gives 06:00 and 20:00, while both 22:00 and 03:00 give 20:00
    // and 06:00. A single preset is returned as both.
    auto next = std::ranges::upper_bound(presets, timeOfDay, {}, StartOf);
    return {next == presets.begin() ? presets.back() : next[-1], next == presets.end() ? presets.front() : *next};
}

void DayNightMaterialsController::OnAwake() {
    currentHeight = fogConfig->startHeight;
    currentFalloff = fogConfig->startFalloff;
    // The alphas set in the materials are the full strength. They are matched by index later, so
    // the material lists must keep their order and length.
    for (const Ref<Material>& material : lightMaterials) atNight.push_back(material->tintColor.a);
    for (const Ref<Material>& material : mistMaterials) inFog.push_back(material->tintColor.a);
    ShowMist(0);
}

template <class Change>
void DayNightMaterialsController::ForAll(Change change) {
    for (const Ref<Material>& material : startMaterials) change(*material);
    // Only the outdoor copies are changed; the indoor skins keep their look.
    for (auto& [material, copy] : skins) change(*copy);
}

// ---- by the hour

void DayNightMaterialsController::Activate(CenterTimeController& clock) {
    centerTimeController = clock;
    isActive = true;
    sub = Every(tintInterval, [this] { UpdateTint(); });
    // Paints at once, as the timer would leave the old colours until its first turn.
    UpdateTint();
}

void DayNightMaterialsController::Deactivate() {
    isActive = false;
    sub.End();
    fogTransitionSub.End();
}

void DayNightMaterialsController::UpdateTint() {
    if (!centerTimeController) return;
    TimeSpan now = centerTimeController->CenterTimeOfDay();
    auto [before, after] = config->GetPresets(now);
    // From 20:00 to 06:00 is 36000 seconds; at 01:00, 18000 have passed and t is 0.5. With a
    // single preset the span is 0, and t stays 0 instead of dividing by it.
    double span = TotalSeconds(Forward(StartOf(before), StartOf(after)));
    double elapsed = std::floor(TotalSeconds(Forward(StartOf(before), now)));
    float t = span > 0 ? std::clamp(float(elapsed / span), 0.f, 1.f) : 0.f;
    currentTint = glm::mix(before.tint, after.tint, t);
    currentSaturation = glm::mix(before.saturation, after.saturation, t);
    for (const Ref<Material>& material : startMaterials) {
        material->tintColor = currentTint;
        material->saturation = currentSaturation;
    }
    for (auto& [indoors, outdoors] : skins) TintSkin(*indoors, *outdoors);
    float brightness = glm::dot(vec3(currentTint), vec3(0.299f, 0.587f, 0.114f));
    // Lights are out at a brightness of 0.9 or more and full from about 0.57 down; at 0.75 they
    // have 0.45 of their strength.
    ShowLights(std::clamp((0.9f - brightness) * 3, 0.f, 1.f));
}

void DayNightMaterialsController::TintSkin(const Material& indoors, Material& outdoors) const {
    // An indoor value of 1 under an hour's tint of 0.5 becomes 0.7.
    outdoors.tintColor = glm::mix(indoors.tintColor, currentTint, hourOnPeople);
    outdoors.saturation = glm::mix(indoors.saturation, currentSaturation, hourOnPeople);
}

void DayNightMaterialsController::ShowLights(float darkness) {
    // Scales the recorded alpha, not the current one, which would fade further with every update
    // and never come back from 0.
    for (size_t i = 0; i < lightMaterials.size(); i++) lightMaterials[i]->tintColor.a = atNight[i] * darkness;
}

Ref<Material> DayNightMaterialsController::IndoorsMaterial(const Ref<Material>& material) const {
    for (const auto& [indoors, outdoors] : skins)
        if (outdoors == material) return indoors;
    return material;
}

Ref<Material> DayNightMaterialsController::OutdoorsMaterial(const Ref<Material>& material) {
    // Asking with a copy returns that same copy, so no copy is made of a copy.
    for (const auto& [indoors, outdoors] : skins)
        if (indoors == material || outdoors == material) return outdoors;
    // One copy serves everyone who asks for this material, so a change by the hour reaches them
    // all.
    Ref<Material> copy = skins.emplace_back(material, Copy(*material)).second;
    // Before activation there is no tint of the hour to apply; the UpdateTint in Activate makes up
    // for it. The fog values are set in any case, since StepFog may not run again for a long time.
    if (isActive) TintSkin(*material, *copy);
    copy->fogYStartPos = currentHeight;
    copy->fogHeight = currentFalloff;
    copy->fogColor = fogConfig->color;
    return copy;
}

// ---- fog

void DayNightMaterialsController::MoveFog(bool rising) {
    isFogRising = rising;
    // Starting at the far end makes the first StepFog overshoot, apply the final values and stop.
    // While active, the elapsed time is kept, so fog that turns halfway goes back from where it
    // is.
    if (!isActive)
        elapsedFogTransition = rising ? fogConfig->transitionTime : 0;  // he comes into weather that is there
    fogTransitionSub = Every(fogInterval, [this] { StepFog(); });
}

void DayNightMaterialsController::StepFog() {
    elapsedFogTransition += isFogRising ? fogInterval : -fogInterval;
    float within = std::clamp(elapsedFogTransition, 0.f, fogConfig->transitionTime);
    // The timer ends on going past either end, yet the rest still runs and sets the exact final
    // values. With a transition of 1 second, the 15th step reaches 1.05 and is cut to 1. The
    // transition time has to be above 0, as it divides below.
    if (elapsedFogTransition != within) fogTransitionSub.End();
    elapsedFogTransition = within;
    float risen = within / fogConfig->transitionTime;
    currentHeight = glm::mix(fogConfig->startHeight, fogConfig->targetHeight, risen);
    currentFalloff = glm::mix(fogConfig->startFalloff, fogConfig->targetFalloff, risen);
    ForAll([this](Material& material) {
        material.fogYStartPos = currentHeight;
        material.fogHeight = currentFalloff;
        material.fogColor = fogConfig->color;
    });
    ShowMist(risen);
    for (const Ref<Material>& material : shadowMaterials)
        material->brightness = glm::mix(fogConfig->startBrightness, fogConfig->targetBrightness, risen);
}

void DayNightMaterialsController::ShowMist(float risen) {
    for (size_t i = 0; i < mistMaterials.size(); i++) mistMaterials[i]->tintColor.a = inFog[i] * risen;
}

void DayNightMaterialsController::OnDestroy() {
    // The timers end first, so that no later turn repaints what is reset here.
    Deactivate();
    // Full strength puts back the alphas recorded in OnAwake.
    ShowLights(1);
    ShowMist(1);
    // A newly made material supplies the default values, so the start and shadow materials keep
    // neither the hour nor the fog.
    const Material neutral;
    ForAll([&](Material& material) {
        material.tintColor = neutral.tintColor;
        material.saturation = neutral.saturation;
        material.fogYStartPos = neutral.fogYStartPos;
        material.fogHeight = neutral.fogHeight;
        material.fogColor = neutral.fogColor;
    });
    for (const Ref<Material>& material : shadowMaterials) material->brightness = neutral.brightness;
}
