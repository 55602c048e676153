/*
 * Brings a running game into a situation that a developer has named. The preset is looked up at
 * once, then a coroutine waits for the default game status and applies the preset's actions one
 * after another, in the order of its list and with no wait between them. The actions keep no state
 * of their own beyond their fields: they work on the controllers of Game and App, so these must
 * exist by then.
 */
#include "start/launch_preset.h"

#include "app/app.h"
#include "app/cycle/game_cycle.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/time/server_time.h"
#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "economy/balancy.h"
#include "economy/money.h"
#include "engine/base/name_hash.h"
#include "engine/flow/task.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "progression/skinable_battle_pass.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "services/dev_to_dev.h"
#include "world/center_controller.h"

static Task<> Apply(Ref<LaunchPreset> preset) {
    co_await GameStatusBuilder::Default().BuildAsTask();
    for (const Ref<PresetActionConfig>& action : preset->actions) action->Apply();
}

// No coroutine itself, so an unknown name throws in the call and not after the wait. Apply takes
// the reference by value, which keeps the preset alive while it waits.
Task<> LaunchPreset::ApplyOnceInGame(const std::string& name) {
    Ref<LaunchPreset> preset = Content::Get<LaunchPreset>(name);
    if (!preset) throw Error("There is no launch preset '{}'. See content/presets.", name);
    return Apply(std::move(preset));
}

void LoadCenter::Apply() {
    // The enum runs 39 ahead of the numbers in a preset: 1 becomes 40, 11 becomes 50.
    CenterType to = CenterType(39 + number);
    if (Weak<BaseEventController> event = EventHelper::GetEventController(to)) {
        event->BeginNow();
        return event->TravelToEventCenter(true);
    }
    // Starts at the second center, because each round also marks the lessons of the center before
    // it as done.
    for (int type = int(CenterType::Center2); type <= int(to); type++) {
        auto center = Game::GetCenter(CenterType(type));
        if (!center) continue;
        center->TryUnlock();
        Tutorial::MarkOneShotTutorialAsCompleted(*Game::GameState->Get(DimensionName::General),
                                                 TutorialHelper::LessonsOf(center->Previous()->Entity()));
    }
    App::GameCycleController->SwitchToCenter(to, true);
}

void SetGems::Apply() {
    // Hands over the difference: with 30 gems left and an amount of 100 it adds 70.
    Game::GemsController->AddGems(amount - Game::GemsController->GemsLeft(), CurrencyAccrualType::Earned);
}

void AddCash::Apply() { Game::MoneyController->AddMoney(amount); }

void SetCharacters::Apply() {
    for (const CharacterInfo& info : characters) {
        Ref<Card> card = Game::Cards->GetCard(info.config->CardId());
        card->AddShards(LevelData::ShardsToLevel(info.level) - card->Shards());
    }
}

void HireManagers::Apply() {
    for (IdleManagerType type : idle) Game::IdleManagersController->PurchaseIdleManager(type);
    for (FinancialManagerType type : financial) Game::MasterOfCoins->PurchaseFinancialManager(type);
}

void UnlockPremium::Apply() { Game::GameInstanceController->BattlePass()->UnlockPremium(); }

void BeginChain::Apply() {
    Ref<ChainOfferInstance> wanted = ChainOfOffersController::Current()->Find(chain->Name());
    // Thrown before anything is finished, so a running chain goes on if the wanted one is not
    // found.
    if (!wanted) throw Error("{} does not run here: its container is not among those of this game.", chain->Name());
    const Reactive<Ref<ChainOfferInstance>>& active =
        ChainOfOffersController::Current()->MainOfferScope()->ActiveOffer();
    // The running chain ends first, even if it is the wanted one, which then starts anew.
    if (Ref<ChainOfferInstance> running = active.Value()) running->Finish(true);
    wanted->TryStart();
}

void BeginOffers::Apply() {
    for (const std::string& offer : offers) BalancyManager::Begin(offer);
}

void ResetCards::Apply() { Game::Cards->ResetCards(); }

void OpenChests::Apply() { Game::Chests->OpenTheChests(chests); }

TimeSpan SetCustomTime::ShiftFrom(DateTime now) const {
    using std::chrono::days;
    DateTime today = std::chrono::floor<days>(now), target = today + targetTime.ToTimeSpan();
    // Days until the target, 0 to 6: from day 5 to day 1 it is (1 - 5 + 7) % 7 = 3. If it is today
    // but the time has passed, the next line takes a whole week.
    int daysLeft = (int(targetDay) - int(PartsOf(now).dayOfWeek) + 7) % 7;
    return target + days(daysLeft == 0 && now > target ? 7 : daysLeft) - now;
}

void SetCustomTime::Apply() {
    TimeSpan shift = ShiftFrom(App::Time());
    App::ServerTimeController->AddCheatTimeShift(shift);
    Game::GameInstanceController->SkipTime(shift);  // the game keeps it when it is loaded again
}
