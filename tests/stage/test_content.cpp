/*
 * Finds the checkout by climbing from the running program until a folder holds tests/content, and
 * registers the game's content before that of the tests.
 */
#include "stage/test_content.h"

#include "engine/content/content.h"

std::filesystem::path TestsFolder() {
    std::filesystem::path root = std::filesystem::read_symlink("/proc/self/exe");
    while (!exists(root / "tests/content")) root = root.parent_path();
    return root / "tests";
}

TestContent::TestContent() {
    Content::SetFolders({TestsFolder().parent_path() / "content", TestsFolder() / "content"});
}

TestContent::~TestContent() { Content::SetFolders({}); }
