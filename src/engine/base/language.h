#pragma once
#include <string>

// The language of the player's system as two letters: "ru". English when it names none.
const std::string& SystemLanguage();
void SetSystemLanguage(std::string language);  // for tests
