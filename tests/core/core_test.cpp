#include "core/core_test.h"

#include <filesystem>

std::string Hex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes) hex += fmt::format("{}{:02X}", hex.empty() ? "" : " ", byte);
    return hex;
}

std::string Bytes(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 3) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

CoreTest::CoreTest() {
    static bool registered = (Core::RegisterTypes(), true);
    (void)registered;
    Shell::GetDimension = [this](DimensionName name) { return name == DimensionName::General ? general : nullptr; };
    Dimension::SetCurrent(general);
}

CoreTest::~CoreTest() {
    Shell::GetDimension = {};
    Shell::Version = [] { return 0; };
}
