#pragma once
#include <string>

// Another core draws the letters of a text in a font, given by its file below /usr/share/fonts, so that no frame waits
// for them. Once for each font.
void PrepareLetters(const std::string& file, std::string text);
