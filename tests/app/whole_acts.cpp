/*
 * Watches a running game for saves that would cut an act in two. In each frame the input phase
 * forgets the last snapshot and notes the hospital's state, a save message takes a new snapshot,
 * and the end phase compares it with the game as it is then. Belongings must be equal byte for
 * byte, while money and rooms are judged only by the side of the save on which they changed. A
 * difference is added as a test failure, and the run goes on.
 */
#include "app/whole_acts.h"

#include <numeric>

#include <gtest/gtest.h>

#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "app/time/time_values.h"
#include "economy/balancy_controller.h"
#include "economy/chain_of_offers.h"
#include "economy/money.h"
#include "engine/flow/loop.h"
#include "modules/module_components.h"
#include "modules/module_controller.h"
#include "progression/battle_pass.h"
#include "progression/periodic_quests.h"
#include "progression/quests.h"
#include "progression/skinable_battle_pass.h"
#include "world/center_controller.h"

WholeActs::WholeActs() {
    untilEnd += Loop::On(Phase::Input).Subscribe([this] {
        isInFrame = true;
        saved.clear();
        savedHospital.reset();
        hospitalAtFirst = Hospital::Now();
        // Subscribed anew only once the earlier subscription is over; a second one beside a live
        // one would take each snapshot twice.
        if (saves.Over())
            saves = Game::MessageBroker.Receive<BeforeSaveMessage>().Subscribe([this] {
                // Between the end phase and the next input phase nothing would compare it.
                if (!isInFrame) return;
                // With several saves in one frame the last one counts.
                saved = Now();
                savedHospital = Hospital::Now();
            });
    });
    untilEnd += Loop::On(Phase::End).Subscribe([this] {
        Compare();
        CompareHospital();
        isInFrame = false;
    });
}

WholeActs::Belongings WholeActs::Of(const GameState& game) {
    Belongings all;
    for (TypeAlias type : {TypeAlias::GameInstance, TypeAlias::Event_1_Controller, TypeAlias::Event_2_Controller})
        for (const Ref<Entity>& entity : game.Get(DimensionName::General)->GetEntitiesByType(type))
            entity->ForEachComponent([&](const Ref<Component>& component) {
                if (As<GameInstanceStatus>(component)) return;
                // What time it is, and who comes when he likes
                if (As<GameInstanceComponent>(component) || As<DateTimeComponent>(component)) return;
                if (As<ExistingSpecialPatientsComponent>(component)) return;
                BinaryWriter writer;
                component->SaveBinary(writer);
                if (As<BalancyOffersStatusComponent>(component)) {  // the goods that were bought; popups come any time
                    // Read only to find where the list ends: of 50 bytes with 20 left after it,
                    // the first 30 stay.
                    BinaryReader reader(writer.bytes);
                    reader.Read<std::vector<std::string>>();
                    writer.bytes.resize(writer.bytes.size() - reader.Left());
                }
                if (auto chains = As<ChainOfOffersStatus>(component)) {  // the boxes that were opened; the same
                    // The fields below take the place of the whole component, so a change in its
                    // other fields is no fault.
                    writer.bytes.clear();
                    for (const auto& [id, one] : chains->offers)
                        writer.Write(one->id, one->currentBlockIndex, one->additionalRewardProgress,
                                     IfExists(one->timer), one->started, one->finished, one->purchased,
                                     one->finishTime);
                }
                all[fmt::format("{} of {}", TypeName(typeid(*component)), type)] = writer.bytes;
            });
    return all;
}

// With what was claimed of quests and ladders, whose progress may go on at any time.
WholeActs::Belongings WholeActs::Now() {
    Belongings all = Of(*Game::GameState);
    // One text for all marks: the amount claimed from each ladder, and 1 or 0 for each quest and
    // for the premium pass.
    std::string claims;
    auto add = [&](const Utilities::BattlePassController& ladder) {
        claims += fmt::format(" {}", ladder.ClaimedAmount());
    };
    const GameInstanceController& game = *Game::GameInstanceController;
    for (const auto& quests : {game.DailyQuests(), game.WeeklyQuests()}) {
        if (!quests) continue;
        add(quests->BattlePass());
        for (const auto& quest : quests->Quests().Quests())
            claims += quest->State().Value() == Quests::QuestState::RewardTaken ? '1' : '0';
    }
    if (const auto& pass = game.BattlePass(); pass && pass->IsActive()) {
        add(*pass->Simple());
        add(*pass->Vip());
        claims += pass->HasPremium().Value() ? '1' : '0';
    }
    // Set even when nothing was claimed. So a snapshot that was taken is never empty, and Compare
    // can read an empty one as "no save in this frame".
    all["claims"] = claims;
    return all;
}

void WholeActs::Compare() {
    // The game may also have been closed since the save.
    if (saved.empty() || !Game::GameState || !Game::GameInstanceController) return;
    Belongings now = Now();
    // Goes by the kinds in the save. One that is gone by now reads as empty bytes.
    for (const auto& [kind, bytes] : saved)
        if (now[kind] != bytes) ADD_FAILURE() << "A kill after the save of this frame breaks an act in two: " << kind;
}

std::optional<WholeActs::Hospital> WholeActs::Hospital::Now() {
    if (!Game::CurrentCenter || !Game::GameInstanceController || !Game::GameInstanceController->IsInGame()) return {};
    Hospital now{Game::CurrentCenter->CenterType(), Game::MoneyController->MoneyLeft(),
                 Game::GemsController->GemsLeft()};
    for (const Ref<ModuleController>& room : Game::CurrentCenter->InnerModules()) {
        now.rooms += room->IsBuiltOrConstructing();
        // The sum starts from the count so far: 3 with tiers 1 and 2 makes 6.
        if (auto equipment = room->Entity().GetComponent<FacilitiesStatus>())
            now.rooms = std::reduce(equipment->facilityTiers.begin(), equipment->facilityTiers.end(), now.rooms);
    }
    return now;
}

// Looks at three moments: the start of the frame, the save and now. A fault needs a price and a
// growth that each happened on one side of the save only, and on different sides: cash from 100 to
// 60 before it and rooms from 3 to 4 after it. On the same side the act is whole, and with
// payments on both sides nothing can be told.
void WholeActs::CompareHospital() {
    std::optional<Hospital> now = savedHospital ? Hospital::Now() : std::nullopt;
    // The rooms of two different centers say nothing about a purchase.
    if (!now || !hospitalAtFirst || now->center != hospitalAtFirst->center) return;
    bool paidBefore = savedHospital->HasPaidSince(*hospitalAtFirst), paidAfter = now->HasPaidSince(*savedHospital);
    bool grewBefore = savedHospital->HasGrownSince(*hospitalAtFirst), grewAfter = now->HasGrownSince(*savedHospital);
    if (paidBefore != paidAfter && grewBefore != grewAfter && paidBefore != grewBefore)
        ADD_FAILURE() << "A kill after the save of this frame parts a price from its room or equipment.";
}
