/*
 * Checks how services are looked up by type, how assets refer to each other by ID, and how a timer
 * follows the registered time service. Settings come from authored content, while the clock is
 * registered by hand. The registry outlives a single test, so the fixture unregisters what the
 * tests put or found there.
 */
#include "core/library/services_registry.h"

#include "core/core_test.h"
#include "core/library/date_timer.h"
#include "core/register_type.h"

using Utilities::DateTimer;
using Utilities::ITimeService;
using Utilities::ObjectDatabaseReference;
using Utilities::ServicesRegistry;

namespace {

struct Language : Asset {
    std::string greeting;
    FIELDS(greeting);
};
struct LanguageSettings : Asset {
    ObjectDatabaseReference<Language> first;
    FIELDS(first);
};

class ServicesTest : public CoreTest {
protected:
    ServicesTest() {
        Register<Language>();
        Register<LanguageSettings>();
    }
    ~ServicesTest() {
        ServicesRegistry::Unregister<LanguageSettings>();
        ServicesRegistry::Unregister<ITimeService>();
    }
};

TEST_F(ServicesTest, SettingsAreFoundByTheirClassAndReferToOtherAssetsById) {
    Author("Russian", R"({"is": "Language", "greeting": "Добрый день"})");
    Author("LanguageSettings", R"({"is": "LanguageSettings", "first": "Russian"})");
    // Nothing was registered by hand: the registry finds the asset that bears the name of the
    // class.
    const ObjectDatabaseReference<Language>& first = ServicesRegistry::Get<LanguageSettings>()->first;
    EXPECT_EQ(first.ID(), NameHash("Russian"));
    EXPECT_EQ(first.Config()->greeting, "Добрый день");
    EXPECT_EQ(ObjectDatabaseReference(first.Config()), first);
    // An ID that no asset has gives null. So does asking for Language as a service below, although
    // an asset of that class exists under the name "Russian".
    EXPECT_FALSE(ObjectDatabaseReference<Language>(77).Config());
    EXPECT_FALSE(ServicesRegistry::Get<Language>());
}

// Time moves only with the frames of the loop, so the tests decide exactly when a timer is due.
struct Clock : Object, ITimeService {
    DateTime Now() const override { return Date(2026, 1, 1) + Seconds(Loop::FrameTime()); }
};

TEST_F(ServicesTest, ADateTimerCallsBackOnce) {
    ServicesRegistry::Register<ITimeService>(Make<Clock>());
    EXPECT_FALSE(ServicesRegistry::Get<Clock>());  // by exactly the type it was registered as

    int calls = 0;
    auto call = [&] { calls++; };
    // Due after 10 seconds. After 9 nothing has happened, after 11 the call has come once and the
    // time left is 10 - 11 = -1.
    DateTimer timer(Date(2026, 1, 1), Date(2026, 1, 1, 0, 0, 10));
    timer.Start(call);
    RunSeconds(9, 1);
    EXPECT_EQ(calls, 0);
    RunSeconds(2, 1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(timer.TimeLeft(), Seconds(-1));
    // Starting a timer whose time is already over calls back at once, without waiting for a frame.
    timer.Start(call);
    EXPECT_EQ(calls, 2);
    // Start and finish are saved as two eight-byte numbers, lowest byte first. They differ by
    // 0x05F5E100, or 100,000,000 steps of 100 nanoseconds, which are the 10 seconds.
    EXPECT_EQ(Saved(timer), "00 00 F8 B4 C8 48 DE 08 00 E1 ED BA C8 48 DE 08");
    timer.SetFinishTime(Date(2026, 1, 2));
    timer.Start(call);
    timer.Cancel();
    // 100,000 seconds go well past the new finish a day later (86,400 seconds), so only Cancel can
    // have kept the count at 2.
    RunSeconds(100'000, 1000);
    EXPECT_EQ(calls, 2);
}

}  // namespace
