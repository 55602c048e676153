/*
 * Works the window of a room the way a player does: upgrading and building, going from room to
 * room, and leaving with the back key. After the taps a test compares the tiers of the facilities,
 * the state of the room or the texts on the screen. Some tests tap a spot measured once instead of
 * a label, because the button there changes its text or belongs to another room by then. Money is
 * handed out beforehand in the upgrade tests, so a missing level is not a matter of price.
 */
#include <set>

#include "agents/cooks.h"
#include "core/ecs/entity_bindings.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/task.h"
#include "modules/facilities_module.h"
#include "screens/facility_tiles.h"
#include "screens/hospital_test.h"
#include "screens/module_built.h"

namespace {

struct RoomButtonsTest : HospitalTest {
    void OpenRoom(const std::string& blueprint) {
        Room(blueprint).OpenModuleScreen();
        Wait(1);
    }
    // The point is not tied to the name any more: later taps on it hit whatever is there by then.
    // A button at x 200 with width 100 gives 250.
    vec2 MiddleOf(std::string_view name) {
        Box box = Rect::Of(Find(name))->World();
        return {box.x + box.width / 2, box.y + box.height / 2};
    }
    // Compares the beginning only, so the rest of the text is free to differ.
    bool Says(std::string_view beginning) {
        std::vector<std::string> texts = Texts();
        return std::ranges::any_of(texts, [&](const std::string& text) { return text.starts_with(beginning); });
    }
};

}  // namespace

TEST_F(RoomButtonsTest, QuickTapsOnUpgradeBuyOneLevelAndNeverReachTheNextThing) {
    center->MoneyController()->AddMoney(1e7f);
    OpenRoom("OrderliesRoom");
    // The cast to a reference throws if the room is of another kind, so the test can't go on with
    // a wrong one.
    auto& room = dynamic_cast<FacilitiesModuleController&>(Room("OrderliesRoom"));
    IFacility &first = *room.Facilities()[0], &second = *room.Facilities()[1];
    vec2 button = MiddleOf("Upgrade");
    // Ten taps without a pause buy one level, and the next round gets one again after a second.
    // The sum over the room equals the level as long as no other piece was bought.
    for (int level = 1; level <= first.MaxTier(); level++) {
        Wait(1);
        for (int tap = 0; tap < 10; tap++) Tap(button);
        EXPECT_EQ(first.CurrentTier(), level);
        EXPECT_EQ(room.CurrentTiers(), level);
    }

    Wait(1);
    // The first tap moves on to the second piece, whose button then lies under the same finger.
    // The other nineteen must not buy it.
    for (int tap = 0; tap < 20; tap++) Tap(button);  // "Next one", and then no more
    EXPECT_EQ(second.CurrentTier(), 0);
    Wait(1);
    Tap(button);
    EXPECT_EQ(second.CurrentTier(), 1);
}

TEST_F(RoomButtonsTest, TheNextOneComesRoundAndRound) {
    center->MoneyController()->AddMoney(1e9f);
    auto& room = dynamic_cast<FacilitiesModuleController&>(Room("OrderliesRoom"));
    int last = room.FacilitiesAmount() - 1;
    // Brings the first, second and last piece to their highest level. The limit of 30 keeps the
    // loop from running for ever if an upgrade has no effect.
    for (int piece : {0, 1, last})
        for (int i = 0; i < 30 && !room.Facilities()[piece]->IsFinalTier(); i++)
            room.Facilities()[piece]->Upgrade(true).Forget(), Wait(0.1);
    OpenRoom("OrderliesRoom");
    // From the last piece three taps lead round to index 0, then 1, then 2, which has not been
    // bought and so offers "Buy".
    Manager().GetActiveUiElement<ModuleBuiltScreen>()->Select(last);
    for (int tap = 0; tap < 3; tap++) {
        Wait(0.2);
        ASSERT_TRUE(Sees("At its best. Next one")) << tap;
        Tap("At its best. Next one");
    }
    Wait(0.2);
    EXPECT_TRUE(Sees("Buy"));  // the third
}

TEST_F(RoomButtonsTest, SteadyTapsOnUpgradeGoOnToTheHighestLevelAndStopThere) {
    center->MoneyController()->AddMoney(1e7f);
    OpenRoom("OrderliesRoom");
    auto& room = dynamic_cast<FacilitiesModuleController&>(Room("OrderliesRoom"));
    const IFacility& first = *room.Facilities()[0];
    vec2 button = MiddleOf("Upgrade");
    // At 0.2 seconds apart these taps are slower than the quick ones above, and there are ten for
    // each level. With 5 levels that is 50 taps, and the surplus must not go into the next piece.
    for (int tap = 0; tap < 10 * first.MaxTier(); tap++) {
        Tap(button);
        Wait(0.2);
    }
    EXPECT_TRUE(first.IsFinalTier());
    EXPECT_EQ(room.CurrentTiers(), first.MaxTier());
}

TEST_F(RoomButtonsTest, AButtonIsGreyUntilThereIsEnough) {
    Room("Center1Yard").ForceBuild();  // comes first
    OpenRoom("Laboratory");
    int price = Room("Laboratory").ConstructionCostInfo().cost, cash = center->MoneyController()->MoneyLeftInt();
    // Leaves one coin less than the price, whatever was there before: with a price of 500 and 800
    // in hand it adds -301, which leaves 499.
    center->MoneyController()->AddMoney(float(price - 1 - cash));
    Wait(0.1);
    Tap("Build");
    EXPECT_EQ(Room("Laboratory").CurrentState(), ModuleState::Available);
    center->MoneyController()->AddMoney(1);
    Wait(0.1);
    Tap("Build");
    EXPECT_EQ(Room("Laboratory").CurrentState(), ModuleState::Constructing);
}

TEST_F(RoomButtonsTest, TapsOnOneSpotGoFromRoomToRoom) {
    Room("Infirmary").ForceBuild();  // has more to say than the yards behind it
    OpenRoom("Infirmary");
    // Measured in the first room and used for all of them, so the key has to stay in place
    // although the rooms have more or less to say.
    vec2 next = MiddleOf("Next");
    std::set<const ModuleController*> seen;
    for (int tap = 0; tap < 3; tap++) {
        // Noted before the tap, so three rounds must find three different rooms. A tap that missed
        // would give the same one twice.
        seen.insert(Manager().GetActiveUiElement<ModuleBuiltScreen>()->Module().Get());
        Tap(next);
        Wait(1);
    }
    EXPECT_EQ(seen.size(), 3u);
}

TEST_F(RoomButtonsTest, WhoeverGoesFromWardToWardStaysAtTheSamePiece) {
    const auto& wards = center->GetBuiltModules(ModuleType::Cell);
    UiManager::Instance()->ShowUiElement(UiElementType::ModuleBuiltGeneric, wards.front());
    Wait(0.5);
    // The reference is used again after "Next": the screen stays and only its module changes.
    // There must be a second ward to go to.
    auto& screen = *Manager().GetActiveUiElement<ModuleBuiltScreen>();
    screen.Select(5);
    Tap("Next");
    Wait(0.5);
    EXPECT_NE(screen.Module(), wards.front());
    EXPECT_TRUE(Sees("Television"));
}

TEST_F(RoomButtonsTest, WhoeverHoldsUpgradeGetsLevelAfterLevelOfThatPiece) {
    center->MoneyController()->AddMoney(1e8f);
    OpenRoom("OrderliesRoom");
    auto& room = dynamic_cast<FacilitiesModuleController&>(Room("OrderliesRoom"));
    const IFacility &first = *room.Facilities()[0], &second = *room.Facilities()[1];
    Tap("Upgrade");
    EXPECT_EQ(first.CurrentTier(), 1);
    Wait(0.2);
    // The press falls 0.2 seconds after a purchase, in the pause that swallows quick taps. It must
    // not buy at once, but the hold has to start buying when it lasts.
    Press("Upgrade");  // while it takes no taps
    Wait(0.3);
    EXPECT_EQ(first.CurrentTier(), 1) << "he is only slow";
    Wait(1.5);
    int reached = first.CurrentTier();
    EXPECT_GT(reached, 2);
    // The hold belongs to the piece it began with. Once another is selected, neither that one nor
    // the first may gain a level, though the finger stays down for two more seconds.
    Manager().GetActiveUiElement<ModuleBuiltScreen>()->Select(1);  // by another finger
    Wait(2);
    EXPECT_EQ(second.CurrentTier(), 0);
    Release();
    EXPECT_EQ(first.CurrentTier(), reached);
}

TEST_F(RoomButtonsTest, EightPiecesStandInOneRowThatEndsInTheWindow) {
    OpenRoom("OrderliesRoom");
    std::vector<Weak<FacilityMiniPanel>> tiles = Find("Tiles").Below<FacilityMiniPanel>(false);
    ASSERT_EQ(tiles.size(), 8u);
    // The same y for the first and last tile means one row, and the right edge of the last has to
    // lie inside the window.
    Box first = Rect::Of(tiles.front()->Owner())->World(), last = Rect::Of(tiles.back()->Owner())->World();
    EXPECT_EQ(first.y, last.y);
    EXPECT_LT(last.x + last.width, Canvas::WindowSize().x);
}

TEST_F(RoomButtonsTest, FinishingNowCostsTheSameFromTheFirstFrameOn) {
    Room("DiningHall").ForceBuild();  // comes first
    OpenRoom("Kitchen");
    Tap("Build");
    // Gathers each amount shown in 90 frames. There is no wait after the tap, so a price that is
    // wrong for just the first frame would add a second entry.
    std::set<std::string> prices;
    for (int frame = 0; frame < 90; frame++) {
        for (const Weak<Label>& label : Find("Finish").Below<Label>(false))
            if (label->Owner().Name() == "Amount") prices.insert(label->text);
        RunFrames(1);
    }
    EXPECT_THAT(prices, testing::ElementsAre("2"));
}

TEST_F(RoomButtonsTest, TheBackKeyLeavesWhatIsSaidAboutARoomBeforeTheRoom) {
    OpenRoom("Admissions");
    Tap("Info");
    // The info hides this text of the room. The first Back brings it back and the second closes
    // the window.
    EXPECT_FALSE(Sees("Gateway 1"));
    Back();
    EXPECT_TRUE(Sees("Gateway 1"));
    Back();
    Wait(1);
    EXPECT_FALSE(Sees("Gateway 1"));
}

TEST_F(RoomButtonsTest, ARoomWithoutStaffSaysSoAndLeadsThere) {
    Room("Kitchen").ForceBuild();
    // The guild sits on the kitchen's own entity, so firing its one cook leaves this room without
    // staff.
    auto& cooks = *GetOrCreateController<CooksGuild>(Room("Kitchen").Entity());
    ASSERT_EQ(cooks.CurrentTotal(), 1);
    OpenRoom("Kitchen");
    EXPECT_FALSE(Sees("Nobody works here"));
    Back();
    cooks.Fire();
    OpenRoom("Kitchen");
    EXPECT_TRUE(Sees("The stove is lonely"));
    Keep("Nobody");
    // The hint leads to the place where somebody can be hired.
    Tap("Show");
    Wait(1);
    EXPECT_FALSE(Sees("Nobody works here"));
    EXPECT_TRUE(Sees("Hire"));
}

TEST_F(RoomButtonsTest, AnEmptyRoomSaysWhatItLacksUntilThatIsThere) {
    auto& kitchen = dynamic_cast<FacilitiesModuleController&>(Room("Kitchen"));
    kitchen.ForceBuild();
    // Turns to the room without opening its window, so the hint has to show in the hospital
    // itself.
    kitchen.FocusOnModule();
    Wait(2);
    EXPECT_TRUE(Says("Needs a stove"));
    // The upgrade is started and not awaited, hence the second before the hint is expected to be
    // gone.
    kitchen.Facilities()[0]->Upgrade(true).Forget();
    Wait(1);
    EXPECT_FALSE(Says("Needs a stove"));
}
