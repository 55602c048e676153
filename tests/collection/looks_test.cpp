/*
 * Drives the running game and checks how the looks of the staff are won, bought, offered and worn,
 * and what that does to the gems. A test begins with Play, acts through the controllers or the
 * screen, and reads the result from skin statuses, the gem count or the colors on the workers. A
 * status changes at once but the clothes arrive later, so frames must run between putting a look
 * on and checking who wears it. The clock is moved by hand, with webTime before a start and
 * PassUntil during play. A second Play loads what was saved, so models are fetched anew after it.
 */
#include "agents/clothes.h"
#include "agents/orderlies.h"
#include "agents/staff_controller.h"
#include "app/cycle/controller_of_game.h"
#include "app/cycle/game_state.h"
#include "app/game_test.h"
#include "app/time/server_time.h"
#include "collection/skins.h"
#include "economy/money.h"
#include "economy/store_show_context.h"
#include "engine/base/name_hash.h"
#include "engine/flow/task.h"
#include "engine/world/animator.h"
#include "engine/world/renderer.h"
#include "modules/module_controller.h"
#include "progression/tutorial.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"
#include "world/equipment.h"

// What the staff wears, how one comes by it, and what it costs, in the running game.
class LooksTest : public GameTest {
protected:
    LooksTest() : GameTest(Picture::AreWanted() ? ivec2(540, 900) : ivec2(270, 480)) { isSeen = Picture::AreWanted(); }
    // The number is a balance to reach, not an amount to add: with 50 gems in the game, Play(1000)
    // adds 950. Zero leaves the balance as it was loaded, so it cannot be used to empty it.
    void Play(int gems = 0) {
        Start();
        ASSERT_TRUE(EntersGame());
        if (gems) Game::GemsController->AddGems(gems - Gems(), {});
    }
    static SkinsMechanicController& Looks() { return *ControllerOfGame<SkinsMechanicController>(); }
    static StaffSkinStatus StatusOf(StaffSkin skin) { return Looks().GetSkin(skin)->Status(); }
    static void Win(std::vector<StaffSkin> skins) { Looks().UnlockSkins(skins, {}, false); }
    static void WinAll() {
        // Win gets its own vector of the looks, so unlocking them does not walk the very set that
        // it changes.
        const std::set<StaffSkin>& left = Looks().ObtainableSkins();
        Win({left.begin(), left.end()});
    }
    // The shift is relative to the present: from noon on the 17th to the start of the 24th it is
    // six and a half days. The half second afterwards gives the controllers frames in which to
    // notice the new time.
    void PassUntil(DateTime date) {
        App::ServerTimeController->AddCheatTimeShift(date - App::Time());
        RunSeconds(0.5);
    }
    // Asked for anew at each call, because the current center changes with SwitchToCenter and with
    // a new start.
    static GuildController& Orderlies() {
        return *Game::CurrentCenter->StaffController()->GetGuild(AgentType::Orderly);
    }
    static SceneObject& LookOf(const BaseAgentController& worker) { return *worker.Transform().Find("Look"); }
    // A look may have several sources, and matching one of them is enough. Only the colors of the
    // renderers are compared, so two looks with equal colors would count as one.
    static bool Wears(const BaseAgentController& worker, StaffSkin skin) {
        return std::ranges::any_of(Looks().GetSkin(skin)->Config().sources, [&](const Address<Template>& source) {
            return LookOf(worker).Get<Renderer>()->Colors() ==
                   Content::Get<Template>(source.name)->Root().Get<Renderer>()->Colors();
        });
    }
    static bool AllWear(StaffSkin skin) {
        return std::ranges::all_of(Orderlies().Staff(), [&](const auto& one) { return Wears(*one, skin); });
    }
};

using enum StaffSkin;

TEST_F(LooksTest, OfTwoPutOnTheLastIsWornByAllAndNobodyStops) {
    Play();
    ASSERT_TRUE(AllWear(Orderly_Regular));
    Win({Orderly_Bear, Orderly_Squid});
    BaseAgentController& worker = *Orderlies().Staff().front();
    // The net in the hand and the pose halfway through the walk are what a change of clothes must
    // leave alone.
    worker.EquipmentController()->Equip(WorldObjectSource::Of(Content::Get<Template>("HeldNet")));
    worker.Animator().Play(NameHash("Walk"), 0.5f);
    float moment = worker.Animator().NormalizedTime();

    // No frame runs between the two calls, so the second look replaces the first while its clothes
    // are still on the way. The bear suit falls back to Unlocked and must never win the race.
    Looks().DressSkin(Orderly_Bear);
    Looks().DressSkin(Orderly_Squid);
    EXPECT_EQ(StatusOf(Orderly_Bear), StaffSkinStatus::Unlocked);
    EXPECT_EQ(StatusOf(Orderly_Squid), StaffSkinStatus::Dressed);
    EXPECT_TRUE(AllWear(Orderly_Regular)) << "their clothes are still being brought";
    ASSERT_TRUE(RunUntil([] { return AllWear(Orderly_Squid); }, 2));
    const Weak<Item>& net = worker.EquipmentController()->EquippedItems().front();
    EXPECT_TRUE(net->Owner().Above<Renderer>());
    // The path is searched after the change, so the net has to hang on the hand of the body that
    // is there now, not on one that went away with the former clothes.
    EXPECT_EQ(worker.Transform().Find("Look/lower_chest/arm.R/hand.R"), &*net->Owner().Parent());

    // The walk has moved on in the frames since, so it is set to 0.5 again. PutOn then follows
    // without a frame between, and the time must still equal the one measured at the start.
    worker.Animator().Play(NameHash("Walk"), 0.5f);
    PutOn(*Content::Get<Template>("OrderlySquid2"), worker);
    EXPECT_EQ(worker.Animator().State(), NameHash("Walk"));
    EXPECT_FLOAT_EQ(worker.Animator().NormalizedTime(), moment);

    // Whoever is hired later has to come in the look that is already on, without another
    // DressSkin.
    ASSERT_TRUE(Orderlies().CanHire(true));
    Orderlies().Hire(true).Forget();
    RunSeconds(0.5);
    EXPECT_TRUE(AllWear(Orderly_Squid));
    SaveWith(Gems());
    Play();
    EXPECT_TRUE(AllWear(Orderly_Squid));
    Looks().UndressSkin(Orderly_Squid);
    EXPECT_TRUE(RunUntil([] { return AllWear(Orderly_Regular); }, 2));
}

TEST_F(LooksTest, EachHospitalHasItsOwnClothesAndGivesThemOnce) {
    Play();
    KnowAllLessons();
    EXPECT_EQ(StatusOf(Orderly_C5), StaffSkinStatus::Locked);
    for (CenterType next : {CenterType::Center2, CenterType::Center3, CenterType::Center4, CenterType::Center5})
        Game::GetCenter(next)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center5);
    ASSERT_TRUE(RunUntil([] { return IsInGame() && Game::CurrentCenter->CenterType() == CenterType::Center5; }));
    EXPECT_TRUE(AllWear(Orderly_C5));
    // Orderly_C5 is worn here and yet only Unlocked, not Dressed: nobody put it on, it is what
    // orderlies of this center come in.
    for (StaffSkin won : {Orderly_C5, Janitor_C5, Mentor_Ammo}) EXPECT_EQ(StatusOf(won), StaffSkinStatus::Unlocked);
    for (StaffSkin later : {Orderly_C6, Orderly_E1}) EXPECT_EQ(StatusOf(later), StaffSkinStatus::Locked);
    // Looks that come with a center are not counted as found, so the total stays at 0.
    EXPECT_EQ(Looks().UnlockedSkinsStatistics().total, 0);

    int messages = 0;
    // Subscribed before the second start, so that a message sent while loading would be counted.
    // Looks that are already in the save must come back in silence.
    Subscription count = Game::MessageBroker.Receive<SkinUnlockedMessage>().Subscribe([&] { messages++; });
    SaveWith(Gems());
    Play();
    EXPECT_EQ(messages, 0);
    EXPECT_EQ(StatusOf(Orderly_C5), StaffSkinStatus::Unlocked);
}

// Once there was a blueprint for every face.
TEST_F(LooksTest, OlderGamesOfAllHospitalsOpenWithEveryWorker) {
    Play();
    KnowAllLessons();
    auto goTo = [this](int center) {
        App::GameCycleController->SwitchToCenter(CenterType(center));
        return RunUntil([&] { return IsInGame() && int(Game::CurrentCenter->CenterType()) == center; });
    };
    std::map<int, int> staff;
    for (int center = int(CenterType::Center1); center <= int(CenterType::Center6); center++) {
        Game::GetCenter(CenterType(center))->TryUnlock();
        // The first center is the current one after Play, so there is no switch to it.
        ASSERT_TRUE(center == int(CenterType::Center1) || goTo(center));
        // The loop walks a copy of the list, which stays whole whatever ForceBuild does to the
        // center's own.
        for (const Ref<ModuleController>& room : std::vector(Game::CurrentCenter->InnerModules()))
            if (!room->IsBuilt()) room->ForceBuild();
        RunSeconds(1, 0.1);
        staff[center] = Game::CurrentCenter->StaffController()->TotalStaff().Value();
        EXPECT_GE(staff[center], 5);
    }
    int former = 0;
    for (auto [center, amount] : staff)
        for (const Ref<Entity>& entity : Game::GameState->Get(DimensionName(center))->GetAllEntities()) {
            std::string name(Content::NameOf(entity->BlueprintId()));
            if (!name.ends_with("Agent") || name.starts_with("Patient")) continue;
            // Five is the length of "Agent", so the number goes right before it: OrderlyAgent
            // becomes Orderly2Agent. The count runs on over all centers and the numbers go 2, 3,
            // 4, 2 and so on.
            name.insert(name.size() - 5, std::to_string(2 + former++ % 3));
            entity->SetBlueprint(NameHash(name));
        }
    EXPECT_GT(former, 30);
    SaveWith(50);
    // Not through Play, where a failed ASSERT would leave only Play: here a game that does not
    // open ends the test before the centers are visited.
    Start();
    ASSERT_TRUE(EntersGame());
    for (auto [center, amount] : staff) {
        ASSERT_TRUE(goTo(center));
        EXPECT_EQ(Game::CurrentCenter->StaffController()->TotalStaff().Value(), amount) << center;
    }
}

TEST_F(LooksTest, WhoMovedOnBeforeTheLastLessonIsOfferedThemToo) {
    Play();
    // Builds the state of a player who went to the second center with the final lesson not
    // completed and no offer begun. After a reload the offer must still begin with the starter
    // look.
    std::erase(Tutorial::Instance->Entity().GetComponent<TutorialStatusComponent>()->completed,
               AuxiliaryTutorialType::new_game_final);
    Looks().Entity().GetComponent<SkinsMechanicStatusComponent>()->offerData = Make<SkinOfferData>();
    Game::GetCenter(CenterType::Center2)->TryUnlock();
    App::GameCycleController->SwitchToCenter(CenterType::Center2);
    RunSeconds(1);
    ASSERT_TRUE(EntersGame());
    SaveWith(Gems());
    Play();
    EXPECT_EQ(Looks().SkinOfferModel()->Mode(), SkinOfferMode::Starter);
}

TEST_F(LooksTest, TheWindowChangesForEverybodyOnMonday) {
    // A Monday at noon, so the next change is due at the start of the following Monday, the 24th.
    webTime = Date(2022, 10, 17, 12);
    Play(1000);
    SkinShowcaseModel* window = &*Looks().SkinShowcaseModel();
    // Takes the pointer by reference, so once window is set again after a new start, this reads
    // the new model.
    auto next = [&] { return window->RerollTimer()->FinishTime(); };
    EXPECT_EQ(next(), Date(2022, 10, 24));
    // Each change by hand costs 30 more than the one before, and after the third there is no other
    // until the week is over.
    for (int price : {30, 60, 90}) {
        int before = Gems();
        std::set<StaffSkin> shown{window->Left().skinId, window->Right().skinId};
        EXPECT_EQ(window->RerollCost(), price);
        window->RerollByPlayer();
        EXPECT_EQ(Gems(), before - price);
        EXPECT_FALSE(shown.contains(window->Left().skinId) || shown.contains(window->Right().skinId));
        EXPECT_NE(window->Left().skinId, window->Right().skinId);
    }
    EXPECT_FALSE(window->IsRerollAvailable());
    PassUntil(Date(2022, 10, 24));
    EXPECT_EQ(next(), Date(2022, 10, 31));
    EXPECT_TRUE(window->IsRerollAvailable());

    SaveWith(Gems());
    webTime = Date(2023, 12, 1);  // a clock that is ahead
    Play();
    SaveWith(Gems());
    // The game was last saved under a date a year ahead. The window must follow the present clock
    // all the same: this is a Wednesday, and the next Monday is 5 December 2022.
    webTime = Date(2022, 11, 30);
    Play();
    window = &*Looks().SkinShowcaseModel();
    EXPECT_EQ(next(), Date(2022, 12, 5));

    std::vector<StaffSkin> others(Looks().ObtainableSkins().begin(), Looks().ObtainableSkins().end());
    std::erase_if(others, [&](StaffSkin one) { return one == window->Left().skinId || one == window->Right().skinId; });
    // Leaves three looks to win: the two on show and this one. A change may not repeat what was
    // shown while something else is left, so the third must take the left slot and the right one
    // is filled from the rest.
    StaffSkin third = others.back();
    others.pop_back();
    Win(others);
    window->RerollByPlayer();
    EXPECT_EQ(window->Left().skinId, third);
    EXPECT_TRUE(window->Right().IsAvailable());
    EXPECT_NE(window->Right().skinId, third);

    Win({Looks().ObtainableSkins().begin(), Looks().ObtainableSkins().end()});
    EXPECT_FALSE(window->IsRerollAvailable());
}

TEST_F(LooksTest, GemsAreGoneAndTheLookIsThereOrNeither) {
    Play(5000);
    SkinChestModel& suitcase = *Looks().SkinChestModel();
    // The first suitcase costs 300 instead of the full 900, which is 66.7 percent off, rounded to
    // 67.
    EXPECT_EQ(suitcase.GetDiscountPercents(), 67);
    int left = 4, gems = 5000;
    for (int price : {300, 450, 600, 750, 900, 900}) {
        // Over the six purchases left runs 4, 3, 2, 1, 0, -1, and max keeps the last at 0. The
        // price climbs by 150 until the four discounts are used up, then stays at 900.
        EXPECT_EQ(suitcase.DiscountsLeft(), std::max(left--, 0));
        suitcase.PurchaseSkin();
        EXPECT_EQ(Gems(), gems -= price);
    }
    EXPECT_EQ(Looks().UnlockedSkinsStatistics().total, 6);
    Play();  // killed: a new process, without a word to the old one
    // Nothing was saved by the test before this start, so each purchase must have saved the gems
    // and the look by itself, and both together.
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Looks().UnlockedSkinsStatistics().total, 6);

    SkinShowcaseModel& today = *Looks().SkinShowcaseModel();
    Game::GemsController->AddGems(5000, {});
    while (!Looks().GetSkin(today.Right().skinId)->IsLocked()) today.RerollByPlayer();
    // A copy, because the purchase may change the window, while the second call has to name the
    // same look at the same cost. Of the three calls only the first may take gems.
    SkinShowcaseModel::Slot slot = today.Right();
    int before = Gems();
    today.PurchaseSkin(slot);
    today.PurchaseSkin(slot);  // twice in a row
    today.PurchaseSkin({});
    EXPECT_EQ(Gems(), before - slot.actualCost);
    Play();
    EXPECT_EQ(Gems(), before - slot.actualCost);
    EXPECT_TRUE(Looks().IsUnlocked(slot.skinId));

    WinAll();
    before = Gems();
    Looks().SkinChestModel()->PurchaseSkin();
    EXPECT_EQ(Gems(), before);
}

// Monday's lasts until Wednesday, Thursday's until Saturday, Saturday's until Monday.
TEST_F(LooksTest, ALookOfTheDayComesAndGoesByTheWeek) {
    webTime = Date(2024, 1, 1, 12);
    Play();
    SkinOfferModel& offer = *Looks().SkinOfferModel();
    ASSERT_EQ(offer.Mode(), SkinOfferMode::Starter);
    EXPECT_EQ(offer.SkinId(), Orderly_BritishGuardian);
    EXPECT_TRUE(offer.PurchaseSkin(Orderly_BritishGuardian));
    EXPECT_FALSE(offer.PurchaseSkin(Orderly_BritishGuardian));
    ASSERT_EQ(offer.Mode(), SkinOfferMode::WaitingDaily);
    PassUntil(offer.Timer()->FinishTime());
    ASSERT_EQ(offer.Mode(), SkinOfferMode::Daily);
    // The timer ends ten seconds after midnight. This first look of the day ends on a Saturday,
    // the 6th.
    EXPECT_EQ(offer.Timer()->FinishTime(), Date(2024, 1, 6) + Seconds(10));
    // The next five end on Monday, Wednesday, Thursday, Saturday and Monday again, so the look
    // that comes on Wednesday lasts a single day.
    for (int day : {8, 10, 11, 13, 15}) {
        StaffSkin before = offer.SkinId();
        PassUntil(offer.Timer()->FinishTime() + Seconds(1));
        EXPECT_NE(offer.SkinId(), before);
        EXPECT_EQ(offer.Timer()->FinishTime(), Date(2024, 1, day) + Seconds(10));
    }
    DateTime end = offer.Timer()->FinishTime();
    // Owning the look of the day closes its sale but must not bring the next one early.
    Win({offer.SkinId()});
    EXPECT_FALSE(offer.IsPurchasingAvailable());
    EXPECT_EQ(offer.Timer()->FinishTime(), end) << "the next one comes on time";
    WinAll();
    PassUntil(end + Seconds(1));
    EXPECT_EQ(offer.Mode(), SkinOfferMode::NoSkinsLeft);
    EXPECT_FALSE(offer.IsActive().Value());
    offer.Disable();
}

TEST_F(LooksTest, ThePlayerFindsALookAndPutsItOn) {
    // Exactly the price of the first suitcase, which is why no gems are left after it.
    Play(300);
    KnowAllLessons();
    Tap("Menu");
    RunSeconds(0.5);
    Keep("Menu");
    Tap("Looks");
    RunSeconds(1);
    Keep("Looks");
    EXPECT_TRUE(Sees("0 of 32 found"));
    UiManager::Instance()->ShowUiElement(UiElementType::Store, StoreShowContext::Tab(StoreTab::Skins));
    RunSeconds(1);
    Keep("Store");
    Tap("BuySuitcase");
    RunSeconds(0.5);
    Keep("Suitcase question");
    Tap("Spend");
    ASSERT_TRUE(RunUntil([] { return UiManager::Instance()->IsShowing(UiElementType::ChestOpening); }, 5));
    EXPECT_EQ(Gems(), 0);
    Keep("Opening begins");
    Back();  // finishes the motion,
    RunSeconds(0.5);
    Keep("Opening");
    EXPECT_TRUE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
    Back();  // and goes on
    RunSeconds(0.5);
    EXPECT_FALSE(UiManager::Instance()->IsShowing(UiElementType::ChestOpening));
    EXPECT_EQ(Looks().UnlockedSkinsStatistics().total, 1);
    SkinShowcaseModel& window = *Looks().SkinShowcaseModel();
    std::set<StaffSkin> others = Looks().ObtainableSkins();
    // Only the look in the left slot stays obtainable, so the right slot has to say that its look
    // is owned. Buying the left one then empties the store.
    others.erase(window.Left().skinId);
    Win({others.begin(), others.end()});
    Game::GemsController->AddGems(window.Left().actualCost, {});
    EXPECT_TRUE(Sees("Yours already"));
    window.PurchaseSkin(window.Left());
    RunSeconds(3);
    Back();  // closes the card of the new look
    RunSeconds(0.5);
    Keep("Store with nothing left");
    EXPECT_TRUE(Sees("The wardrobe is full"));
    EXPECT_FALSE(Sees("Yours already"));
    UiManager::Instance()->HideUiElement(UiElementType::Store);
    RunSeconds(0.5);
    // By now every look is owned, so this one can be put on whichever the suitcase gave.
    Tap("Bear suit");
    RunSeconds(0.5);
    Keep("Look");
    Tap("Put on");
    RunSeconds(1.2);
    EXPECT_TRUE(AllWear(Orderly_Bear));
    Keep("Look worn");
    Tap("Take off");
    RunSeconds(0.5);
    EXPECT_TRUE(AllWear(Orderly_Regular));
}
