/*
 * Holds how objectives count and where they lead the player, and the checks behind the conditions.
 * ActiveStateSubs listens to messages and hands each gain to UpdateProgressByDelta; the quest
 * holds the subscription that comes back. HelperAction gives a function to run later, and some
 * objectives give an empty one when there is nowhere to go. The helpers that lead to rooms choose
 * them from the current center at the moment they run, not when they are handed out.
 */
#include "progression/quest_objectives.h"

#include <algorithm>

#include "agents/outbreak.h"
#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "economy/ads_controller.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/store_show_context.h"
#include "economy/vip_campaign.h"
#include "engine/base/number_text.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/facilities_module.h"
#include "progression/lead_to.h"
#include "progression/quest_days.h"
#include "progression/tutorial_helper.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using Utilities::IntQuestController;
using Utilities::PeriodicQuestsController;

// ---- where they lead the player

namespace {

void Open(UiElementType screen, UiContext context = {}) {
    UiCommand::FromType(screen, std::move(context))->Force()->EnqueueCommand();
}
void OpenChests() { Open(UiElementType::Store, StoreShowContext::Tab(StoreTab::Chests)); }

// The cheapest that can be begun; else one that is being built. None: all rooms stand.
Ref<ModuleController> NextConstruction() {
    // The order matters: rooms under construction are looked at only if no unblocked room can be
    // begun.
    for (ModuleState state : {ModuleState::Available, ModuleState::Constructing}) {
        std::vector<Ref<ModuleController>> rooms = Game::CurrentCenter->InnerModules();
        std::erase_if(rooms, [state](const Ref<ModuleController>& room) {
            return room->CurrentState() != state || room->IsBlocked().Value();
        });
        // The check comes first because the smallest element of an empty list can't be
        // dereferenced.
        if (!rooms.empty()) return *std::ranges::min_element(rooms, {}, &ModuleController::ConstructionCostInfo);
    }
    return nullptr;
}

// To the cheapest upgrade; one that can be paid comes before all that can't.
void LeadToUpgrade() {
    Ref<ModuleController> best;
    int index = 0;
    // Pairs compare their bool first, and false is less than true. It is false for what can be
    // paid, so a payable upgrade at 500 beats one at 100 that can't be paid.
    std::pair<bool, CostInfo> least;
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules()) {
        auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get());
        if (!equipped) continue;
        const std::vector<Weak<IFacility>>& facilities = equipped->Facilities();
        for (size_t i = 0; i < facilities.size(); i++) {
            // Asked with true to find the candidates and with false to learn which of them can be
            // paid.
            if (!facilities[i]->CanUpgrade(true)) continue;
            std::pair<bool, CostInfo> price(!facilities[i]->CanUpgrade(false), facilities[i]->NextTierCost());
            // The first candidate is taken whatever `least` holds by default. After that only a
            // lower price wins, so of equal ones the first stays.
            if (best && price >= least) continue;
            best = room;
            // The place in this room's list, which LeadTo hands on to select the equipment.
            index = int(i);
            least = price;
        }
    }
    if (best) LeadTo(*best, index);
}

bool HasAdFromPatron() {
    auto patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    return patron && patron->State().Value() == PromotionState::Available;
}
bool HasAdFromVipCampaign() {
    const Ref<VipCampaignController>& campaign = Game::CurrentCenter->VipCampaignController();
    return campaign && campaign->IsAvailable().Value();
}

}  // namespace

std::function<void()> BuildModuleObjective::HelperAction() const {
    // Looked up here to tell whether there is any help, and again when the function runs, as the
    // rooms may have changed by then.
    if (!NextConstruction()) return {};
    return [] {
        if (Ref<ModuleController> room = NextConstruction()) LeadTo(*room);
    };
}
std::function<void()> CardCollectObjective::HelperAction() const { return OpenChests; }
std::function<void()> CashTransportationClaimedObjective::HelperAction() const {
    if (!Game::CurrentCenter->GetModule<HeadquartersController>()) return {};
    return [] { LeadToFirst(ModuleType::Headquarters); };
}
std::function<void()> EventsRewardObjective::HelperAction() const {
    std::function<void()> lead;
    // The loop doesn't stop at a match, so with several active events the last one is opened. Only
    // the type is captured, so the function doesn't hold on to the event.
    for (const Weak<BaseEventController>& event : EventHelper::Events())
        if (event->IsActive()) lead = [to = event->EventCenterType()] { Open(UiElementType::Event1, to); };
    return lead;
}
std::function<void()> GemsSpendObjective::HelperAction() const { return OpenChests; }
std::function<void()> NeedIncreaseObjective::HelperAction() const {
    if (Game::CurrentCenter->GetModules(module).empty()) return {};
    // Copies the type instead of capturing the objective, so the function doesn't depend on how
    // long that lives.
    return [module = module] { LeadToFirst(module); };
}
std::function<void()> OpenChestObjective::HelperAction() const { return OpenChests; }
std::function<void()> PatientCuredObjective::HelperAction() const { return LeadToCures; }
std::function<void()> QuestsCompletedObjective::HelperAction() const {
    return [] { Open(UiElementType::PeriodicQuestsScreen, 0); };  // the tab of the day
}
std::function<void()> UpgradeFacilityObjective::HelperAction() const { return LeadToUpgrade; }
std::function<void()> WatchAdsObjective::HelperAction() const {
    // The patron comes first; the campaign is asked only when he has nothing to offer.
    if (HasAdFromPatron()) return [] { Open(UiElementType::PatronScreen); };
    if (HasAdFromVipCampaign()) return [] { Open(UiElementType::VipCampaign); };
    return {};
}
std::function<void()> WorkshopIncomeObjective::HelperAction() const {
    return [] { LeadToFirst(ModuleType::Workshop); };
}

// ---- what they count

Tokens EventsRewardObjective::DescriptionTokens(int) const {
    return {{"[amount1]", Grouped(RustyWastelandsProgress)}, {"[amount2]", Grouped(DarkMesaProgress)}};
}

Subscription EventsRewardObjective::ActiveStateSubs(IntQuestController& quest) const {
    auto isFarEnough = [this](const Weak<BaseEventController>& event) {
        // The index starts at 0 and the setting at 1: with a setting of 3, the reward at index 2
        // is the first that is far enough.
        return event->LastClaimedRewardIndex() + 1 >= ProgressFor(event->EventCenterType());
    };
    return Game::MessageBroker.Receive<RewardWasClaimed>().Subscribe([&quest, isFarEnough] {
        // One claim adds 1 at most, even if more than one event is far enough.
        if (std::ranges::any_of(EventHelper::Events(), isFarEnough)) quest.UpdateProgressByDelta(1);
    });
}

Subscription GemsSpendObjective::ActiveStateSubs(IntQuestController& quest) const {
    // This message comes through the broker of App, while the others here use that of Game.
    return App::MessageBroker.Receive<GemsBalanceMessage>().Subscribe([&quest](const GemsBalanceMessage& message) {
        if (!message.isAdded) quest.UpdateProgressByDelta(message.delta);
    });
}

int OutbreakWonObjective::Amount(const OutbreakFinishedMessage& message) const {
    // A win turns into 1 and anything else into 0, which MessageObjective drops.
    return message.result == OutbreakState::OrderliesWon;
}

Subscription WatchAdsObjective::ActiveStateSubs(IntQuestController& quest) const {
    // Merge needs streams of one type, so what the two messages carry is dropped.
    auto unit = [](const auto&) { return Unit(); };
    return Merge<Unit>({Game::MessageBroker.Receive<AdWatchedMessage>().Map(unit),
                        Game::MessageBroker.Receive<AdClaimedMessage>().Map(unit)})
        .Subscribe([&quest] { quest.UpdateProgressByDelta(1); });
}

DateTime OpenGameObjective::GetStartTime() const {
    return Game::GameInstanceController->DailyQuests()->Timer()->StartTime();
}
DateTime WeeklyOpenGameObjective::GetStartTime() const {
    return Game::GameInstanceController->WeeklyQuests()->Timer()->StartTime();
}

Subscription OpenGameObjective::ActiveStateSubs(IntQuestController& quest) const {
    // The time of day at which the window starts. With 04:00, a visit at 03:00 on the 5th belongs
    // to the 4th and one at 05:00 to the 5th, so these two count as different days.
    TimeSpan turn = GetStartTime() - std::chrono::floor<std::chrono::days>(GetStartTime());
    auto dayOf = [turn](DateTime time) { return std::chrono::floor<std::chrono::days>(time - turn); };
    // Counts at the moment the quest starts, so there is nothing to subscribe to. It relies on
    // LastSeen still holding the earlier visit, which is why that is updated after the quests are
    // activated.
    if (dayOf(ControllerOfGame<PeriodicQuestsOfflineController>()->LastSeen()) != dayOf(App::Time()))
        quest.UpdateProgressByDelta(1);
    return {};
}

// Also those that were drawn since it began.
Subscription QuestsCompletedObjective::ActiveStateSubs(IntQuestController& quest) const {
    const Utilities::QuestsController& ofDay = Game::GameInstanceController->DailyQuests()->Quests();
    // Starts from what is already taken, so that starting this quest again doesn't count the same
    // rewards twice.
    return ofDay.OnQuestsUpdated().Subscribe([&quest, &ofDay, before = ofDay.TakenAmount()]() mutable {
        int now = ofDay.TakenAmount();
        if (now > before) quest.UpdateProgressByDelta(now - before);
        // Also follows the amount down: when a new day takes it from 3 to 0 nothing is added, and
        // the next reward taken counts as 1 again.
        before = now;
    });
}

// ---- conditions

bool CenterCondition::IsMet() const {
    if (!Game::CurrentCenter) return false;
    int number = CenterExtensions::OrdinalNumber(Game::CurrentCenter->CenterType());
    // With centerNumber 2, center 3 passes only if passAfter is set.
    return passAfter ? number >= centerNumber : number == centerNumber;
}
bool CollectorUnlockedCondition::IsMet() const { return TutorialHelper::IsCollectorUnlocked(); }
bool EventUnlockedCondition::IsMet() const { return TutorialHelper::IsEventsStuffUnlocked(); }
bool WorkshopOnCenterCondition::IsMet() const {
    return Game::CurrentCenter && !Game::CurrentCenter->GetModules(ModuleType::Workshop).empty();
}
