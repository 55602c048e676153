/*
 * Keeps one language code for the whole program, read from the environment at first use unless
 * replaced.
 */
#include "engine/base/language.h"

#include <cctype>
#include <cstdlib>

namespace {
std::string FromEnvironment() {
    // In the order in which the system itself asks them; "de_AT.UTF-8", "ru:en", "C".
    for (const char* name : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        // "C" passes this test but is one letter long, so it ends as English below; later
        // variables are then not asked.
        if (!value || !std::isalpha(static_cast<unsigned char>(value[0]))) continue;
        std::string language(value);
        // "de_AT.UTF-8" becomes "de"; without a separator the text keeps its length.
        language.resize(std::min(language.find_first_of("_.:@"), language.size()));
        return language.size() == 2 ? language : "en";
    }
    return "en";
}

std::string& Language() {
    static std::string language = FromEnvironment();
    return language;
}
}  // namespace

const std::string& SystemLanguage() { return Language(); }
void SetSystemLanguage(std::string language) { Language() = std::move(language); }
