/*
 * Chooses the player's language and replaces the keys and tokens in texts. The controller is made
 * at the first call of Current: it reads the settings, takes the saved language or else saves the
 * system's, and shows that one for as long as it lives. A later choice changes only the preference
 * and `savedLanguage`. Localize resolves keys from the chosen language, then from the default one,
 * and tokens from the caller's list, then from the global ones.
 */
#include "core/localization/localization.h"

#include <algorithm>
#include <set>

#include "core/library/services_registry.h"
#include "engine/base/language.h"
#include "engine/base/log.h"
#include "engine/base/name_hash.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/system/preferences.h"

static constexpr std::string_view Language = "Language";  // the hash of the chosen table's name

// Null also for an entry that repeats its key, so that Localize turns to the default language. The
// result points into `entries` and holds only as long as the entry does.
const std::string* LocalizationSourceConfig::Find(const std::string& key) const {
    auto found = entries.find(key);
    return found == entries.end() || found->second == key ? nullptr : &found->second;  // the key: not yet translated
}

// Localize uses `defaultSource` without a check for null, so settings without one must fail here.
void LocalizationSettings::OnLoaded() {
    auto isDefault = [this](const LanguageSourceEntry& entry) { return entry.localizationSource == defaultSource; };
    if (!defaultSource || std::ranges::none_of(languageSourceEntries, isDefault))
        throw Error("Players need a `defaultSource` that is one of the languages they can choose.");
}

LocalizationController::LocalizationController()
    : localizationSettings(Utilities::ServicesRegistry::Get<LocalizationSettings>()) {
    // A glyph token gets its sprite number from its place in the list, so reordering the list
    // changes the pictures. Global tokens are entered afterwards and win where both have the same
    // key.
    for (size_t i = 0; i < localizationSettings->glyphTokens.size(); i++)
        globalTokens[localizationSettings->glyphTokens[i]] = fmt::format("<sprite={}>", i);
    for (const auto& [key, text] : localizationSettings->globalTokens) globalTokens[key] = text;

    localizationSource = GetSavedLanguage();
    savedLanguage = localizationSource;
    // The system's language is saved at once. From then on it is found as the saved one, and a
    // change of the system's language no longer matters.
    if (!localizationSource) {
        localizationSource = GetSystemLanguage();
        SetSavedLanguage(localizationSource);
    }
    for (const LanguageSourceEntry& entry : localizationSettings->languageSourceEntries)
        if (entry.localizationSource == localizationSource) SetNumberLanguage(entry.systemLanguage);
}

// Several system languages may share one table, which is then listed once, at its first place. The
// dropdown uses positions in this list as its choices.
std::vector<Ref<LocalizationSourceConfig>> LocalizationController::Languages() const {
    std::vector<Ref<LocalizationSourceConfig>> languages;
    for (const LanguageSourceEntry& entry : localizationSettings->languageSourceEntries)
        if (std::find(languages.begin(), languages.end(), entry.localizationSource) == languages.end())
            languages.push_back(entry.localizationSource);
    return languages;
}

void LocalizationController::SetSavedLanguage(const Ref<LocalizationSourceConfig>& source) {
    // Only a hash of the asset's name is stored. After the asset is renamed the choice is not
    // found any more, and the next start falls back to the system's language.
    SetPreference(Language, NameHash(source->Name()));
    savedLanguage = source;
}

Ref<LocalizationSourceConfig> LocalizationController::GetSavedLanguage() const {
    std::optional<int> saved = Preference<int>(Language);
    // Without a preference `saved` is empty and equals no hash, so the result is null, as it is
    // for a language no longer offered.
    for (const Ref<LocalizationSourceConfig>& language : Languages())
        if (saved == NameHash(language->Name())) return language;
    return nullptr;
}

Ref<LocalizationSourceConfig> LocalizationController::GetSystemLanguage() const {
    if (localizationSettings->overridenLanguage) return localizationSettings->overridenLanguage;
    for (const LanguageSourceEntry& entry : localizationSettings->languageSourceEntries)
        if (entry.systemLanguage == SystemLanguage()) return entry.localizationSource;
    return localizationSettings->defaultSource;
}

// "{quit.title}" can only be meant as a key.
static void TellOnceOfMissing(const std::string& key) {
    // Kept for the whole run, so a text that is shown again and again warns once.
    static std::set<std::string> told;
    // "{0}" has no dot and is taken for ordinary text, without a warning.
    bool isKey = key.size() > 2 && key.back() == '}' && key.find('.') != key.npos && key.find(' ') == key.npos;
    if (isKey && told.insert(key).second) Log::Warning("There is no text {}. See content/texts.", key);
}

// Of "bed|beds" that for 1 or for any other number; of "койка|койки|коек" that for 1 and 21, 2 and 23, 5 and 11.
static std::string_view FormFor(std::string_view number, std::string_view forms) {
    // Signs and separators drop out: "1,021" is read as 1021. Of three forms it takes the first,
    // of two the second, because there only a plain 1 is singular.
    std::string digits;
    std::ranges::copy_if(number, std::back_inserter(digits), [](char one) { return one >= '0' && one <= '9'; });
    size_t length = digits.size();
    // Numbers ending in 10 to 19 are treated like a final 0: 12 and 112 take the third form, while
    // 22 takes the second.
    bool isTeen = length > 1 && digits[length - 2] == '1';
    char last = length == 0 || isTeen ? '0' : digits.back();
    int form = digits != "1";
    if (std::ranges::count(forms, '|') == 2) form = last == '1' ? 0 : last >= '2' && last <= '4' ? 1 : 2;
    // Each round cuts off one form and its bar. Where no bar is left, `npos + 1` wraps to 0 and
    // nothing is cut, so "[amount|bed]" gives "bed" for every number.
    for (; form > 0; form--) forms.remove_prefix(forms.find('|') + 1);
    return forms.substr(0, forms.find('|'));
}

std::string LocalizationController::Localize(std::string_view text, const Tokens& tokens, int depth) const {
    // Each key inside a key's text goes one level deeper. Without the limit, two texts that name
    // each other would recurse until the stack ran out.
    if (depth > 8) throw Error("The text '{}' holds itself. Take its key out of it, or out of the texts in it.", text);
    std::string result;
    while (true) {
        size_t open = text.find_first_of("{[");
        result += text.substr(0, open);
        if (open == text.npos) return result;
        text.remove_prefix(open);

        size_t end = text.find(text[0] == '{' ? '}' : ']');
        // Without a closing bracket the name is the opening one alone.
        std::string name(text.substr(0, end == text.npos ? 1 : end + 1));
        // "[amount|bed|beds]" is looked up as the token "[amount]", and "bed|beds" goes to FormFor
        // with the token's text as the number.
        size_t forms = text[0] == '[' ? name.find('|') : name.npos;
        std::string token = forms == name.npos ? name : name.substr(0, forms) + "]";
        const std::string* found = text[0] == '{' ? localizationSource->Find(name) : FindToken(token, tokens);
        if (!found && text[0] == '{') found = localizationSettings->defaultSource->Find(name);
        if (!found && text[0] == '{') TellOnceOfMissing(name);
        // Scanning goes on right behind the bracket, so in "[x {quit.title}]" the key is still
        // replaced though the outer name is unknown.
        if (!found) name.resize(1);  // only a bracket: what follows it may be a name
        // A key's text is localized in turn with the same tokens. A token's text goes in as it
        // stands, so brackets in a value are not replaced.
        if (!found) result += name;
        else if (text[0] == '{') result += Localize(*found, tokens, depth + 1);
        else if (forms == name.npos) result += *found;
        else result += FormFor(*found, std::string_view(name).substr(forms + 1, name.size() - forms - 2));
        text.remove_prefix(name.size());
    }
}

// The caller's tokens hide global ones of the same key, and the first of duplicates wins. The
// result points into `tokens` or the map, so it must not outlive them.
const std::string* LocalizationController::FindToken(const std::string& key, const Tokens& tokens) const {
    for (const Token& token : tokens)
        if (token.key == key) return &token.text;
    auto found = globalTokens.find(key);
    return found == globalTokens.end() ? nullptr : &found->second;
}

LocalizationController& Localization::Current() {
    if (!LocalizationController::Instance) LocalizationController::Instance = Make<LocalizationController>();
    return *LocalizationController::Instance;
}

std::string Localization::Localize(std::string_view text, const Tokens& tokens) {
    return Current().Localize(text, tokens);
}

void Localization::LocalizeLabels() {
    // Labels pass no tokens, so only keys and global tokens are replaced in them.
    Label::Localize = [](const std::string& text) { return Localize(text); };
}

std::string LocalizableText::Localize(const Tokens& tokens) const {
    return Localization::Localize(localizationKey, tokens);
}
