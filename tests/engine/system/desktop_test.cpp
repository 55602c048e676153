/*
 * Puts a script named xdg-open first in the PATH and checks which addresses reach it, and that
 * they arrive unchanged.
 */
#include "engine/system/desktop.h"

#include <cstdlib>
#include <fstream>

#include <unistd.h>

#include "engine/system/files.h"
#include "stage/engine_test.h"

using DesktopTest = EngineTest;

TEST_F(DesktopTest, OnlyWebPagesAreOpened) {
    // A browser that writes down what it was asked for.
    std::filesystem::path browser = DataFolder() / "xdg-open", asked = DataFolder() / "asked";
    // Written under another name and then moved, so that once the file exists its text is
    // complete.
    WriteFile(browser, "#!/bin/sh\nprintf '%s' \"$*\" > '" + asked.string() + ".part'\nmv '" + asked.string() +
                           ".part' '" + asked.string() + "'\n");
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    std::string path = std::getenv("PATH");
    setenv("PATH", (DataFolder().string() + ":" + path).c_str(), 1);

    for (const char* refused : {"file:///etc/passwd", "market://details?id=1", "--help", "", "https://a b"})
        EXPECT_FALSE(OpenAddress(refused)) << refused;
    // The shell characters must arrive as they are. The browser runs beside the test, hence the
    // wait of up to about 2 s.
    EXPECT_TRUE(OpenAddress("https://example.org/?a=$(id)&b='"));
    for (int i = 0; i < 200 && !std::filesystem::exists(asked); i++) usleep(10'000);
    EXPECT_EQ(ReadFile(asked), "https://example.org/?a=$(id)&b='");

    setenv("PATH", "/nowhere", 1);
    EXPECT_FALSE(OpenAddress("https://example.org"));
    setenv("PATH", path.c_str(), 1);
}
