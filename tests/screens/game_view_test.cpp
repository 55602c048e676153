/*
 * Plays the main view of a running hospital and checks what a player can read and tap there, how
 * lessons uncover it, and whether its parts overlap. The fixture leaves this view open with 2,500
 * in the purse and 40 gems, which is where the expected sums come from. Most tests change the game
 * through the center or a published message, let time pass, and then look for text on the screen.
 * SideKeysTest instead fills the side columns with keys of its own and compares the boxes of what
 * lies on the world, at several window sizes.
 */
#include "screens/game_view.h"

#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "app/saves/config_values.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect.h"
#include "screens/contracts_widget.h"
#include "screens/hospital_test.h"
#include "screens/notifications.h"
#include "screens/vip_campaign_screen.h"
#include "ui/interface_effects.h"

struct GameViewTest : HospitalTest {};

TEST_F(GameViewTest, SumsFollowThePurse) {
    // Makes 2,500.9, which rounding to the nearest would show as 2,501.
    center->MoneyController()->AddMoney(0.9f);
    EXPECT_TRUE(Sees("2,500"));  // never more than there is
    EXPECT_TRUE(Sees("40"));
    center->MoneyController()->AddMoney(1000);
    // A third of the way the sum is still on its way up; after 0.9 seconds in all it must have
    // arrived.
    Wait(0.3);
    EXPECT_FALSE(Sees("3,500"));  // counts up
    Wait(0.6);
    EXPECT_TRUE(Sees("3,500"));
}

TEST_F(GameViewTest, AHundredPercentAreCuredOnlyOnceItIsSo) {
    // One point short must not be rounded up: with a target of 1,000, say, 999 points are 99.9
    // percent and still have to read 99%.
    center->AddCuredPoints(RemoteHelper::CuredTarget(center->CenterType()) - 1);
    EXPECT_TRUE(Sees("99%"));
    center->AddCuredPoints(1);
    EXPECT_TRUE(Sees("100%"));
}

TEST_F(GameViewTest, BackKeyAsksWhetherToLeaveEachTime) {
    // The second Back closes the question without leaving, so the second round shows that it can
    // be asked again.
    for (int time : {1, 2}) {
        Back();
        Wait(0.5);
        EXPECT_TRUE(Sees("Leave the hospital?")) << time;
        Back();
        Wait(0.5);
        EXPECT_FALSE(Sees("Leave the hospital?")) << time;
    }
}

TEST_F(GameViewTest, TheGemsLeadToTheShop) {
    Tap("Gems");
    Wait(0.5);
    EXPECT_TRUE(Manager().IsShowing(UiElementType::Store));
}

TEST_F(GameViewTest, TappingFromRoomToRoomLeavesNoScreenBehind) {
    Open("Laboratory");
    EXPECT_TRUE(Sees("Build"));
    // Opened while the laboratory's screen is still up, which must give way to it. The single Back
    // below then has to reach the main view, not the laboratory.
    Open("EnergyPlant");
    EXPECT_TRUE(Sees("Equipped"));
    EXPECT_FALSE(Sees("Build"));
    EXPECT_FALSE(Sees("Cured"));
    Back();
    Wait(1);
    EXPECT_FALSE(Sees("Equipped"));
    EXPECT_TRUE(Sees("Cured"));
}

TEST_F(GameViewTest, ALessonBeginsWithNothing) {
    auto show = [&](int mode) {
        Manager().ShowUiElement(UiElementType::GameView, mode);
        Wait(0.2);
    };
    show(GameViewMode::Hidden);
    EXPECT_FALSE(Sees("2,500"));
    show(GameViewMode::ResourcesOnly);
    EXPECT_TRUE(Sees("2,500"));
    EXPECT_FALSE(Sees("23"));  // energy
}

TEST_F(GameViewTest, ALessonAddsOneThingAfterTheOther) {
    Manager().ShowUiElement(UiElementType::GameView, GameViewMode::Hidden);
    Wait(0.2);
    Weak<GameViewScreen> view = Manager().GetActiveUiElement<GameViewScreen>();
    // Pairs each element with the object that it should uncover, in the order in which they are
    // switched on.
    const std::pair<GameViewElement, Weak<SceneObject>> things[] = {
        {GameViewElement::Patients, view->patientsButton},
        {GameViewElement::Staff, view->staffButton},
        {GameViewElement::Time, view->timePanel->Owner()},
        {GameViewElement::Supplies, view->suppliesPanel->Owner()},
        {GameViewElement::VipCampaign, view->vipCampaignInvokerPanel->Owner()}};
    for (const auto& [element, thing] : things) {
        // Checked right before its own turn, so an element that brought a later one along would
        // fail here in a later round.
        EXPECT_FALSE(thing->ActiveInHierarchy()) << NameOf(element);
        view->EnableElement(element);
        EXPECT_TRUE(thing->ActiveInHierarchy()) << NameOf(element);
    }
}

TEST_F(GameViewTest, ABadgeMovesForAsLongAsItIsThere) {
    SceneObject& badge = *Find("Menu").Find("Attention");
    // Gives up after its time limit, so the call on the resting badge waits that long, while the
    // one on the moving badge returns as soon as it has grown enough.
    auto grows = [&] { return RunUntil([&] { return badge.Scale().x > 1.1f; }, 4); };
    EXPECT_FALSE(grows());
    badge.SetActive(true);
    EXPECT_TRUE(grows());
    badge.SetActive(false);
    // No frame runs in between, so hiding the badge must itself put the size back, whatever point
    // of the movement it had reached.
    EXPECT_FLOAT_EQ(badge.Scale().x, 1);
}

TEST_F(GameViewTest, ANewPlaceIsCelebratedOnce) {
    auto celebrations = [&] { return Manager().expandedSafe->Below<SimpleParticlesEffect>(false).size(); };
    // Only the flag differs between the two messages, and it alone decides whether there is a
    // celebration. The count is taken at once, so the effect must begin while the message is
    // handled.
    Game::MessageBroker.Publish(RelocationMessage{CenterType::Center2, false});
    EXPECT_EQ(celebrations(), 0);
    Game::MessageBroker.Publish(RelocationMessage{CenterType::Center2, true});
    EXPECT_EQ(celebrations(), 1);
    Wait(0.7);
    Keep("New place");
    Wait(4);
    EXPECT_EQ(celebrations(), 0);
}

// ---- the keys at the sides

struct SideKeysTest : HospitalTest, testing::WithParamInterface<ivec2> {
    // Hides the keys that the game put there, so that the columns show just as many as a test asks
    // for.
    SideKeysTest() : HospitalTest(GetParam()) {
        for (const Weak<SceneObject>& column : columns)
            for (const Ref<SceneObject>& own : column->Children()) own->SetActive(false);
    }
    void Fill(SceneObject& column, size_t count) {
        // Starts from nothing each time: going from 2 to 4 keys destroys the two and makes four
        // new ones.
        for (const Weak<SceneObject>& key : std::exchange(keys[&column], {})) Destroy(*key);
        while (keys[&column].size() < count)
            keys[&column].push_back(Instantiate(Content::Get<Template>("SideKey")->Root(), {.parent = &column}));
    }
    // Boxes that only touch do not meet: one from 0 to 10 and one from 10 to 20 fail the strict
    // comparison.
    static bool Meet(const Box& a, const Box& b) {
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    }
    // All that lies on the world must be seen whole.
    void ExpectRoomForEverything(const std::string& when) {
        // A copy, so that adding to it leaves the screen's own list alone.
        std::vector<Weak<SceneObject>> things = view->buttons;
        for (const Weak<UIElement>& panel :
             {view->moneyPanel, view->gemsPanel, view->curedProgressPanel, view->timePanel})
            things.push_back(panel->Owner());
        // The supplies count one by one, not as the whole panel, so the space between them may be
        // used.
        for (const Ref<SceneObject>& supply : view->suppliesPanel->Owner().Children()) things.push_back(*supply);
        things.push_back(view->contractsWidget->Owner());
        for (const auto& [column, own] : keys) std::ranges::copy(own, std::back_inserter(things));
        for (const Weak<NotificationElement>& banner : Manager().Owner().Below<NotificationElement>(false))
            things.push_back(banner->viewRectTransform);
        vec2 window = Canvas::WindowSize();
        for (size_t i = 0; i < things.size(); i++) {
            if (!things[i]->Active()) continue;
            Box box = Rect::Of(*things[i])->World();
            EXPECT_TRUE(box.x >= 0 && box.y >= 0 && box.x + box.width <= window.x && box.y + box.height <= window.y)
                << things[i]->Name() << " is cut, " << when;
            // Looks only at earlier things, so that each pair is compared once and nothing is
            // compared with itself.
            for (size_t j = 0; j < i; j++)
                EXPECT_FALSE(things[j]->Active() && Meet(box, Rect::Of(*things[j])->World()))
                    << things[i]->Name() << " covers " << things[j]->Name() << ", " << when;
        }
    }
    // Must stay above columns, which is filled from it, as members are initialised in the order of
    // their declaration. The base class has opened the view by then.
    Weak<GameViewScreen> view = Manager().GetActiveUiElement<GameViewScreen>();
    std::vector<Weak<SceneObject>> columns = view->sideKeys;
    std::map<SceneObject*, std::vector<Weak<SceneObject>>> keys;
};
// The test framework wants plain names for parameters, so ivec2(480, 800) becomes 480x800.
INSTANTIATE_TEST_SUITE_P(, SideKeysTest, testing::Values(ivec2(480, 800), ivec2(540, 960), ivec2(960, 540)),
                         [](const auto& info) { return fmt::format("{}x{}", info.param.x, info.param.y); });

TEST_P(SideKeysTest, HaveRoomAndCloseUp) {
    for (int amount : {320, -480}) Game::MessageBroker.Publish(IncomeMessage{IncomeContext::Balance, amount});
    Wait(0.6);
    for (auto [left, right] : {std::pair(2, 2), {4, 4}, {5, 7}}) {
        Fill(*columns[0], left);
        Fill(*columns[1], right);
        RunFrames(2);
        ExpectRoomForEverything(fmt::format("{} keys", left + right));
        Keep(fmt::format("{} keys", left + right));
    }
    std::vector<Weak<SceneObject>>& right = keys[&*columns[1]];
    // Taken before the key is hidden. The last round left seven keys on the right, so the third
    // and the fourth are there, and the fourth has to move up to this place.
    Box place = Rect::Of(*right[2])->World();
    right[2]->SetActive(false);
    RunFrames(2);
    EXPECT_FLOAT_EQ(Rect::Of(*right[3])->World().y, place.y);
}
