#pragma once

#include "app/time/time_values.h"
#include "engine/content/content.h"
#include "engine/world/material.h"

class CenterTimeController;

struct DayNightPreset {
    IntradayTime start;
    Color tint = White;
    float saturation = 1;
    FIELDS(start, tint, saturation);
};

// The light of a place over a day, by rising start; between two of them it blends.
class DayNightPresetsConfig : public Asset {
public:
    std::vector<DayNightPreset> presets;
    FIELDS(presets);
    std::pair<const DayNightPreset&, const DayNightPreset&> GetPresets(TimeSpan timeOfDay) const;  // before, after
    void OnLoaded() override;
};

// Fog that lies on the ground, and what it looks like risen.
class FogPresetConfig : public Asset {
public:
    float startHeight = -98.5f, startFalloff = -20, startBrightness = 0;
    float targetHeight = -28.5f, targetFalloff = 50, targetBrightness = -0.884f;
    float transitionTime = 5;  // seconds
    Color color = Material().fogColor;
    FIELDS(startHeight, startFalloff, startBrightness, targetHeight, targetFalloff, targetBrightness, transitionTime,
           color);
};

// Gives the land the colours of the hour, and fog when asked to. The materials are shared: once the center is left they
// are as they were.
class DayNightMaterialsController : public Behaviour {
public:
    Ref<DayNightPresetsConfig> config;
    Ref<FogPresetConfig> fogConfig;
    std::vector<Ref<Material>> startMaterials;   // of the land
    std::vector<Ref<Material>> shadowMaterials;  // whose shade grows lighter in fog
    std::vector<Ref<Material>> lightMaterials;   // of light that lies on the ground: none by day
    std::vector<Ref<Material>> mistMaterials;    // of banks of mist: seen as far as the fog has risen
    FIELDS(config, fogConfig, startMaterials, shadowMaterials, lightMaterials, mistMaterials);

    void Activate(CenterTimeController& clock);
    void Deactivate();
    void EnableFog() { MoveFog(true); }
    void DisableFog() { MoveFog(false); }
    CALLS(EnableFog, DisableFog);

    // What somebody wears outdoors: a copy that takes part in all this. And back.
    Ref<Material> OutdoorsMaterial(const Ref<Material>& material);
    Ref<Material> IndoorsMaterial(const Ref<Material>& material) const;

private:
    void OnAwake() override;
    void OnDestroy() override;
    void UpdateTint();
    void TintSkin(const Material& indoors, Material& outdoors) const;
    void ShowLights(float darkness);  // 0..1
    void ShowMist(float risen);
    void MoveFog(bool rising);
    void StepFog();
    template <class Change>
    void ForAll(Change change);

    std::vector<std::pair<Ref<Material>, Ref<Material>>> skins;  // with their outdoor copies
    std::vector<float> atNight, inFog;  // how strong `lightMaterials` and `mistMaterials` are then
    Weak<CenterTimeController> centerTimeController;
    Subscription sub, fogTransitionSub;
    Color currentTint = White;
    float currentSaturation = 1, currentHeight = 0, currentFalloff = 0;
    float elapsedFogTransition = 0;
    bool isActive = false, isFogRising = false;
};
