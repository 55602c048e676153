/*
 * Checks the tie between a long page and its row of tabs in both directions: choosing a tab moves
 * the page to a block, and moving the page selects the tab of the block seen best. The fixture
 * hangs page and blocks from their upper edges, so the page's y is the distance scrolled and a
 * block's y is minus its distance from the top. Tests move the page or click, run a few frames and
 * read the selected tab. Separate tests cover how much of a block is counted as visible.
 */
#include "ui/tab_scroll.h"
#include "engine/controls/scroll_view.h"
#include "ui/ui_test.h"

namespace {

// Three blocks of 1000 units in a window of 600, with a tab for each.
struct TabScrollTest : UiTest {
    TabScrollTest() {
        view = Put("view", *Manager().expandedSafe, {600, 600}, 0);
        page = Put("page", view->Owner(), {600, 3000}, 0);
        Weak<ScrollView> scroll = view->Owner().Add<ScrollView>();
        scroll->content = page;
        for (int i = 0; i < 3; i++) {
            blocks[i] = Put("block", page->Owner(), {600, 1000}, float(-1000 * i));
            blocks[i]->Owner().Add<VerticalBoundsDetector>();
            buttons[i] = Put("tab", view->Owner(), {10, 10}, 0)->Owner().Add<RadioButton>();
            buttons[i]->button = buttons[i]->Owner().Add<Button>();
        }
        tabs = view->Owner().Add<VerticalTabScroll>();
        tabs->scrollRect = scroll;
        tabs->longread = page;
        // A first tab is chosen before the page may choose one, and the frames that follow get the
        // fixture past the first moments, in which scrolling changes no tab.
        tabs->SetActiveButton(0);
        tabs->EnableScroll();
        RunFrames(3);
    }
    static Weak<Rect> Put(const char* name, SceneObject& parent, vec2 size, float y) {
        Weak<Rect> rect = SceneObject::New(name, &parent)->Add<Rect>();
        rect->anchorMin = rect->anchorMax = rect->pivot = {0.5f, 1};
        rect->sizeDelta = size;
        rect->position = {0, y};
        return rect;
    }
    int Selected() const {
        // -1 means no tab and 99 more than one, so a comparison with an index also proves that
        // just one is selected.
        int selected = -1;
        for (int i = 0; i < 3; i++)
            if (buttons[i]->Selected()) selected = selected < 0 ? i : 99;
        return selected;
    }
    int TabAt(float y) {
        page->position.y = y;
        RunFrames(2);
        return Selected();
    }

    Weak<Rect> view, page, blocks[3];
    Weak<RadioButton> buttons[3];
    Weak<VerticalTabScroll> tabs;
};

}  // namespace

TEST_F(TabScrollTest, TabTakesThePageToItsBlock) {
    // Farther ways take longer, though not in proportion: 2000 units take 0.4 seconds, 600 take
    // 0.3 and 100 take 0.2. The page is checked 0.05 seconds before and after that time, to catch
    // both a tween that is too quick and one that is too slow.
    for (auto [from, tab, seconds, to] :
         {std::tuple(0.f, 2, 0.4f, 2000.f), {900, 1, 0.2f, 1000}, {400, 1, 0.3f, 1000}}) {
        page->position.y = from;
        tabs->OnChildClick(*buttons[tab]);
        // The tab changes at once, before the page has moved.
        EXPECT_EQ(Selected(), tab);
        RunSeconds(seconds - 0.05);
        EXPECT_NE(page->position.y, to) << from;
        RunSeconds(0.1);
        EXPECT_EQ(page->position.y, to) << from;
    }
    // The page is 3000 high and the window 600, so 2400 is as far as it goes, short of the block's
    // 2700.
    blocks[2]->position.y = -2700;  // near the end: the page goes no further than it reaches
    tabs->EmulateTabClick(2);
    RunSeconds(0.5);
    EXPECT_EQ(page->position.y, 2400);
    EXPECT_EQ(Selected(), 2);
    tabs->SetTab(1);
    EXPECT_EQ(page->position.y, 1000);
    tabs->SetFocusOn(Put("offer", blocks[1]->Owner(), {600, 200}, -300)->Owner());
    // The offer hangs 300 below the top of a block that begins at 1000. Like SetTab, this jumps
    // without running a frame.
    EXPECT_EQ(page->position.y, 1300);
}

TEST_F(TabScrollTest, TabFollowsThePage) {
    EXPECT_EQ(TabAt(300), 0);   // one block fills the window
    EXPECT_EQ(TabAt(690), 0);   // 310 units of the first, 290 of the second
    EXPECT_EQ(TabAt(700), 1);   // as much of both: the later one
    EXPECT_EQ(TabAt(1000), 1);  // exactly at its upper edge
    EXPECT_EQ(TabAt(2400), 2);
    // The first two blocks now end at 200 and 400, so both are seen whole and the later one wins.
    blocks[0]->sizeDelta.y = blocks[1]->sizeDelta.y = 200;
    blocks[1]->position.y = -200;
    EXPECT_EQ(TabAt(0), 1);  // both fit
    blocks[1]->Owner().SetActive(false);
    // The second block is switched off and no longer counts, although its place is in the window.
    EXPECT_EQ(TabAt(1), 0);

    buttons[0]->Owner().SetActive(false);
    tabs->SetActiveButton(0);
    // The tab asked for is hidden, so the next one is taken.
    EXPECT_EQ(Selected(), 1);
    tabs->DisableScroll();
    // With following switched off, the third block fills the window and the tab still stays.
    EXPECT_EQ(TabAt(2000), 1);
}

TEST_F(TabScrollTest, WhatGoesAboveMovesNothingThatOneLooksAt) {
    tabs->EmulateTabClick(2);
    RunSeconds(0.5);
    blocks[0]->Owner().SetActive(false);
    blocks[1]->position.y = 0;
    blocks[2]->position.y = -1000;
    page->sizeDelta.y = 2000;
    RunFrames(2);
    // The page stood at 2000, at the top of the third block. With 1000 units gone above it, the
    // page must go back by as much to show the same thing.
    EXPECT_EQ(page->position.y, 1000);
}

TEST_F(TabScrollTest, FirstMomentsChangeNoTab) {
    tabs->DisableScroll();
    tabs->SetActiveButton(2);
    tabs->EnableScroll();
    RunFrames(2);
    // The page stands at 0, where the first tab would belong, but the chosen one holds until the
    // page really moves.
    EXPECT_EQ(Selected(), 2);
    EXPECT_EQ(TabAt(10), 0);
}

TEST(VisibilityInfo, CountsAlikeInBothDirections) {
    struct Case {
        float low, high;  // of the block; the window reaches from 0 to 600
        bool isFull;
        float seen;
    };
    // A block counts as full when it lies within the window or covers all of it, as from -100 to
    // 700. One that just touches an edge, as from 600 on, shows 0 and is not full.
    for (Case one : {Case{100, 300, true, 200},
                     {-100, 700, true, 600},
                     {0, 600, true, 600},
                     {0, 900, true, 600},
                     {-50, 100, false, 100},
                     {500, 900, false, 100},
                     {600, 900, false, 0},
                     {-90, 0, false, 0}}) {
        VisibilityInfo info = VisibilityInfo::Of(one.low, one.high, 0, 600);
        EXPECT_EQ(info.isFullyVisible, one.isFull) << one.low;
        EXPECT_EQ(info.pixelsVisible, one.seen) << one.low;
    }
}

TEST_F(TabScrollTest, ABlockMayReachFromOnePartToAnother) {
    Weak<Rect> first = Put("first", page->Owner(), {100, 50}, 0), last = Put("last", page->Owner(), {100, 50}, 0);
    last->position.x = 400;
    Weak<AxisBoundsDetector> both = page->Owner().Add<AxisBoundsDetector>();
    both->axis = Axis::X;
    both->minBound = first;
    both->maxBound = last;
    // The parts are 100 wide and centred at 0 and 400, so together they reach from -50 to 450. A
    // window that begins at 0 cuts off 50 of those 500.
    EXPECT_EQ(both->BoundsInfo(0, 1000).pixelsVisible, 450);  // each stands at its middle
    EXPECT_FALSE(both->BoundsInfo(0, 1000).isFullyVisible);
    EXPECT_TRUE(both->BoundsInfo(-50, 450).isFullyVisible);
}
