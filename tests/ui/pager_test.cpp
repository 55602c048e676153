/*
 * Checks a strip of pages that is swiped, tapped through by arrows and dots, or joined into an
 * endless ring. The fixture builds the pager from its template and fills the strip with pages; a
 * test then moves it and asks which page lies in the window, and whether the pager's own index
 * agrees. After a swipe or a tap half a second has to pass, because the strip glides to its page.
 */
#include "ui/pager.h"

#include "engine/controls/scroll_view.h"
#include "ui/pager_navigation.h"
#include "ui/radio_buttons.h"
#include "ui/ui_test.h"

namespace {

// Pages as wide as their window, half a unit a pixel.
struct PagerTest : UiTest {
    // The pager lets go of its tabs before their pages are destroyed. The loop relies on Destroy
    // taking the child off the strip at once; otherwise it would never end.
    void Fill(int pages) {
        pager->Clear();
        SceneObject& strip = strips->Owner();
        while (!strip.Children().empty()) Destroy(*strip.Children().back());
        for (int i = 0; i < pages; i++) {
            Weak<Rect> page = SceneObject::New(fmt::format("Page {}", i), &strip)->Add<Rect>();
            page->sizeDelta = {1000, 420};
            pager->AddTab(*page);
        }
        pager->SetTab(0);
        pager->EnableScroll();
        RunFrames(3);
    }
    int AfterSwipe(float pixels) {
        Drag(vec2(270, 480), {pixels, 0});
        RunSeconds(0.5);
        return Seen();
    }
    // The page that fills the window; -1: none does.
    int Seen() const {
        for (int i = 0; i < pager->Tabs().Count().Value(); i++) {
            Box page = pager->Tabs()[i]->World(), view = Rect::Of(pager->Owner())->World();
            // A page counts as seen when its left edge is within half a unit of the window's. The
            // result -2 means that the pager believes itself on another page than the one in view.
            if (std::abs(page.x - view.x) < 0.5f) return i == pager->CurrentIndex().Value() ? i : -2;
        }
        return -1;
    }
    // These three are set up in order, each found through the one before.
    Weak<SceneObject> whole =
        Instantiate(Content::Get<Template>("Pager")->Root(), {.parent = &*Manager().expandedSafe});
    Weak<FlexibleScrollingAxisTab> pager = whole->Find("Pages")->Get<FlexibleScrollingAxisTab>();
    Weak<Rect> strips = pager->Owner().Get<ScrollView>()->content;
};

}  // namespace

TEST_F(PagerTest, ComesToRestAtAPage) {
    Fill(3);
    // Each row goes on from the page the last one reached. From page 0 a pull of -50 turns to page
    // 1, while 30 either way springs back, and even -300 turns a single page. The lists part at
    // the fifth row: another -100 on page 2 stays there on a plain strip and comes round to 0 on
    // an endless one.
    struct {
        float way;  // of the finger, in pixels of a window of 540
        int page, endless;
    } swipes[] = {{-50, 1, 1},  {-30, 1, 1}, {30, 1, 1},  {-300, 2, 2},
                  {-100, 2, 0}, {100, 1, 2}, {100, 0, 1}, {100, 0, 0}};
    for (bool infinity : {true, false}) {
        pager->infinity = infinity;
        pager->SetTab(0);
        for (auto [way, page, endless] : swipes) EXPECT_EQ(AfterSwipe(way), infinity ? endless : page) << way;
    }
    // 60 sideways would be enough to turn a page, but the finger goes 90 the other way, so the
    // drag is not taken as a swipe.
    Drag(vec2(270, 480), {60, 90});  // across
    RunSeconds(0.5);
    EXPECT_EQ(Seen(), 0);
    pager->PermanentDisableScroll();
    // Enabling again must not undo the permanent stop.
    pager->EnableScroll();
    EXPECT_EQ(AfterSwipe(-100), 0);
}

TEST_F(PagerTest, ArrowsAndDotsLeadToPages) {
    Fill(1);
    EXPECT_FALSE(Sees("Forth"));
    Fill(3);
    Keep("Pager");
    // The arrows go round by default, so back from page 0 of 3 leads to page 2.
    Tap("Back");
    RunSeconds(0.5);
    EXPECT_EQ(Seen(), 2);
    auto points = whole->Find("Points")->Below<RadioButton>(false);
    ASSERT_EQ(points.size(), 3);
    EXPECT_TRUE(points[2]->Selected());
    Box dot = Rect::Of(points[1]->Owner())->World();
    Tap(vec2(dot.x + dot.width / 2, dot.y + dot.height / 2));
    RunSeconds(0.5);
    EXPECT_EQ(Seen(), 1);
    EXPECT_TRUE(points[1]->Selected());

    Weak<ArrowScrollingModule> arrows = whole->Find("Arrows")->Get<ArrowScrollingModule>();
    arrows->isCyclical = false;
    pager->SetTab(0);
    EXPECT_FALSE(Sees("Back"));
    EXPECT_TRUE(Sees("Forth"));

    Fill(4);
    // Two dots now stand for four pages, and the last page lights the second. The list is fetched
    // anew because the set of visible dots has changed.
    whole->Find("Points")->Get<NavigationPanelScrollingModule>()->SetHasTwoItem(true);
    pager->SetTab(3);
    points = whole->Find("Points")->Below<RadioButton>(false);
    ASSERT_EQ(points.size(), 2);
    EXPECT_TRUE(points[1]->Selected());
}

TEST_F(PagerTest, EndlessStripHasNeighboursOnBothSides) {
    Weak<SceneObject> strip = strips->Owner();
    Weak<SceneObject> view = pager->Owner();
    // Another kind of pager takes over the same view. The fixture's own is gone from here on, so
    // Fill and Seen can't be used in this test.
    Destroy(*pager);
    Weak<InfinityScrollingAxisTab> endless = view->Add<InfinityScrollingAxisTab>();
    for (int i = 0; i < 4; i++) {
        Weak<Rect> page = SceneObject::New("Page", &*strip)->Add<Rect>();
        page->sizeDelta = {1000, 420};
        endless->AddTab(*page);
    }
    // Counts in whole pages of 500 units from the window: 0 is in view, 1 lies to the right, -1 to
    // the left.
    auto placeOf = [&](int page) {
        return std::lround((endless->Tabs()[page]->World().x - Rect::Of(*view)->World().x) / 500);
    };
    endless->SetTab(0);
    endless->EnableScroll();
    for (int page : {0, 1, 2, 3, 0}) {
        RunFrames(3);
        EXPECT_EQ(endless->CurrentIndex().Value(), page);
        EXPECT_EQ(placeOf(page), 0) << page;
        EXPECT_EQ(placeOf((page + 1) % 4), 1) << page;
        // Adding 3 and taking the rest by 4 gives the page before without going negative: for page
        // 0 it is 3.
        EXPECT_EQ(placeOf((page + 3) % 4), -1) << page;
        Drag(vec2(270, 480), {-60, 0});
        RunSeconds(0.5);
    }
    endless->SetTab(3);
    endless->SetTab(0);  // one step on, not three back
    // Checked without running a frame, so the neighbours must already be in place when SetTab
    // returns.
    EXPECT_EQ(placeOf(3), -1);
}

TEST_F(PagerTest, AFewDotsServeAnyNumberOfPages) {
    Weak<SceneObject> row = SceneObject::New("dots", &*whole);
    // Off until the dots and the pager are in place, so that the panel starts with all it needs.
    row->SetActive(false);
    std::vector<Weak<RadioButton>> dots;
    for (int i = 0; i < 3; i++) {
        Weak<SceneObject> dot = SceneObject::New("dot", &*row);
        dots.push_back(dot->Add<RadioButton>());
        dots.back()->button = dot->Add<Button>();
    }
    Fill(8);
    row->Add<PointNavigationPanelModule>()->scroll = pager;
    row->SetActive(true);
    for (int page = 0; page < 8; page++) {
        pager->SetTab(page);
        RunFrames(1);
        // The dots are used in turn: page 7 lights dot 1, and the other two must be off.
        for (int i = 0; i < 3; i++) EXPECT_EQ(dots[i]->Selected(), i == page % 3) << page;
    }
}
