/*
 * Checks the whole content folder as it stands: that each file can be read, that each is named by
 * some other file, and that the hours of returning patients leave time before the kitchens and
 * laboratories begin. The first and last tests load content through the engine after registering
 * the types, while the second reads plain bytes from disk and needs no types at all.
 */
#include <filesystem>
#include <set>

#include "agents/schedule.h"
#include "app/app.h"
#include "core/core.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/system/files.h"
#include "stage/engine_test.h"
#include "stage/test_content.h"
#include "start/all_types.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

using AllContentTest = EngineTest;

static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";

TEST_F(AllContentTest, EveryFileCanBeRead) {
    RegisterAllTypes();
    Content::SetFolders({});
    for (const std::string& name : Content::Names()) {
        try {
            EXPECT_TRUE(Content::Find(name)) << name;
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
}

// A contract, a quest or a lesson that no list names would never come, and nobody would hear why.
TEST_F(AllContentTest, EachFileIsNamedSomewhere) {
    namespace fs = std::filesystem;
    // The transparent comparison lets find take a string_view, so no string is built for each word
    // of each file.
    std::set<std::string, std::less<>> unnamed;
    fs::path home = TestsFolder().parent_path();
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(home / "content")) {
        std::string folder = file.path().parent_path().filename();
        bool isForDevelopers = folder == "autopilots" || folder == "presets";
        if (file.is_regular_file() && !isForDevelopers) unnamed.insert(file.path().stem());
    }
    unnamed.erase("LegendaryCard");  // a sound that is found by the card's rarity
    for (const char* folder : {"content", "src", "tests"})
        for (const fs::directory_entry& file : fs::recursive_directory_iterator(home / folder)) {
            if (!file.is_regular_file() || file.path().extension() == ".sve") continue;
            const std::string bytes = ReadFile(file.path()), own = file.path().stem();
            const std::string_view text = bytes;
            // Walks from word to word: in "HeldNet", with its quotes, the word is HeldNet. When
            // the text ends within a word, find_first_not_of gives npos, and min turns that into
            // the size.
            for (size_t at = 0; (at = text.find_first_of(letters, at)) != text.npos;) {
                size_t end = std::min(text.find_first_not_of(letters, at), text.size());
                std::string_view word = text.substr(at, end - at);
                // A file that names only itself is still unnamed, hence the comparison with its
                // own stem.
                if (auto found = unnamed.find(word); found != unnamed.end() && word != own) unnamed.erase(found);
                at = end;
            }
        }
    EXPECT_THAT(unnamed, testing::IsEmpty()) << "Name it where others of its kind are named.";
}

// Or nobody would get any that day.
TEST_F(AllContentTest, WhoComesBackIsThereWhileLunchAndMedicineAreMade) {
    RegisterAllTypes();
    Content::SetFolders({});
    int rooms = 0;
    for (const char* name : {"Center1Blueprint", "Center2Blueprint", "Event1Blueprint", "Event2Blueprint"}) {
        auto center = Content::Get<EntityBuilder>(name);
        auto away = As<OfflineSettingsComponent>(center->GetComponent(OfflineSettingsComponent::ClassAlias));
        for (const ModuleInfo& module :
             As<CenterModulesSettings>(center->GetComponent(CenterModulesSettings::ClassAlias))->modules) {
            const std::string& room = module.config.Config()->Name();
            if (!room.ends_with("Kitchen") && !room.ends_with("Laboratory")) continue;
            auto day = As<ScheduleSettings>(module.config.Config()->GetComponent(ScheduleSettings::ClassAlias));
            // The hours in which somebody may come back must end three hours before the room's
            // first phase does: with a phase that ends at 12:00, by 9:00.
            for (const TimeRange& range : away->allowedRanges)
                EXPECT_LE(range.finishTime, (day->phases.front().finishTime - IntradayTime{3, 0})) << room;
            rooms++;
        }
    }
    // Rooms are picked by the end of their names, so after a renaming the loop could pass without
    // checking one. The exact count prevents that.
    EXPECT_EQ(rooms, 7);
}
