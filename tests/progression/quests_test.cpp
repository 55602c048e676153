/*
 * Checks quests without a game around them. The fixture authors small blueprints as JSON, New
 * turns them into controllers, and the tests feed these through `work` and read states, points and
 * gems. The first tests cover the list of quests, its saves and the ladder of rewards. The later
 * ones put a clock of their own beneath the same content and let windows of one day end.
 */
#include "progression/quests.h"

#include "core/core_test.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "core/register_type.h"
#include "economy/purse.h"
#include "progression/battle_pass.h"
#include "progression/periodic_quests.h"
#include "start/all_types.h"

using namespace Utilities;
using testing::ElementsAre;
using enum Quests::QuestState;

namespace {

// Shared by all running quests: one Publish reaches each quest that is subscribed at that moment,
// so the same number counts for "Five" and "Ten" alike.
Subject<int> work;  // what the quests below count

class WorkObjective : public IntObjective {
public:
    MORE_FIELDS(IntObjective);
    // Counting lasts as long as the returned subscription is held. The quest is captured by
    // reference and must outlive it.
    Subscription ActiveStateSubs(IntQuestController& quest) const override {
        return work.Subscribe([&quest](int done) { quest.UpdateProgressByDelta(done); });
    }
};
class OnWeekdays : public ICondition {
public:
    // Static, because the condition is created from JSON and a test has no hold on the object. A
    // test that sets it to false has to set it back, or later tests find their quest locked.
    static inline bool isMet = true;
    FIELDS();
    bool IsMet() const override { return isMet; }
};

class QuestsTest : public CoreTest {
protected:
    QuestsTest() {
        RegisterAllTypes();
        // The static makes this run once per process, although the fixture is built anew for each
        // test.
        static bool registered = (RegisterAll<WorkObjective, OnWeekdays>(), true);
        (void)registered;
        AuthorAll();
        Author("NoTexts", R"({ "is": "LocalizationSourceConfig" })");
        Author("LocalizationSettings", R"({ "is": "LocalizationSettings", "defaultSource": "NoTexts",
            "languageSourceEntries": [ { "systemLanguage": "en", "localizationSource": "NoTexts" } ] })");
        ForgetTexts();
    }
    ~QuestsTest() override { ForgetTexts(); }
    // Both the controller and its settings have to go, so that neither outlives the content of the
    // test it came from. It runs before and after each test.
    static void ForgetTexts() {
        LocalizationController::Instance = nullptr;
        ServicesRegistry::Unregister<LocalizationSettings>();
    }
    // The defaults give the full content. Other arguments leave out the first quest or shorten the
    // second, for saves that know more than the content does.
    void AuthorAll(bool hasFive = true, int objectives = 2) {
        Author("Gems", R"({ "is": "EntityBlueprint", "controller": "CurrencyItemController",
            "components": [ { "is": "CurrencyItemSettings", "currency": "Gems" } ] })");
        if (hasFive)
            Author("Five", R"({ "is": "EntityBlueprint", "controller": "IntQuestController", "components": [
                { "is": "IntQuestCommonSettings", "objective": { "is": "WorkObjective", "baseValue": 5 },
                  "rewards": [ { "item": "Gems", "amount": { "value": 7 } } ] } ] })");
        Author(
            "Weekdays",
            R"({ "is": "ConditionConfig", "description": "Not today", "activationConditions": [ { "is": "OnWeekdays" } ] })");
        // The second quest has its objectives in a row, each of 10. Any number below 1 still gives
        // one.
        std::string one = R"({ "is": "WorkObjective", "baseValue": 10 })", list = one;
        for (int i = 1; i < objectives; i++) list += ", " + one;
        Author("Ten", R"({ "is": "EntityBlueprint", "controller": "ListIntQuestController", "components": [
            { "is": "ListIntQuestCommonSettings", "activationCondition": "Weekdays", "objectives": [)" +
                          list + R"(] } ] })");
        Author("List", fmt::format(R"({{ "is": "EntityBlueprint", "controller": "QuestsController", "components": [
            {{ "is": "QuestsSettings", "quests": [{}"Ten"] }} ] }})",
                                   hasFive ? "\"Five\", " : ""));
        // The rewards are 1, 10 and 100 gems, so the sum tells which steps were paid: 11 means the
        // first and the second.
        Author("Ladder", R"({ "is": "EntityBlueprint", "controller": "BattlePassController", "components": [
            { "is": "BattlePassSettings", "progression": [
              { "points": 10, "reward": { "item": "Gems", "amount": { "value": 1 } } },
              { "points": 20, "reward": { "item": "Gems", "amount": { "value": 10 } } },
              { "points": 30, "reward": { "item": "Gems", "amount": { "value": 100 } } } ] } ] })");
        // Starting at hour 5 with an interval of one day, the windows run from 05:00 to 05:00.
        Author("Daily", R"({ "is": "EntityBlueprint", "controller": "PeriodicQuestsController", "components": [
            { "is": "PeriodicQuestsSettings", "startDate": { "year": 2026, "month": 3, "day": 2, "hours": 5 },
              "interval": { "days": 1 }, "quests": "List", "battlepass": "Ladder" } ] })");
    }
    template <class T>
    static Ref<T> New(const char* blueprint) {
        return Content::Get<EntityBlueprint>(blueprint)->Generate<T>();
    }
    // Goes through bytes in memory and gives a separate object, so later changes to one don't show
    // in the other. A null reference can make the trip too.
    template <class T>
    static Ref<T> SavedAndLoaded(const Ref<T>& controller) {
        BinaryWriter writer;
        writer.Write(controller);
        return BinaryReader(writer.bytes).Read<Ref<T>>();
    }
    Purse purse;
};

TEST_F(QuestsTest, AQuestCountsWhileItRunsAndIsClaimedOnce) {
    auto list = New<QuestsController>("List");
    list->Reset();
    IntQuestController& quest = *list->Quests()[0];
    // Published before the list is active, so it is lost. The 3 after Activate gives "3/5", not
    // "4/5".
    work.Publish(1);
    list->Activate();
    work.Publish(3);
    EXPECT_EQ(quest.ProgressString(), "3/5");
    list->Deactivate();
    work.Publish(1);
    // At 3 of 5 the quest is not done, and claiming it pays nothing.
    list->Claim(quest);
    EXPECT_EQ(purse.gems->GemsLeft(), 0);

    std::vector<Quests::QuestState> states;
    Subscription watching = quest.State().Subscribe([&](auto state) { states.push_back(state); });
    list->Activate();
    work.Publish(4);
    // 3 + 4 is held at 5, and this second 4 finds the quest done already.
    work.Publish(4);
    EXPECT_EQ(quest.ProgressString(), "5/5");
    list->Deactivate();
    list->Activate();  // done already: it never seems to run
    list->Claim(quest);
    list->Claim(quest);
    list->Activate();
    EXPECT_EQ(purse.gems->GemsLeft(), 7);
    // The first None is the value at the time of subscribing, the second comes from Deactivate.
    // The second Claim and the last Activate add no state, and the 7 gems come once.
    EXPECT_THAT(states, ElementsAre(None, Active, AwaitingForClaim, None, AwaitingForClaim, RewardTaken));
}

TEST_F(QuestsTest, ALockedQuestOpensWhenTheListIsActivatedAgain) {
    OnWeekdays::isMet = false;
    auto list = New<QuestsController>("List");
    list->Reset();
    list->Activate();
    IntQuestController &open = *list->Quests()[0], &locked = *list->Quests()[1];
    work.Publish(2);
    EXPECT_EQ(locked.State().Value(), None);
    EXPECT_EQ(locked.LockedDescription(), "Not today");
    OnWeekdays::isMet = true;
    // Activated again without a Deactivate. The locked quest starts at 0 and gets only the later
    // 2, while the open one goes from 2 to 4. Had it subscribed twice, it would stand at 6.
    list->Activate();
    work.Publish(2);
    EXPECT_EQ(locked.CurrentValue().Value(), 2);
    EXPECT_EQ(open.CurrentValue().Value(), 4);
}

TEST_F(QuestsTest, QuestsAndObjectivesThatAreGoneKeepNoSaveFromOpening) {
    auto list = New<QuestsController>("List");
    list->Reset();
    list->Activate();
    work.Publish(4);
    auto same = SavedAndLoaded(list);
    ASSERT_EQ(same->Quests().size(), 2u);
    EXPECT_EQ(same->Quests()[0]->CurrentValue().Value(), 4);
    EXPECT_EQ(same->Quests()[1]->CurrentValue().Value(), 4);

    // Points to the second objective, which the content authored below no longer has. The bytes
    // are written while the old content is still there.
    same->Quests()[1]->Entity()->GetComponent<ListIntQuestCommonStatus>()->currentObjective = 1;
    BinaryWriter writer;
    writer.Write(same);
    ForgetContent();
    AuthorAll(false, 1);
    auto less = BinaryReader(writer.bytes).Read<Ref<QuestsController>>();
    ASSERT_EQ(less->Quests().size(), 1u);
    // The quest begins again at its one remaining objective, and the 4 it had is not carried over.
    EXPECT_EQ(less->Quests()[0]->ProgressString(), "0/10");
    ForgetContent();
    // With no content at all, reading gives null instead of throwing, and that null can itself be
    // saved and loaded.
    auto none = BinaryReader(writer.bytes).Read<Ref<QuestsController>>();
    EXPECT_FALSE(none);
    EXPECT_FALSE(SavedAndLoaded(none));
}

TEST_F(QuestsTest, ALadderGivesEachRewardOnce) {
    auto ladder = New<BattlePassController>("Ladder");
    std::vector<int> steps;
    for (int points : {0, 9, 10, 20, 30, 99}) {
        ladder->Reset();
        ladder->AddPoints(points);
        steps.push_back(ladder->GetCurrentRewardIndex());
    }
    // The index names the next step not yet reached, and it stays at the last one: 9 points give
    // 0, 10 give 1, and from 20 on it is 2.
    EXPECT_THAT(steps, ElementsAre(0, 0, 1, 2, 2, 2));

    ladder->Reset();
    std::vector<int> ready;
    Subscription watching = ladder->ReadyToClaimAmount().Subscribe([&](int amount) { ready.push_back(amount); });
    ladder->AddPoints(25);
    const auto& rewards = ladder->Progression();
    // With 25 points the first two steps are ready. The second is taken before the first, the
    // repeated claim and the step at 30 pay nothing, and that makes 10 + 1 gems.
    for (int row : {1, 0, 0, 2}) ladder->Claim(*rewards[row]);
    EXPECT_EQ(purse.gems->GemsLeft(), 11);
    EXPECT_THAT(ready, ElementsAre(0, 2, 1, 0));
    // The same step taken from another ladder is not one of this ladder's own, and pays nothing.
    ladder->Claim(*New<BattlePassController>("Ladder")->Progression()[0]);
    EXPECT_EQ(purse.gems->GemsLeft(), 11);

    auto same = SavedAndLoaded(ladder);
    // Compared byte for byte, so a change in how the status is saved shows up here.
    EXPECT_EQ(Saved(*same->Entity()->GetComponent<BattlePassStatus>()),
              "19 00 00 00 02 00 00 00 01 00 00 00 00 00 00 00");
    EXPECT_EQ(same->ClaimedAmount(), 2);
    same->Reset();
    EXPECT_EQ(same->ClaimedAmount() + same->ReadyToClaim(), 0);
}

// ---- windows

struct Clock : Object, ITimeService {
    // Two seconds before the windows turn. It stands still while frames run, and only the tests
    // move it.
    DateTime now = ::Date(2026, 3, 10, 4, 59, 58);
    DateTime Now() const override { return now; }
};

class PeriodicQuestsTest : public QuestsTest {
protected:
    // The member below is made before this body runs, so there is a clock to register. The
    // destructor takes it out again before the member goes.
    PeriodicQuestsTest() { ServicesRegistry::Register<ITimeService>(clock); }
    ~PeriodicQuestsTest() override { ServicesRegistry::Unregister<ITimeService>(); }
    static double HoursLeft(const PeriodicQuestsController& quests) {
        return TotalSeconds(quests.Timer()->TimeLeft()) / 3600;
    }
    Ref<Clock> clock = Make<Clock>();
};

TEST_F(PeriodicQuestsTest, QuestsTurnAtTheirHourAlsoWhileOnePlays) {
    auto daily = New<PeriodicQuestsController>("Daily");
    int turned = 0;
    Subscription turning = daily->OnWindowEnded().Subscribe([&] {
        turned++;
        // The handler starts the next window itself, as the owner of the quests has to do when one
        // ends.
        daily->Activate();
    });
    daily->Activate();
    daily->BattlePass().AddPoints(10);
    work.Publish(5);
    // One is the quest at 5 of 5, the other the first step of the ladder at 10 points. The quest
    // of 10 is only half done.
    EXPECT_EQ(daily->ClaimableAmount(), 2);
    // Now it is 04:59:59, and frames alone must not end the window. The next second makes it
    // 05:00:00 and does.
    clock->now += std::chrono::seconds(1);
    RunSeconds(2);
    EXPECT_EQ(turned, 0);
    clock->now += std::chrono::seconds(1);
    RunSeconds(2);
    EXPECT_EQ(turned, 1);
    EXPECT_EQ(daily->ClaimableAmount(), 0);
    EXPECT_EQ(HoursLeft(*daily), 24);

    daily->Deactivate();
    clock->now += std::chrono::hours(75);  // three days away
    RunSeconds(2);
    daily->Activate();
    EXPECT_EQ(turned, 1);
    // 75 hours after 05:00 it is 08:00, which leaves 21. The windows that passed while the quests
    // were stopped raised no event, neither then nor on Activate.
    EXPECT_EQ(HoursLeft(*daily), 21);
}

TEST_F(PeriodicQuestsTest, AClockThatWasAheadStopsNoQuests) {
    clock->now += std::chrono::days(10);
    auto daily = New<PeriodicQuestsController>("Daily");
    daily->Activate();
    daily->BattlePass().AddPoints(10);
    daily->BattlePass().Claim(*daily->BattlePass().Progression()[0]);
    daily->Deactivate();
    clock->now -= std::chrono::days(10);
    auto same = SavedAndLoaded(daily);
    same->Activate();
    // The clock is back at 04:59:58, so two seconds are left instead of ten days. The reward taken
    // under the later date still counts as claimed.
    EXPECT_LT(HoursLeft(*same), 1);
    EXPECT_EQ(same->BattlePass().ClaimedAmount(), 1);
}

}  // namespace
