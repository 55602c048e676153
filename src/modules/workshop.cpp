#include "modules/workshop.h"

#include <algorithm>

#include "agents/mentors.h"
#include "agents/staff_controller.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "economy/income.h"
#include "economy/money.h"
#include "modules/rising_effect.h"
#include "world/center_controller.h"

namespace {
float CardFactor() { return Game::Cards->GetCard<ValueCard>(CardId::ExperiencedMentors)->Factor(); }
float CenterFactor() { return Game::CurrentCenter->IncomeAndExpensesController()->TotalFactor().Value(); }
}  // namespace

// ---- the room

int WorkshopController::MentorsAmount() const {
    auto mentors = Game::CurrentCenter->StaffController()->GetGuild<MentorsGuild>();
    return mentors ? mentors->MentorsIn(*this) : 0;
}

float WorkshopController::MentorsFactor() const {
    Ref<MentorsSettings> settings = Game::CurrentCenter->MechanicSettings<MentorsSettings>();
    const std::vector<float>& factors = settings->mentorFactors;
    return factors.empty() ? 1 : factors[std::min(size_t(MentorsAmount()), factors.size() - 1)];
}

float WorkshopController::Production() const {
    float sum = 0;
    for (const Weak<IFacility>& facility : Facilities())
        if (auto* tool = dynamic_cast<ToolFacility*>(facility.Get())) sum += tool->Production();
    return sum * CardFactor();
}
float WorkshopController::EffectiveIncome() const { return Production() * CenterFactor(); }
float WorkshopController::CalculateToolCash(float income) const { return income * CardFactor() * CenterFactor(); }

// ---- its tools

int ToolFacility::StepsInTool() {
    return std::max(Game::CurrentCenter->MechanicSettings<MentorsSettings>()->stepsInTool, 1);
}

int ToolFacility::Step() const {
    if (!IsBuilt()) return 0;
    int step = CurrentTier() % StepsInTool();
    return step == 0 || IsFinalTier() ? StepsInTool() : step;
}

FacilityTier ToolFacility::NextThresholdTier() const {
    if (IsFinalTier()) return CurrentTierInfo();
    return TierInfo(std::min(LoadingIndex(std::max(CurrentTier(), 1)) * StepsInTool() + 1, MaxTier()));
}

float ToolFacility::PieceTime() const { return CurrentTierInfo().time * Room<WorkshopController>().MentorsFactor(); }
float ToolFacility::Production() const {
    float time = IsBuilt() ? PieceTime() : 0;
    return time > 0 ? CurrentTierInfo().income / time : 0;
}

void ToolFacility::OnPieceDone(IAgent& worker) {
    float cash = Room<WorkshopController>().CalculateToolCash(CurrentTierInfo().income);
    Game::MoneyController->AddMoney(cash);
    ShowMoneyEffect(worker.EffectsRoot().World().position, cash);
    Game::MessageBroker.Publish(ToolFacilityIncomeMessage{ToInt(std::floor(cash))});
}
