#pragma once
#include <string>

// Numbers as players read them: separators of the language that the texts speak, halves rounded away from zero, never
// "-0".
// Files and messages to other programs use fmt, which does not depend on the language.
std::string Grouped(double value, int decimals = 0);  // 12,345
std::string Fixed(double value, int decimals);        // 7.00
std::string UpTo(double value, int decimals);         // 5.5, and 5 without needless zeros
std::string Plain(float value);                       // seven digits that count, no exponent
void SetNumberLanguage(std::string language);         // two letters; until then, and for none, that of the system
