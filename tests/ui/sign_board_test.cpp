/*
 * Checks how a board places signs in a window so that none covers another, a counter or the rim.
 * Tests add signs by the point they belong to, let the board arrange them and read back each one's
 * form and how far it was moved aside. Form and shift stay in the sign from one arrangement to the
 * next, so the order in which signs are added and the number of rounds matter. Seen() both counts
 * the visible signs and checks the rules for them.
 */
#include "ui/sign_board.h"

#include "engine/base/random.h"
#include "engine/canvas/rect.h"
#include "engine/world/camera.h"
#include "ui/effects_manager.h"
#include "ui/ui_test.h"

namespace {

struct SignBoardTest : testing::Test {
    static constexpr vec2 window{1080, 1920};

    Sign& Add(vec2 tip, Sign sign) {
        sign.tip = tip;
        // Signs are held by pointer so that the references given out stay valid when the vector
        // grows.
        all.push_back(std::make_unique<Sign>(sign));
        return *all.back();
    }
    // The boxes are relative to the tip: the whole sign is 280 wide, centred on it and standing on
    // it, the brief one 88 wide.
    static Sign Room(SignPriority priority = SignPriority::Plot) {
        return {.priority = priority, .whole = {-140, 0, 280, 112}, .brief = {-44, 0, 88, 88}, .reach = 150};
    }
    // Names no brief box and no reach, so a face stays with the defaults for both.
    static Sign Face(SignPriority priority = SignPriority::Mood) {
        return {.priority = priority, .whole = {-24, 0, 48, 48}};
    }
    void Arrange(int times = 1) {
        std::vector<Sign*> signs;
        for (auto& sign : all) signs.push_back(sign.get());
        for (int i = 0; i < times; i++) board.Arrange(signs, counters, window);
    }
    static Box Place(const Sign& sign) {
        const Box& box = sign.form == SignForm::Whole ? sign.whole : sign.brief;
        vec2 at = sign.tip + sign.aside;
        return {box.x + at.x, box.y + at.y, box.width, box.height};
    }
    static bool Overlap(const Box& a, const Box& b) {
        // The comparisons are strict, so boxes that share an edge do not overlap.
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    }
    // How many are seen; none on another one, on a counter or beyond the rim.
    int Seen() {
        // Starting with the counters lets one loop test a sign against them and the signs before
        // it; they are taken off the count again at the end.
        std::vector<Box> places = counters;
        for (auto& sign : all) {
            if (sign->form == SignForm::Hidden) continue;
            Box box = Place(*sign);
            EXPECT_TRUE(box.x >= 0 && box.y >= 0 && box.x + box.width <= window.x && box.y + box.height <= window.y);
            for (const Box& other : places) EXPECT_FALSE(Overlap(box, other));
            places.push_back(box);
        }
        return int(places.size() - counters.size());
    }

    SignBoard board;
    std::vector<std::unique_ptr<Sign>> all;
    std::vector<Box> counters{{32, 1700, 400, 180}, {800, 1700, 250, 180}};
};

}  // namespace

TEST_F(SignBoardTest, ACrowdOfSignsNeverOverlaps) {
    // The fixed seed gives the same crowd in each run. Some tips lie up to 100 beyond the window.
    Random chance(7);
    auto anywhere = [&] { return vec2(chance.Float(-100, 1180), chance.Float(-100, 2020)); };
    for (int i = 0; i < 50; i++) Add(anywhere(), Room(SignPriority(chance.Int(3, 7))));
    for (int i = 0; i < 200; i++) Add(anywhere(), Face(SignPriority(chance.Int(0, 3))));
    for (int turn = 0; turn < 20; turn++) {  // people walk
        Arrange();
        EXPECT_GT(Seen(), 70);
        // The first 50 are rooms and stay put; the faces after them wander.
        for (size_t i = 50; i < all.size(); i++) all[i]->tip += vec2(chance.Float(-9, 9), chance.Float(-9, 9));
    }
}

TEST_F(SignBoardTest, MakesRoomShrinksOrHides) {
    Sign& kitchen = Add({500, 900}, Room());
    Arrange();
    EXPECT_EQ(kitchen.form, SignForm::Whole);
    EXPECT_EQ(kitchen.aside, vec2(0));

    // The kitchen reaches from 360 to 640 and this one from 580 to 860, so 60 units have to be
    // made up.
    Sign& beside = Add({720, 900}, Room());  // steps aside
    Arrange();
    EXPECT_EQ(beside.form, SignForm::Whole);
    EXPECT_GT(beside.aside.x, 50);
    Seen();

    // Whole it would begin at 990, below the kitchen's upper edge of 1012. The brief box begins at
    // 1030 and is clear of it.
    Sign& above = Add({640, 1030}, {.whole = {-140, -40, 280, 112}, .brief = {-44, 0, 88, 88}});  // shrinks
    Arrange(2);
    EXPECT_EQ(above.form, SignForm::Brief);
    Seen();

    Sign& alarm = Add({500, 900}, Face(SignPriority::Alarm));  // whoever is less urgent makes room
    Sign& mood = Add({510, 910}, Face());
    Arrange(2);
    EXPECT_EQ(alarm.aside, vec2(0));
    EXPECT_EQ(mood.form, SignForm::Hidden);
    Seen();

    // The tip itself is outside the window, so even an alarm is hidden. The room's tip is inside,
    // so its sign is pushed in from the rim instead.
    Sign& outside = Add({-5, 900}, Face(SignPriority::Alarm));
    Sign& atTheRim = Add({20, 1300}, Room());
    Arrange();
    EXPECT_EQ(outside.form, SignForm::Hidden);
    EXPECT_GE(Place(atTheRim).x, 0);
}

TEST_F(SignBoardTest, WhoeverIsSeenStaysSoThatNothingFlickers) {
    Sign& walker = Add({300, 900}, Face());
    Sign& other = Add({500, 900}, Face());
    SignForm last = SignForm::Whole;
    int changes = 0;
    for (int step = 0; step < 400; step++) {
        walker.tip.x += 1;
        Arrange();
        EXPECT_EQ(walker.form, SignForm::Whole) << "it was there first";
        // exchange() stores the new form and returns the old one, so each change adds one. The
        // faces are 48 wide and collide while the walker is between 452 and 548: the other hides
        // once and comes back once, which makes two.
        changes += std::exchange(last, other.form) != other.form;
    }
    EXPECT_EQ(changes, 2);
}
