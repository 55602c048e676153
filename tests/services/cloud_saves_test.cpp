/*
 * Checks when a save is uploaded to the cloud and what is read back. Save hands over bytes with a
 * time and a play time, and InCloud loads them again; both run three frames so that the service
 * can finish. Start begins a new run of the manager, while the cloud's copy stays on disk.
 */
#include "services/services_test.h"

namespace {
struct CloudSavesTest : ServicesTest {
    CloudSavesTest() { CloudSavesManager::Initialize().Forget(); }

    void Save(std::string bytes, double second, double played) {
        CloudSavesManager::Save(std::move(bytes), {noon + Seconds(second), Seconds(played)});
        RunFrames(3);
    }
    std::string InCloud() {
        std::optional<std::string> bytes;
        Store(bytes, CloudSavesManager::Load()).Forget();
        RunFrames(3);
        return bytes.value_or("nothing");
    }
    const DateTime noon = Date(2026, 12, 22, 12);
};
}  // namespace

TEST_F(CloudSavesTest, UploadsAtMostEveryFortySecondsAndNeverLessPlayTime) {
    EXPECT_EQ(InCloud(), "nothing");
    struct Step {
        const char* bytes;
        double second, played;
        const char* kept;
    };
    // b comes 39 seconds after a and is held back, c comes 40 after a and goes up: a refused save
    // doesn't begin the wait anew. d has 139 seconds played against 140 and is refused, e has as
    // many and goes up, and f goes up although its time lies before e's.
    const Step steps[] = {{"a", 0, 100, "a"},   {"b", 39, 139, "a"},  {"c", 40, 140, "c"},
                          {"d", 900, 139, "c"}, {"e", 901, 140, "e"}, {"f", 500, 141, "f"}};  // the clock was ahead
    for (const Step& step : steps) {
        Save(step.bytes, step.second, step.played);
        EXPECT_EQ(InCloud(), step.kept) << step.bytes;
    }
    // The flag lifts the wait: this comes 1 second after f, and the unflagged one behind it is
    // held back again.
    CloudSavesManager::Save("paid for", {noon + Seconds(501), Seconds(142), true});
    CloudSavesManager::Save("and more", {noon + Seconds(502), Seconds(143)});
    RunFrames(3);
    EXPECT_EQ(InCloud(), "paid for");
}

TEST_F(CloudSavesTest, AnotherDeviceThatPlayedLongerIsNotOverwritten) {
    Save("mine", 0, 500);
    CloudSavesManager::Start();  // the same cloud, a new run
    CloudSavesManager::Initialize().Forget();
    Save("younger", 0, 499);
    EXPECT_EQ(InCloud(), "mine");
    // The new run has uploaded nothing yet, so one second is not too soon.
    Save("equal", 1, 500);
    EXPECT_EQ(InCloud(), "equal");
}

TEST_F(CloudSavesTest, FailedUploadDoesNotHoldBackTheNextOne) {
    CloudSavesManager::Service().committing.works = false;
    Save("lost", 0, 1);
    CloudSavesManager::Service().committing.works = true;
    Save("kept", 1, 2);
    EXPECT_EQ(InCloud(), "kept");
}

TEST_F(CloudSavesTest, OneUploadAtATimeAndTheNewestNext) {
    CloudSavesManager::Service().committing.seconds = 5;
    for (int i = 1; i <= 3; i++) CloudSavesManager::Save(std::to_string(i), {noon + Seconds(i * 50), Seconds(i)});
    RunSeconds(6);
    EXPECT_EQ(InCloud(), "1");
    RunSeconds(6);
    // An upload takes 5 seconds, so 12 seconds have room for two: 2 gave way to 3 while 1 was
    // under way.
    EXPECT_EQ(InCloud(), "3");
}

TEST_F(CloudSavesTest, WithoutSignInOrWithADamagedCopyThereIsNothing) {
    Save("good", 0, 1);
    WriteFile(folder / "Cloud" / "PGSAutosave", "damaged");
    EXPECT_EQ(InCloud(), "nothing");
    Save("next", 50, 2);
    EXPECT_EQ(InCloud(), "next");
    // The first line is a header: even if it can't be read, the bytes after it still count.
    // Without a second line there is nothing to give.
    WriteFile(folder / "Cloud" / "PGSAutosave", "?? damaged\nstill good");
    EXPECT_EQ(InCloud(), "still good");
    WriteFile(folder / "Cloud" / "PGSAutosave", "damaged");
    CloudSavesManager::Start();
    CloudSavesManager::Service().signingIn.works = false;
    bool ready = true;
    Store(ready, CloudSavesManager::Initialize()).Forget();
    EXPECT_FALSE(ready);
    Save("nowhere", 0, 9);
    EXPECT_EQ(ReadFile(folder / "Cloud" / "PGSAutosave"), "damaged");
}
