#pragma once
#include <string_view>

// How the rectangles of the interface become panels, pictures and letters.
namespace CanvasShaders {
extern const std::string_view vertex, fragment;
extern const std::string_view plain;  // a fragment that is colour and nothing else
}  // namespace CanvasShaders
