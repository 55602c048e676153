/*
 * Checks the texts of all languages against each other, against the keys that content and code
 * mention, and against the letters the fonts can draw. The fixture loads the content and sets up
 * the global localization controller, which the tests ask for the languages, and clears it again
 * at the end.
 */
#include <filesystem>
#include <set>

#include "app/app.h"
#include "core/core.h"
#include "core/localization/localization.h"
#include "engine/draw/text/font.h"
#include "engine/engine.h"
#include "engine/system/files.h"
#include "stage/engine_test.h"
#include "start/all_types.h"

class AuthoredTextsTest : public EngineTest {
protected:
    AuthoredTextsTest() {
        RegisterAllTypes();
        Content::SetFolders({});
        LocalizationController::Instance = Make<LocalizationController>();
    }
    ~AuthoredTextsTest() override { LocalizationController::Instance = nullptr; }
};

// "{quit.title}" and its like, where they stand in quotes.
static std::set<std::string> KeysIn(const std::string& file) {
    std::set<std::string> keys;
    // Each quotation mark flips this and each new line clears it, so an odd mark spoils no more
    // than the rest of its line.
    bool quoted = false;
    for (size_t at = 0; at < file.size(); at++) {
        if (file[at] == '\n') quoted = false;
        if (file[at] == '"') quoted = !quoted;
        if (file[at] != '{' || !quoted) continue;
        size_t end = file.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_.", at + 1);
        if (end == file.npos || file[end] != '}') continue;
        std::string key = file.substr(at, end + 1 - at);
        // The key keeps its braces, as the languages are asked for it in that form. It needs a
        // letter first and a dot somewhere, so placeholders such as {0} or {name} are passed over.
        if (std::isalpha(static_cast<unsigned char>(key[1])) && key.find('.') != key.npos) keys.insert(key);
    }
    return keys;
}

TEST_F(AuthoredTextsTest, AreCompleteInEveryLanguage) {
    // The union over all languages, so a key is checked everywhere even if a single language has
    // it.
    std::set<std::string> keys;
    std::vector<Ref<LocalizationSourceConfig>> languages = Localization::Current().Languages();
    for (const auto& language : languages)
        for (const auto& [key, text] : language->entries) keys.insert(key);
    for (const std::string& key : keys) {
        for (const auto& language : languages)
            EXPECT_TRUE(language->Find(key)) << key << " is missing in " << language->Name();
        // A text may name other texts. One that cannot be resolved leaves its brace in the result.
        EXPECT_EQ(Localization::Localize(key).find('{'), std::string::npos) << key << " names a text that is missing";
    }
}

TEST_F(AuthoredTextsTest, KnowEveryKeyThatContentAndCodeName) {
    namespace fs = std::filesystem;
    // Climbs from the folder of the running program to the nearest one above that holds the
    // content, so the test does not depend on the working directory.
    fs::path home = fs::read_symlink("/proc/self/exe").parent_path();
    while (!fs::exists(home / "content")) home = home.parent_path();
    std::vector<Ref<LocalizationSourceConfig>> languages = Localization::Current().Languages();
    int found = 0;
    for (const char* folder : {"content", "src"})
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(home / folder)) {
            if (!file.is_regular_file()) continue;
            for (const std::string& key : KeysIn(ReadFile(file.path()))) {
                found++;
                for (const auto& language : languages)
                    EXPECT_TRUE(language->Find(key))
                        << key << " of " << file.path() << " is missing in " << language->Name();
            }
        }
    EXPECT_GT(found, 100);  // else nothing was looked at
}

TEST_F(AuthoredTextsTest, HaveALetterForEveryCharacter) {
    for (const char* name : {"TextFont", "TitleFont", "DisplayFont"}) {
        Ref<Font> font = Content::Get<Font>(name);
        // A letter counts if the font or one of its direct fallbacks has it. Control characters
        // such as a line break are let through below, since they draw nothing.
        auto has = [&](char32_t letter) {
            return font->Has(letter) ||
                   std::ranges::any_of(font->fallbacks, [&](auto& one) { return one->Has(letter); });
        };
        for (const auto& language : Localization::Current().Languages())
            for (const auto& [key, text] : language->entries)
                for (char32_t letter : std::filesystem::path(text).u32string())
                    EXPECT_TRUE(letter < ' ' || has(letter))
                        << key << " in " << language->Name() << ": " << int(letter);
    }
}
