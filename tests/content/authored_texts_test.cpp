#include <set>

#include "app/all_types.h"
#include "app/app.h"
#include "app/localization/localization.h"
#include "core/core.h"
#include "engine/engine.h"
#include "stage/engine_test.h"

using AuthoredTextsTest = EngineTest;

TEST_F(AuthoredTextsTest, AreCompleteInEveryLanguage) {
    RegisterAllTypes();
    Content::SetFolders({});
    App::LocalizationController = Make<LocalizationController>();

    std::set<std::string> keys;
    std::vector<Ref<LocalizationSourceConfig>> languages = Localization::Current().Languages();
    for (const auto& language : languages)
        for (const auto& [key, text] : language->entries) keys.insert(key);
    for (const std::string& key : keys) {
        for (const auto& language : languages) EXPECT_TRUE(language->Find(key)) << key << " in " << language->Name();
        EXPECT_EQ(Localization::Localize(key).find('{'), std::string::npos) << key << " names a text that is missing";
    }
    App::LocalizationController = nullptr;
}
