/*
 * Runs all the tests and ends with one line of totals, in which leaks count as failures too.
 */
#include <cstdlib>

#include <gtest/gtest.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/common_interface_defs.h>
#include <sanitizer/lsan_interface.h>
#endif

namespace {
void PrintResult(int otherFailures) {
    const testing::UnitTest& tests = *testing::UnitTest::GetInstance();
    std::printf("%d passed, %d failed\n", tests.successful_test_count(), tests.failed_test_count() + otherFailures);
    std::fflush(stdout);
}
}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // The last 0 keeps a value that the environment already has.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // Ctrl+C ends the tests, not a window

    int leaks = 0;
#if __has_feature(address_sanitizer)
    // A sanitizer's error ends the process before main can print, so the totals are printed here,
    // with one failure more.
    __sanitizer_set_death_callback([] { PrintResult(1); });
#endif
    int result = RUN_ALL_TESTS();
#if __has_feature(address_sanitizer)
    leaks = __lsan_do_recoverable_leak_check();
#endif
    PrintResult(leaks);
    return result || leaks;
}
