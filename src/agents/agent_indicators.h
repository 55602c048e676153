#pragma once
#include "agents/indicator_mode.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/tween/tween.h"
#include "modules/stat.h"
#include "ui/world_space_effect.h"

class BaseAgentController;
class Image;
class PatientController;
class Sprite;

struct AggressionEntry {
    float maxAggression = 1;  // it stands for all below
    Color color = White;
    Ref<Sprite> picture;
    LocalizableText word;
    FIELDS(maxAggression, color, picture, word);
};

// How screens and faces show the temper of patients.
class AggressionIndicatorConfig : public Asset {
public:
    std::vector<AggressionEntry> entries{{}};  // the calmest first
    float updateInterval = 5;                  // seconds
    FIELDS(entries, updateInterval);
    const AggressionEntry& Of(float aggression) const;  // 0 to 1
    Color GetColor(float aggression) const { return Of(aggression).color; }
};

// Over somebody's head: his mood, what he lacks most, whether he is somebody special, an alarm. His mode says which of
// these. In a crowd the need gives way to the mood.
class AgentIndicators : public WorldSpaceEffect {
public:
    Ref<AggressionIndicatorConfig> config;
    Weak<Image> mood, need;
    Weak<SceneObject> star, alarm;
    std::vector<Weak<SceneObject>> bubbles;  // one after the other they lead to the last, which holds the need
    float whineDisplayTime = 2;              // seconds for each need
    MORE_FIELDS(WorldSpaceEffect, config, mood, need, star, alarm, bubbles, whineDisplayTime);

private:
    void OnPlay(const UiContext& context) override;
    void OnStop() override;
    void SetMode(IndicatorMode mode);
    void ShowMood();
    void Whine();
    void ShowBubbles(size_t count, std::vector<Stat> needs);
    void ShowNeeds(std::vector<Stat> needs);

    Weak<BaseAgentController> agent;
    Weak<PatientController> patient;  // if he is one
    Subscription modes, moods, whines, needs;
    Ref<Tween> pulse;  // of the need
};
