/*
 * Follows texts from keys and tokens to what the player reads, in English and Russian. The fixture
 * authors two language tables and the settings that join them to system languages, and Restart
 * makes the controller choose its language anew. Later tests cover the saved choice, labels, the
 * language list and the wording of durations.
 */
#include "core/localization/localization.h"

#include "app/app_test.h"
#include "core/library/services_registry.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/language.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/dropdown.h"
#include "engine/system/preferences.h"

using namespace std::chrono;

class LocalizationTest : public AppTest {
protected:
    // The Russian table lacks some keys on purpose, maps "{untranslated}" to itself and holds two
    // keys that lead to each other. The empty entry in glyphTokens still takes up a place, so
    // "[gems]" has index 2.
    LocalizationTest() {
        Author("English", R"({ "is": "LocalizationSourceConfig", "entries": {
            "{language.name}": "English", "{name}": "Ward", "{sign}": "{name} [number], [gems]", "{only.english}": "{name}!", "{untranslated}": "English" } })");
        Author("Russian", R"({ "is": "LocalizationSourceConfig", "entries": {
            "{name}": "Палата", "{untranslated}": "{untranslated}", "{circle}": "a{circle2}", "{circle2}": "b{circle}" } })");
        Author("LocalizationSettings", R"({ "is": "LocalizationSettings", "defaultSource": "English",
            "languageSourceEntries": [ { "systemLanguage": "en", "localizationSource": "English" },
                                       { "systemLanguage": "ru", "localizationSource": "Russian" } ],
            "glyphTokens": ["[cash]", "", "[gems]", "[game]"], "globalTokens": { "[game]": "Wardkeeper" } })");
        Restart();
    }
    ~LocalizationTest() override {
        Restart();
        // A static hook, which would otherwise stay in place for tests that expect plain label
        // texts.
        Label::Localize = {};
    }
    // Drops both the controller and the settings found earlier, so the next use reads them afresh.
    // Preferences stay, as they do between two runs of the game.
    void Restart() {
        LocalizationController::Instance = nullptr;
        Utilities::ServicesRegistry::Unregister<LocalizationSettings>();
    }
};

TEST_F(LocalizationTest, ReplacesKeysAndTokens) {
    SetSystemLanguage("ru");
    // "{sign}" exists only in English, but the "{name}" inside it is looked up in Russian first,
    // which gives "Палата 7, <sprite=2>". A key that maps to itself counts as missing and falls
    // back to English. Unknown keys, unknown tokens and unclosed brackets stay as they are.
    std::pair<const char*, const char*> cases[] = {
        {"{name}", "Палата"},
        {"{sign}", "Палата 7, <sprite=2>"},  // from the default language, with what the own one has
        {"{only.english}", "Палата!"},
        {"{untranslated}", "English"},
        {"{unknown}", "{unknown}"},
        {"As it stands: [number] [unknown] [game] { [", "As it stands: 7 [unknown] Wardkeeper { ["},
        {"[[number]] {{name}}", "[7] {Палата}"},
        {"", ""},
    };
    for (auto [text, expected] : cases)
        EXPECT_EQ(LocalizableText(text).Localize({{"[number]", "7"}}), expected) << text;
    // The two keys contain each other, so replacing them would never end. It has to stop with an
    // exception.
    EXPECT_THROW(Localization::Localize("{circle}"), std::exception);
}

TEST_F(LocalizationTest, AWordFollowsItsNumber) {
    // English takes the first form for 1 alone. Russian goes by the last digits: 1 and 21 take the
    // first form, 2 and 1,004 the second, 0 and 5 the third, and so do 11 and 112 despite their
    // last digit. The comma in "1,004" is skipped as a separator, and a text that is no number
    // takes the last form.
    std::tuple<const char*, const char*, const char*> cases[] = {
        {"1", "bed", "койка"},  {"2", "beds", "койки"},     {"5", "beds", "коек"},
        {"11", "beds", "коек"}, {"21", "beds", "койка"},    {"112", "beds", "коек"},
        {"0", "beds", "коек"},  {"1,004", "beds", "койки"}, {"many", "beds", "коек"},
    };
    for (auto [number, english, russian] : cases) {
        Tokens tokens{{"[number]", number}};
        EXPECT_EQ(Localization::Localize("[number|bed|beds]", tokens), english) << number;
        EXPECT_EQ(Localization::Localize("[number|койка|койки|коек]", tokens), russian) << number;
    }
}

TEST_F(LocalizationTest, KeepsTheLanguageUntilTheNextStart) {
    SetSystemLanguage("ru");
    EXPECT_EQ(Localization::Localize("{name}"), "Палата");
    SetSystemLanguage("en");  // the first start has decided
    Restart();
    EXPECT_EQ(Localization::Localize("{name}"), "Палата");
    // The language decides the decimal mark too, so the comma shows that Russian was kept here as
    // well.
    EXPECT_EQ(Fixed(1.5, 1), "1,5");

    LocalizationController& now = Localization::Current();
    ASSERT_EQ(now.Languages().size(), 2u);
    // Only the saved choice changes now. Texts stay Russian until Restart, so a running game never
    // mixes two languages.
    now.SetSavedLanguage(now.Languages()[0]);
    EXPECT_EQ(now.SavedLanguage().Value()->Name(), "English");
    EXPECT_EQ(Localization::Localize("{name}"), "Палата");
    Restart();
    EXPECT_EQ(Localization::Localize("{name}"), "Ward");

    SetPreference("Language", 12345);  // of a table that is gone
    // Neither the saved number nor "de" leads to a table, so the defaultSource of the settings is
    // used.
    SetSystemLanguage("de");
    Restart();
    EXPECT_EQ(Localization::Localize("{name}"), "Ward");
}

TEST_F(LocalizationTest, LabelsOfTemplatesSpeakThePlayersLanguage) {
    // Makes labels pass their text through the localization, so the key in the template comes out
    // as "Ward".
    Localization::LocalizeLabels();
    Author("Sign", R"({ "Rect": {}, "Label": { "text": "{name}" } })");
    EXPECT_EQ(Instantiate(Content::Get<Template>("Sign")->Root())->Get<Label>()->text, "Ward");
}

TEST_F(LocalizationTest, ThePlayerChoosesFromAList) {
    Author("Languages", R"({ "Rect": {}, "Dropdown": {}, "LocalizationDropdown": {} })");
    Weak<Dropdown> list = Instantiate(Content::Get<Template>("Languages")->Root())->Get<Dropdown>();
    // The Russian table has no "{language.name}". Its option shows "---" and does not fall back to
    // the default table, which would list "English" twice.
    EXPECT_EQ(list->options, (std::vector<std::string>{"English", "---"}));
    EXPECT_EQ(list->value, 0);
    // Choosing from the list stores the language at that index as the saved one, which takes
    // effect at the next start.
    list->Set(1);
    EXPECT_EQ(Localization::Current().SavedLanguage().Value()->Name(), "Russian");
}

class DurationTextTest : public AppTest {
protected:
    // The texts below are expected with no content folders set.
    DurationTextTest() { Content::SetFolders({}); }
};

TEST_F(DurationTextTest, ShowsTheTwoLargestParts) {
    using namespace CommonLocalizationKeys;
    // Minutes and seconds in second place get two digits, but hours after days do not. With the
    // flag set, tenths of a second are shown; without it they are cut off, so 59.5 gives "59s" and
    // not "60s". A negative span reads as zero.
    EXPECT_EQ(FromTimespan(days(1)), "1d 0h");
    EXPECT_EQ(FromTimespan(hours(3) + minutes(7)), "3h 07m");
    EXPECT_EQ(FromTimespan(seconds(60)), "1m 00s");
    EXPECT_EQ(FromTimespan(milliseconds(59500), true), "59.5s");
    EXPECT_EQ(FromTimespan(milliseconds(59500)), "59s");
    EXPECT_EQ(FromTimespan(seconds(-5), true), "0s");

    // In 24 hours and 3 minutes the two largest parts are 1 day and 0 hours, so the minutes are
    // never shown. The first flag decides whether that zero appears, as "1d 00h" or just "1d". The
    // long format picks singular or plural by the number: "1 day", "2 days".
    struct {
        TimeSpan span;
        bool insertSecondSectionIfZero, shortFormat;
        const char* text;
    } cases[] = {
        {hours(29) + minutes(3), false, true, "1d 05h"},
        {hours(24) + minutes(3), false, true, "1d"},
        {hours(24) + minutes(3), true, true, "1d 00h"},
        {hours(3) + minutes(7) + seconds(9), false, true, "3h 07m"},
        {minutes(12), false, true, "12m"},
        {seconds(0), true, true, "0s"},
        {hours(25), false, false, "1 day 01 hour"},
        {hours(1) + minutes(1), false, false, "1 hour 01 min"},
        {hours(48), true, false, "2 days 00 hours"},
    };
    for (auto& [span, insert, shortFormat, text] : cases) EXPECT_EQ(TwoSectionsTime(span, insert, shortFormat), text);
    EXPECT_EQ(LevelShortLocalized(5), "5 lvl");
}
