#pragma once
#include <map>

#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/flow/observable.h"

// All texts of one language, by key. A text may hold other keys, "{common.day}", and tokens, "[amount]". A word that
// goes with a number has its forms beside the token: "[amount] [amount|bed|beds]", "[amount|койка|койки|коек]".
class LocalizationSourceConfig : public Asset {
public:
    std::map<std::string, std::string> entries;
    FIELDS(entries);
    const std::string* Find(const std::string& key) const;
};

struct LanguageSourceEntry {
    std::string systemLanguage;  // "ru"
    Ref<LocalizationSourceConfig> localizationSource;
    FIELDS(systemLanguage, localizationSource);
};

class LocalizationSettings : public Asset {
public:
    Ref<LocalizationSourceConfig> defaultSource;      // also knows what another language lacks
    Ref<LocalizationSourceConfig> overridenLanguage;  // in place of the system's; usually none
    std::vector<LanguageSourceEntry> languageSourceEntries;
    std::vector<std::string> glyphTokens;             // what stands for <sprite=0> and so on
    std::map<std::string, std::string> globalTokens;  // known to every text
    FIELDS(defaultSource, overridenLanguage, languageSourceEntries, glyphTokens, globalTokens);
    void OnLoaded() override;
};

// Knows the player's language. A new choice applies from the next start on.
class LocalizationController : public Object {
public:
    static inline Ref<LocalizationController> Instance;  // made for whoever shows the first text
    LocalizationController();
    const Ref<LocalizationSourceConfig>& CurrentLanguage() const { return localizationSource; }
    std::vector<Ref<LocalizationSourceConfig>> Languages() const;
    Reactive<Ref<LocalizationSourceConfig>>& SavedLanguage() { return savedLanguage; }
    void SetSavedLanguage(const Ref<LocalizationSourceConfig>& source);

    // With all keys and tokens replaced. What nobody knows stays as it is.
    std::string Localize(std::string_view text, const Tokens& tokens = {}) const { return Localize(text, tokens, 0); }

private:
    Ref<LocalizationSourceConfig> GetSavedLanguage() const;
    Ref<LocalizationSourceConfig> GetSystemLanguage() const;
    std::string Localize(std::string_view text, const Tokens& tokens, int depth) const;
    const std::string* FindToken(const std::string& key, const Tokens& tokens) const;

    Ref<LocalizationSettings> localizationSettings;
    Ref<LocalizationSourceConfig> localizationSource;
    std::map<std::string, std::string> globalTokens;
    Reactive<Ref<LocalizationSourceConfig>> savedLanguage;
};

namespace Localization {
LocalizationController& Current();  // the instance
std::string Localize(std::string_view text, const Tokens& tokens = {});
void LocalizeLabels();  // from now on a label that wakes replaces the keys in its text
}  // namespace Localization
