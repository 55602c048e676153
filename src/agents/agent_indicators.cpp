/*
 * Shows the signs above one agent. `OnPlay` finds him in the context and subscribes to his mode,
 * and `SetMode` turns each mode into visible parts and timers. A whine runs from `Whine` through
 * `ShowBubbles` to `ShowNeeds`, each step scheduling the next in `needs`, while `hasMoreToSay`
 * keeps a second whine from starting.
 */
#include "agents/agent_indicators.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/canvas/image.h"
#include "engine/flow/loop.h"
#include "modules/ui_helper.h"
#include "patients/patient.h"

const AggressionEntry& AggressionIndicatorConfig::Of(float aggression) const {
    auto found =
        std::ranges::find_if(entries, [&](const AggressionEntry& one) { return one.maxAggression > aggression; });
    return found == entries.end() ? entries.back() : *found;
}

void AgentIndicators::OnPlay(const UiContext& context) {
    Ref<BaseAgentController> whose;
    if (!context.Get(whose)) return Stop();
    agent = whose;
    patient = As<PatientController>(whose);
    modes = whose->Indicators().Subscribe([this](IndicatorMode mode) { SetMode(mode); });
}

void AgentIndicators::OnStop() {
    for (Subscription* one : {&modes, &moods, &whines}) one->End();
    // `needs` is not in the list above because an empty list of needs ends it and rewinds the
    // pulse too.
    ShowNeeds({});
}

void AgentIndicators::SetMode(IndicatorMode mode) {
    if (mode == IndicatorMode::Off) return Stop();
    using enum IndicatorMode;
    bool isAlarmed = Any(mode & Alarm), hasMood = patient && Any(mode & Aggression);
    priority = isAlarmed ? SignPriority::Alarm : SignPriority::Mood;
    alarm->SetActive(isAlarmed);
    star->SetActive(agent->IsSpecial() && Any(mode & (patient ? SpecialPatient : SpecialWorker)));
    mood->Owner().SetActive(hasMood);

    // Nobody changes his face in step with the others.
    float later = Chance().Float(0, 1);
    if (hasMood) ShowMood();
    // The face is right at once and then renewed every 5 to 6 seconds by default. Assigning an
    // empty subscription drops the timer of the former mode.
    moods = hasMood ? Every(config->updateInterval + later, [this] { ShowMood(); }) : Subscription();
    constexpr float betweenWhines = 10;
    bool whinesNow = patient && Any(mode & IndicatorMode::Whine);
    whines = whinesNow ? Every(betweenWhines + later, [this] { this->Whine(); }) : Subscription();
    // A whine begun under the former mode is cut short, which also lets the next one start.
    ShowNeeds({});
}

void AgentIndicators::ShowMood() { mood->sprite = config->Of(patient->Aggression()).picture; }

void AgentIndicators::Whine() {
    constexpr float poor = 0.25f;
    std::vector<Stat> poorly;
    for (const NeedController& one : patient->Needs())
        if (one.Rate() <= poor) poorly.push_back(one.StatType());
    // A need at exactly a quarter counts as poor. While a round is still running this one is
    // skipped, not queued.
    if (!hasMoreToSay && !poorly.empty()) ShowBubbles(1, std::move(poorly));
}

// With three bubbles the first shows at once, the second after 0.3 seconds and the third after
// 0.6, together with the first need.
void AgentIndicators::ShowBubbles(size_t count, std::vector<Stat> stats) {
    constexpr float betweenBubbles = 0.3f;
    hasMoreToSay = true;
    for (size_t i = 0; i < bubbles.size(); i++) bubbles[i]->SetActive(i < count);
    if (count >= bubbles.size()) return ShowNeeds(std::move(stats));
    needs = After(betweenBubbles, [this, count, stats = std::move(stats)] { ShowBubbles(count + 1, stats); });
}

// One after the other.
void AgentIndicators::ShowNeeds(std::vector<Stat> stats) {
    if (!pulse) pulse = TweenScale(need->Owner(), vec3(1.25f), 0.35f)->SetLoops(-1, true);
    pulse->Rewind();
    // After the last need this runs once more with an empty list, which clears the flag. Two needs
    // thus keep it set for 4 seconds at the default display time.
    hasMoreToSay = !stats.empty();
    if (!hasMoreToSay) return needs.End();
    pulse->Play();
    need->sprite = UiHelper::StatIcon(stats.front());
    stats.erase(stats.begin());
    needs = After(whineDisplayTime, [this, stats = std::move(stats)] { ShowNeeds(stats); });
}
