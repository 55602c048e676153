#include <gtest/gtest.h>
int main(int argc, char** argv) { testing::InitGoogleTest(&argc, argv); return RUN_ALL_TESTS(); }

// The graphics driver keeps a little for itself.
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so"; }
