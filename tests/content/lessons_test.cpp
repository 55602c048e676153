/*
 * Checks the lessons that designers write as content: that a slip is reported with its file, line
 * and reason, that each lesson is listed by an owner and can begin, and that the tags they may use
 * belong to real things. The fixture adds a temporary folder to the real content, so a test can
 * write a faulty lesson next to the true ones and read the error it causes. The other tests walk
 * the real lessons only.
 */
#include <algorithm>
#include <set>

#include "app/app.h"
#include "core/ecs/entity_builder.h"
#include "core/localization/localization.h"
#include "engine/engine.h"
#include "engine/system/files.h"
#include "events/event_settings.h"
#include "progression/tutorial.h"
#include "screens/scenario_triggers.h"
#include "stage/engine_test.h"
#include "stage/test_content.h"
#include "start/all_types.h"
#include "ui/lesson_tags.h"

// What designers write about lessons, and what it tells them when they slip.
class AuthoredLessonsTest : public EngineTest {
protected:
    AuthoredLessonsTest() {
        RegisterAllTypes();
        Content::SetFolders({TestsFolder().parent_path() / "content", folder.Path()});
        LocalizationController::Instance = nullptr;
    }
    ~AuthoredLessonsTest() override {
        LocalizationController::Instance = nullptr;
        Content::SetFolders({});
    }
    // Writes a lesson from the given parts, loads it and returns the message of the error, or an
    // empty string when it loads well.
    std::string Told(const std::string& triggers, const std::string& steps) {
        WriteFile(folder / "NewLesson.json", fmt::format(R"({{ "is": "EntityBuilder", "components": [
    {{ "is": "TypeComponent", "alias": "Scenario" }},
    {{ "is": "ScenarioStepsComponent", "info": {{ "type": "interstitial" }},
      "triggers": [ {} ],
      "steps": [
        {} ] }} ] }})",
                                                         triggers, steps));
        // Set again after the writing, so that the content is looked through with the new file in
        // place.
        Content::SetFolders({TestsFolder().parent_path() / "content", folder.Path()});
        try {
            Content::Find("NewLesson");
            return "";
        } catch (const Error& error) {
            return error.what();
        }
    }
    static Ref<ScenarioStepsComponent> StepsOf(const std::string& lesson) {
        auto builder = Content::Get<EntityBuilder>(lesson);
        return builder ? As<ScenarioStepsComponent>(builder->GetComponent(ScenarioStepsComponent::ClassAlias))
                       : nullptr;
    }

private:
    TemporaryFolder folder;
};

TEST_F(AuthoredLessonsTest, TellWhereADesignerHasSlipped) {
    struct Slip {
        std::string triggers, steps, line, reason;
    };
    const std::string begin = R"({ "is": "InstantTrigger" })";
    // The same frame without a slip must tell nothing, or the messages below could come from the
    // frame itself.
    EXPECT_EQ(Told(begin, R"({ "is": "EnableTutorialObjectStep", "tutorialObjectTag": "contract" })"), "");
    for (const Slip& slip : {
             Slip{begin, R"({ "is": "ShowMesage" })", ":6:", "no class ShowMesage"},
             {begin, R"({ "is": "ShowMessage", "hide": true })", ":6:", "hide"},
             {begin, R"({ "is": "ShowMessage", "info": { "localizableText": "{lessons.welcom}" } })",
              ":6:", "no text {lessons.welcom}"},
             {begin, R"({ "is": "EnableTutorialObjectStep", "tutorialObjectTag": "contrakt" })", ":6:", "'contrakt'"},
             {begin, R"({ "is": "InteractWithObject", "inputObjectTag": "banner" })", ":6:", "'banner'"},
             {begin, R"({ "is": "FocusCamera", "findByTarget": true, "targetTag": "moon" })", ":6:", "'moon'"},
             {begin, R"({ "is": "OnGameViewScreenTrigger" })", ":3:", "waits for ever"},
             {"", R"({ "is": "EnableInput" })", ":3:", "never begins"},
         }) {
        std::string told = Told(slip.triggers, slip.steps);
        EXPECT_THAT(told, testing::HasSubstr("NewLesson.json" + slip.line)) << slip.steps;
        EXPECT_THAT(told, testing::HasSubstr(slip.reason));
    }
}

// Each belongs to a hospital or to all players, and waits for no lesson that nobody gives there or before.
TEST_F(AuthoredLessonsTest, AllHaveTheirOccasion) {
    // Starts with every lesson there is. Those that an owner lists are taken out, and what remains
    // would never be given.
    std::set<std::string> lessons;
    for (const std::string& name : Content::Names())
        if (name.ends_with("Lesson")) lessons.insert(name);
    // Grows from owner to owner and is not cleared, so the order of the owners below counts: a
    // lesson of the second center may wait for one of the first, but not the other way round.
    std::set<AuxiliaryTutorialType> taught;
    // A std::function and not a plain lambda, because it calls itself for triggers that lie within
    // a queue.
    std::function<void(const ScenarioTrigger&)> examine = [&](const ScenarioTrigger& trigger) {
        if (auto queue = dynamic_cast<const TriggersQueue*>(&trigger))
            for (const Ref<ScenarioTrigger>& one : queue->triggers) examine(*one);
        if (auto later = dynamic_cast<const ScenarioCompletedTrigger*>(&trigger))
            for (AuxiliaryTutorialType type : later->types) EXPECT_TRUE(taught.contains(type)) << NameOf(type);
    };
    auto examineAll = [&](const std::vector<ScenariosComponent::Blueprint>& scenarios) {
        // All types of the list are noted before a trigger is examined, so a lesson may wait for
        // one that stands later in the same list.
        for (const auto& scenario : scenarios) taught.insert(ScenariosComponent::StepsOf(scenario).info.type);
        for (const auto& scenario : scenarios) {
            lessons.erase(std::string(Content::NameOf(scenario.ID())));
            for (const Ref<ScenarioTrigger>& trigger : ScenariosComponent::StepsOf(scenario).triggers)
                examine(*trigger);
        }
    };
    // `GameInstance` holds those for all players: beyond the first hospital they take its lessons for known.
    for (const char* owner : {"Center1Blueprint", "GameInstance", "Center2Blueprint", "Center3Blueprint",
                              "Center4Blueprint", "Center5Blueprint", "Center6Blueprint", "Event1Controller",
                              "Event1Blueprint", "Event2Controller", "Event2Blueprint"}) {
        auto blueprint = Content::Get<EntityBuilder>(owner);
        if (auto list = As<ScenariosComponent>(blueprint->GetComponent(ScenariosComponent::ClassAlias)))
            examineAll(list->scenarios);
        // Events keep their lessons in their settings as well. The welcome comes first, so the
        // others may wait for it, and the repeated ones also for those given once.
        if (auto event = As<Event_1SettingsComponent>(blueprint->GetComponent(Event_1SettingsComponent::ClassAlias))) {
            examineAll({event->welcomeTutorial});
            examineAll(event->oneShotTutorials);
            examineAll(event->repeatedTutorials);
        }
    }
    EXPECT_THAT(lessons, testing::IsEmpty()) << "No list names them: see LessonTags.json.";
}

// A name in the list without a thing would let a slip through.
TEST_F(AuthoredLessonsTest, NameThingsThatExist) {
    // One long text of all content and code except the lessons themselves, since a tag that only a
    // lesson mentions has no thing behind it.
    std::string things;
    for (const char* part : {"content", "src"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(TestsFolder().parent_path() / part))
            if (file.is_regular_file() && file.path().parent_path().filename() != "lessons")
                things += ReadFile(file.path());
    // Looks for the tag in both spellings, Tag": "contract" as in content and Tag = "contract" as
    // in code. Only the end of the field's name is compared, so longer names that end in Tag count
    // too.
    for (const std::string& tag : Content::Only<TutorialObjectsTags>()->tags)
        EXPECT_TRUE(things.find(fmt::format("Tag\": \"{}\"", tag)) != things.npos ||
                    things.find(fmt::format("Tag = \"{}\"", tag)) != things.npos)
            << tag;
}
