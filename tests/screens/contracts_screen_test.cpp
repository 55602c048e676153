#include "screens/contracts_screen.h"

#include <algorithm>

#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "app/game_test.h"
#include "core/ecs/ecf.h"
#include "engine/canvas/rect.h"
#include "engine/flow/task.h"
#include "modules/facilities_module.h"
#include "progression/contract_quests.h"
#include "progression/tutorial.h"
#include "progression/tutorial_helper.h"
#include "screens/contracts_widget.h"
#include "screens/hospital_test.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

using Quests::QuestState;

struct ContractsScreenTest : HospitalTest {
    explicit ContractsScreenTest(ivec2 window = {540, 960}) : HospitalTest(window) {
        TutorialHelper::MarkNewGameTutorialsAsCompleted(*general);
        tutorial->Initialize().Forget();
        Manager().ShowUiElement(UiElementType::GameView, GameViewMode::Default);
        Wait(0.5);
    }
    ~ContractsScreenTest() override { tutorial->Entity().Disable(); }
    Ref<Tutorial> tutorial = ECF::CreateWithExistingOrNewEntity<Tutorial>(general);
    Ref<ContractsController> contracts = center->GetMechanic<ContractsController>();
    Ref<Quest> QuestAt(int index) const { return contracts->ActiveContract().Value()->ActiveQuests().at(index); }
};

TEST_F(ContractsScreenTest, TheGameViewAlwaysSaysWhatToDoNext) {
    EXPECT_TRUE(Sees("Show me"));
    Keep("to do");
    QuestAt(1)->ForceComplete();  // the first is still the next thing
    Wait(0.2);
    EXPECT_TRUE(Sees("Show me"));
    EXPECT_TRUE(Sees("!"));
    QuestAt(0)->ForceComplete();
    Wait(0.2);
    Keep("quest done");
    Tap("Claim");
    Wait(0.2);
    EXPECT_TRUE(Sees("Claim"));
    Wait(0.5);
    Tap("Claim");
    Wait(0.2);
    EXPECT_TRUE(Sees("Show me"));
    QuestAt(0)->ForceComplete();
    Wait(0.2);
    Tap("Claim");
    Wait(0.5);
    Keep("contract done");
    Tap("Open");
    Wait(1);
    Keep("reward");
    Tap("Claim");
    Wait(0.5);
    Keep("reward flies");
    Wait(1);
    EXPECT_EQ(contracts->ActiveContract().Value()->ContractNum(), 2);
    EXPECT_TRUE(Sees("0 of 3 done"));
    Keep("next contract");
}

TEST_F(ContractsScreenTest, WhoTapsOnAfterAClaimDoesNothingElse) {
    auto tapTwice = [this] {
        Box button = Rect::Of(Find("Claim"))->World();
        vec2 place(button.x + button.width / 2, button.y + button.height / 2);
        for (int i = 0; i < 2; i++) Tap(place), Wait(0.25);
    };
    size_t left = 3;
    auto isLeft = [&] {
        EXPECT_EQ(contracts->ActiveContract().Value()->ActiveQuests().size(), left);
        EXPECT_EQ(Manager().IsShowing(UiElementType::Contracts), left < 2);
    };
    QuestAt(0)->ForceComplete();
    Wait(0.2);
    tapTwice();
    left--;
    isLeft();
    Wait(1);
    QuestAt(0)->ForceComplete();
    Manager().ShowUiElement(UiElementType::Contracts);
    Wait(1);
    tapTwice();
    Keep("claimed");
    left--;
    isLeft();
    Wait(0.5);
    EXPECT_TRUE(Sees("2 of 3 done"));
    Keep("rest");
}

TEST_F(ContractsScreenTest, ShowMeLeadsToTheEquipmentThatIsWanted) {
    center->MoneyController()->AddMoney(1e5f);
    QuestAt(0)->ForceComplete();
    QuestAt(0)->Claim();
    Tap("Contract, 2 of 3 · 0/2");
    Wait(1);
    EXPECT_TRUE(Sees("1 of 3 done"));
    Tap("Show me");  // one of the list closes it
    Wait(1.5);
    EXPECT_FALSE(Manager().IsShowing(UiElementType::Contracts));
    Back();
    Wait(1);
    Tap("Show me");
    Wait(1.5);
    ASSERT_TRUE(Manager().IsShowing(UiElementType::ModuleBuiltGeneric));
    EXPECT_TRUE(Sees("Toilet"));
    Keep("shown");
}

TEST_F(ContractsScreenTest, TheLineKeepsToTheFirstOpenQuest) {
    std::string first = QuestAt(0)->Description();
    QuestAt(1)->ForceComplete();
    Wait(0.2);
    EXPECT_TRUE(Sees(first));
    EXPECT_FALSE(Sees("Claim"));
    EXPECT_TRUE(Manager().Owner().Below<ContractsWidget>(false).front()->attention->Active());
    QuestAt(0)->ForceComplete();
    Wait(0.2);
    EXPECT_TRUE(Sees("Claim"));
}

// In all shapes of window:
//   WARDKEEPER_PICTURES=folder build/quick/wardkeeper_tests --gtest_filter=*ContractsGallery*
struct ContractsGallery : ContractsScreenTest, testing::WithParamInterface<ivec2> {
    ContractsGallery() : ContractsScreenTest(GetParam()) {}
};
INSTANTIATE_TEST_SUITE_P(, ContractsGallery, testing::Values(ivec2(480, 800), ivec2(800, 1200), ivec2(1280, 720)));

TEST_P(ContractsGallery, Pictures) {
    if (!Picture::AreWanted()) return;
    for (int index : {0, 9, 17, 18}) {
        contracts->Deactivate();
        contracts->Status().ClearActiveContractData();
        contracts->Status().activeContractIndex = index;
        contracts->Activate();
        if (index < 18) QuestAt(1)->ForceComplete();
        Wait(0.5);
        Keep(fmt::format("line {}", index));
        Manager().ShowUiElement(UiElementType::Contracts);
        Wait(1);
        Keep(fmt::format("contract {}", index));
        if (index == 9) {
            contracts->ActiveContract().Value()->ForceCompleteQuests();
            while (!contracts->ActiveContract().Value()->ActiveQuests().empty()) QuestAt(0)->Claim();
            Wait(1);
            Keep("reward");
        }
        Back();
        Wait(0.5);
    }
}

// After the last contract, the same line leads to the next hospital.
TEST_F(GameTest, WhoeverHasNoContractLeftIsLedToTheNextHospital) {
    Start();
    ASSERT_TRUE(EntersGame());
    Tutorial::Instance->Reset();
    CenterController& center = *Game::CurrentCenter;
    while (Ref<Contract> contract = ContractsController::ActiveContractOf(center)) {
        contract->ForceCompleteQuests();
        while (!contract->ActiveQuests().empty()) Ref(contract->ActiveQuests().front())->Claim();
        ASSERT_TRUE(contract->Claim());
    }
    RunSeconds(1);
    EXPECT_TRUE(Sees("Enjoy the silence"));
    EXPECT_FALSE(Sees("Maple Hill is open"));
    center.AddCuredPoints(100000);
    RunSeconds(1);
    EXPECT_TRUE(Sees("All done here. Pack your things"));
    while (UiManager::Instance()->AnswerWhatCameByItself()) RunSeconds(1);  // a thank-you comes first
    Keep("next hospital");
    Tap("Maple Hill is open");
    EXPECT_TRUE(RunUntil([] { return UiManager::Instance()->IsShowing(UiElementType::Relocation); }, 3));
}
