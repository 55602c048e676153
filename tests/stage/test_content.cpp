#include "stage/test_content.h"

#include "engine/content/content.h"

TestContent::TestContent() {
    std::filesystem::path root = std::filesystem::read_symlink("/proc/self/exe");
    while (!exists(root / "tests/content")) root = root.parent_path();
    Content::SetFolders({root / "content", root / "tests/content"});
}

TestContent::~TestContent() { Content::SetFolders({}); }
