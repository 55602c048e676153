#include "app/app_test.h"
#include "app/cycle/controller_states.h"
#include "app/game_messages.h"
#include "core/ecs/ecf.h"
#include "core/register_type.h"
#include "engine/flow/task.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/scenario_triggers.h"
#include "world/center_type.h"

namespace {

std::string said;
Subject<std::string> bell;

struct SayStep : InstantState {
    std::string text;
    FIELDS(text);
    void Enter(SequenceSSM& machine) override {
        said += text;
        machine.StateCompleted(*this);
    }
};
struct BellTrigger : ScenarioTrigger {  // also as a step
    std::string name;
    FIELDS(name);
    void Enable(Entity&) override {
        waiting += bell.Subscribe([this](const std::string& rung) {
            if (rung == name) InvokeOnTrigger();
        });
    }
};
struct FailStep : InstantState {
    FIELDS();
    void Enter(SequenceSSM& machine) override { machine.StateFailed(*this); }
};

// Lessons that begin with a bell of their name and end with one in small letters.
struct ScenarioTest : AppTest {
    ScenarioTest() {
        static bool registered = (RegisterAll<SayStep, BellTrigger, FailStep>(), true);
        (void)registered;
        said.clear();
        Shell::GetDimensionBroker = [](DimensionName) -> MessageBroker& { return Game::MessageBroker; };
        StartTutorial();
    }
    void StartTutorial() {
        tutorial = ECF::CreateWithExistingOrNewEntity<Tutorial>(general);
        tutorial->Initialize().Forget();
    }
    void Lesson(const std::string& name, int priority, const std::string& type, const std::string& steps = "") {
        std::string end = name;
        end[0] = char(std::tolower(end[0]));
        Author(name, fmt::format(R"({{ "is": "EntityBuilder", "components": [
            {{ "is": "TypeComponent", "alias": "Scenario" }},
            {{ "is": "ScenarioStepsComponent", "priority": {}, "info": {{ "type": "{}", "oneShot": true }},
               "triggers": [{{ "is": "BellTrigger", "name": "{}" }}],
               "steps": [{{ "is": "SayStep", "text": "{}" }}, {}
                         {{ "is": "BellTrigger", "name": "{}" }}, {{ "is": "SayStep", "text": "{}" }}] }}] }})",
                                 priority, type, name, name, steps, end, end));
        Add(name);
    }
    void Add(const std::string& name) {
        if (Ref<Entity> entity = tutorial->CreateScenarioEntity(*general, NameHash(name)))
            MainControllerOf(*entity)->Initialize().Forget();
    }
    Ref<Tutorial> tutorial;
};

}  // namespace

TEST_F(ScenarioTest, OneLessonAtATimeAndTheMostUrgentFirst) {
    Lesson("A", 1, "new_game_welcome");
    Lesson("B", 5, "new_game_patron");
    Lesson("C", 10, "new_game_cured");
    Lesson("D", 5, "new_game_final");
    bell.Publish("A");
    EXPECT_EQ(said, "") << "before the center is ready";
    tutorial->Enable();
    for (const char* ring : {"A", "B", "D", "C", "B"}) bell.Publish(ring);
    EXPECT_EQ(said, "A");
    EXPECT_TRUE(TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::new_game_welcome));
    EXPECT_FALSE(TutorialHelper::IsPatronUnlocked());
    int heard = 0;
    Subscription unlocked = TutorialHelper::OnPatronUnlocked().Subscribe([&] { heard++; });
    for (const char* ring : {"a", "c", "b"}) bell.Publish(ring);
    EXPECT_EQ(said, "AaCcBbD");
    EXPECT_EQ(heard, 1);
    EXPECT_TRUE(TutorialHelper::IsPatronUnlocked());
    bell.Publish("d");
    EXPECT_FALSE(tutorial->IsAnyScenarioActive());
    EXPECT_EQ(Saved(*tutorial->Entity().GetComponent<TutorialStatusComponent>()), "04 00 00 00 0A 13 0C 1E");
    EXPECT_EQ(general->GetEntitiesByType(Scenario::ClassAlias).size(), 0u);
    Add("A");  // once and never again
    EXPECT_EQ(general->GetEntitiesByType(Scenario::ClassAlias).size(), 0u);
}

TEST_F(ScenarioTest, ALessonCutShortWaitsForItsTriggersAgain) {
    Author(
        "Both",
        R"({ "is": "CompositeStep", "steps": [{ "is": "SayStep", "text": "1" }, { "is": "SayStep", "text": "2" }] })");
    Lesson("A", 1, "new_game_welcome", R"("Both",)");  // steps that lessons share
    Lesson("B", 5, "new_game_patron", R"({ "is": "FailStep" },)");
    Lesson("C", 3, "new_game_cured");
    tutorial->Enable();
    for (const char* ring : {"A", "B", "C"}) bell.Publish(ring);
    tutorial->Reset();
    for (const char* ring : {"a", "A", "B"}) bell.Publish(ring);
    EXPECT_EQ(said, "A12") << "between two centers nothing happens";
    tutorial->Enable();
    bell.Publish("B");  // fails by itself
    bell.Publish("A");
    bell.Publish("a");
    EXPECT_EQ(said, "A12BA12a");
}

// The lessons of quests of Center2 and of its contract 3, where the second quest is the first that counts.
TEST_F(ScenarioTest, QuestsAndContractsBeginTheirOwnLessons) {
    auto anyQuest = Make<AnyQuestCompletedTrigger>();
    anyQuest->center = CenterType::Center2;
    auto quest = Make<QuestCompletedTrigger>();
    quest->center = CenterType::Center2;
    quest->contractIndex = 3;
    quest->questNumber = 2;
    std::vector<std::pair<char, Ref<ScenarioTrigger>>> triggers{
        {'a', anyQuest}, {'q', quest}, {'c', Make<ContractRewardTakenTrigger>()}, {'n', Make<NeverTrigger>()}};
    Subscriptions fired;
    for (auto& [letter, trigger] : triggers) {
        fired += trigger->OnTrigger().Subscribe([letter] { said += letter; });
        trigger->Enable(*Make<Entity>());
    }
    using Reward = RewardTakenMessage;
    for (auto& [taken, begun] :
         std::vector<std::pair<Reward, std::string>>{{Reward::Quest(CenterType::Center1, 3, 0, 2), ""},
                                                     {Reward::Quest(CenterType::Center2, 3, 0, 1), "a"},
                                                     {Reward::Quest(CenterType::Center2, 4, 0, 2), "a"},
                                                     {Reward::Quest(CenterType::Center2, 3, 1, 2), "aq"},
                                                     {Reward::Quest(CenterType::Center3, 3, 0, 2), "a"},
                                                     {Reward::Contract(CenterType::Center1, 0), "c"},
                                                     {Reward::Contract(CenterType::Center1, 1), ""}}) {
        said.clear();
        App::MessageBroker.Publish(taken);
        Game::MessageBroker.Publish(taken);
        EXPECT_EQ(said, begun) << NameOf(taken.centerType) << ' ' << taken.contractIndex;
    }
}
