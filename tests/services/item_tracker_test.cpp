/*
 * Checks that an item tracker opened from a prototype passes on the amounts granted while somebody
 * holds it. Grant sends a message through the global messenger, the open trackers hear it, and
 * each writes a line with its own source into `told`.
 */
#include "services/item_tracker.h"

#include "core/library/messengers.h"
#include "engine/content/register.h"
#include "stage/engine_test.h"

using testing::ElementsAre;

namespace {
std::vector<std::string> told;

struct Medal : Object, Utilities::IAnalyticsItem {
    std::string ID() const override { return "medal"; }
};
struct Pass : Object, IAnalyticsItemSource {
    explicit Pass(std::string id) : id(std::move(id)) {}
    std::string ID() const override { return id; }
    std::string id;
};
struct TestTracker : AnalyticsItemTracker {
    std::string prefix;
    FIELDS(prefix);
    void SendMessage(const IAnalyticsItemSource& source, const Utilities::IAnalyticsItem& item, int delta) override {
        told.push_back(fmt::format("{} {} {} {}", prefix, source.ID(), item.ID(), delta));
    }
};
void Grant(int amount) {
    Utilities::GlobalMessenger<Utilities::ItemAmountChangedMessage>::Send({Make<Medal>(), amount});
}
}  // namespace

struct ItemTrackerTest : EngineTest {};

TEST_F(ItemTrackerTest, TellsWhatIsGrantedWhileItIsOpenWithItsOwnSource) {
    Register<TestTracker>();
    told.clear();
    Ref<TestTracker> prototype = Make<TestTracker>();
    prototype->prefix = "got";
    // Nothing is open yet: the prototype by itself must not hear this.
    Grant(1);
    {
        // Both trackers end with the block, where their references go, so the last Grant finds
        // nobody.
        Ref<AnalyticsItemTracker> weekly = AnalyticsItemTracker::Open(*prototype, Make<Pass>("weekly"));
        Ref<AnalyticsItemTracker> monthly = AnalyticsItemTracker::Open(*prototype, Make<Pass>("monthly"));
        Grant(2);
    }
    Grant(3);
    EXPECT_THAT(told, ElementsAre("got weekly medal 2", "got monthly medal 2"));
}
