/*
 * Turns bytes into spaced hex text and back, and gives a test its own content folder plus a shell
 * with a single dimension. The constructor sets hooks that belong to the whole process, and the
 * destructor resets the shell's functions and the folders before it deletes the files.
 */
#include "core/core_test.h"

#include <fstream>

#include <unistd.h>

#include "engine/content/content.h"

std::string Hex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes) hex += fmt::format("{}{:02X}", hex.empty() ? "" : " ", byte);
    return hex;
}

std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Two digits and a space make a step of three: "14 00" is read at 0 and at 3.
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

CoreTest::CoreTest() : content(std::filesystem::temp_directory_path() / fmt::format("wk-core-{}", getpid())) {
    static bool registered = (Core::RegisterTypes(), true);
    (void)registered;
    ForgetContent();
    Shell::GetDimension = [this](DimensionName name) { return name == DimensionName::General ? general : nullptr; };
    Dimension::SetCurrent(general);
}

CoreTest::~CoreTest() {
    Shell::GetDimension = {};
    Shell::Version = [] { return 0; };
    Content::SetFolders({});
    std::filesystem::remove_all(content);
}

void CoreTest::ForgetContent() {
    std::filesystem::remove_all(content);
    std::filesystem::create_directories(content);
    Content::SetFolders({content});
}

void CoreTest::Author(const std::string& name, const std::string& json) {
    std::ofstream(content / (name + ".json")) << json;
    Content::SetFolders({content});
}
