/*
 * Fills a bar or a set of need plates over an agent while his visit lasts. ShowProgress and
 * ShowNeedsProgress divide the visit's seconds by the time scale, pass them on in the context and
 * keep the effect they get in the spot's list. The effect reads them back in OnPlay, redraws
 * itself from a timer and stops itself at the end. ApplyNeedsEffect stands apart: it changes the
 * patient's needs and then shows that.
 */
#include "modules/progress_effect.h"

#include <algorithm>

#include "app/time/time_scale.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "modules/rising_effect.h"
#include "modules/ui_helper.h"
#include "patients/patient.h"
#include "ui/effects_manager.h"
#include "ui/progress_bars.h"
#include "world/interaction.h"

void ProgressEffect::OnPlay(const UiContext& context) {
    float seconds = 0;
    if (!context.Get(seconds)) return Stop();
    progress->SetValue(0);
    // The start is captured once, so the share comes from elapsed time and not from counted ticks:
    // 1 second into 4 gives 0.25, however late the tick is.
    refresh = Every(0.05, [this, seconds, start = Loop::FrameTime()] {
        float share = float(Loop::FrameTime() - start) / seconds;
        if (share >= 1) Stop();
        else progress->SetValue(share);
    });
}

// ---- needs

void NeedProgressGroup::Show(const NeedInfo& need) {
    Owner().SetActive(true);
    needPic->sprite = UiHelper::StatIcon(need.stat);
    fillPicture->color = UiHelper::StatColor(need.stat);
}
// Clamped, because current plus delta may go past the maximum, and the plate must not grow out of
// its frame.
void NeedProgressGroup::ShowLevel(float rate) {
    float shown = std::clamp(rate, 0.f, 1.f);
    Rect::Of(*level)->anchorMax.y = shown;
    if (value) value->text = fmt::format("{:.0f}", shown * 100);
}

void NeedsProgressEffect::OnPlay(const UiContext& context) {
    Visit visit;
    if (!context.Get(visit) || visit.seconds <= 0) return Stop();
    // ShowNeeds uses the index of a need for the plate as well, without a check, so needs beyond
    // the last plate have to go here.
    if (visit.needs.size() > elements.size()) visit.needs.resize(elements.size());
    for (size_t i = 0; i < elements.size(); i++) {
        if (i < visit.needs.size()) elements[i]->Show(visit.needs[i]);
        else elements[i]->Hide();
    }
    // Show sets only icon and colour; without this the plates would keep their old levels until
    // the first tick.
    ShowNeeds(visit, 0);
    if (!growing) growing = TweenScale(*tweenRoot, vec3(1), tweenTime)->SetEase(Ease::OutBack);
    growing->Restart();
    refresh = Every(0.1, [this, visit, start = Loop::FrameTime()] {
        float passed = float(Loop::FrameTime() - start);
        ShowNeeds(visit, passed / visit.seconds);
        // With 5 seconds and a tweenTime of 0.2, shrinking begins at 4.6 and the effect stops at
        // 4.8. The later moment is tested first, because both conditions hold by then.
        if (passed >= visit.seconds - tweenTime) return Stop();
        if (passed >= visit.seconds - 2 * tweenTime) growing->PlayBackwards();
    });
}

void NeedsProgressEffect::OnStop() {
    refresh.End();
    if (growing) growing->Rewind();
}

void NeedsProgressEffect::ShowNeeds(const Visit& visit, float share) {
    for (size_t i = 0; i < visit.needs.size(); i++) {
        const NeedInfo& need = visit.needs[i];
        // With current 40, delta 30 and max 100, half the visit gives (40 + 15) / 100, which is
        // 0.55. A need without a maximum is drawn empty instead of being divided by zero.
        elements[i]->ShowLevel(need.max > 0 ? (need.current + need.delta * share) / need.max : 0);
    }
}

// ---- of a visit

static void ShowOver(IAgent& agent, InteractionInfo& spot, const std::string& name, const UiContext& context) {
    EffectTarget above(agent.EffectsRoot().World().position);
    if (auto effect = EffectsManager::Instance()->ShowIfVisible(name, above, context))
        spot.effects.emplace_back(*effect);
}

// The limit applies to the spot's own seconds, before the time scale: 0.6 passes even at scale 3,
// where the effect runs for 0.2.
static bool IsWorthShowing(const InteractionInfo& spot) {
    constexpr float shortestShown = 0.5f;
    return spot.seconds >= shortestShown && EffectsManager::Instance();
}

void ShowProgress(IAgent& agent, InteractionInfo& spot) {
    if (IsWorthShowing(spot)) ShowOver(agent, spot, "ProgressEffect", spot.seconds / TimeScale::Scale);
}

void ShowNeedsProgress(PatientController& patient, InteractionInfo& spot, const FacilityTier& tier) {
    std::vector<NeedInfo> needs = tier.Needs();
    if (needs.empty() || !IsWorthShowing(spot)) return;
    // Filled in before the list moves into the Visit: the effect works on that copy to the end and
    // doesn't ask the patient again.
    patient.FillNeedInfos(needs);
    ShowOver(patient, spot, "NeedsProgressEffect",
             NeedsProgressEffect::Visit{std::move(needs), spot.seconds / TimeScale::Scale});
}

void ApplyNeedsEffect(PatientController& patient, const FacilityTier& tier) {
    std::vector<NeedInfo> needs = tier.Needs();
    if (needs.empty()) return;
    patient.ApplyNeedsEffect(needs);
    ShowNeedsAppliedEffect(patient.EffectsRoot().World().position, needs);
}
