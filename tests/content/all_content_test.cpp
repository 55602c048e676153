#include "agents/schedule.h"
#include "app/app.h"
#include "core/core.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "stage/engine_test.h"
#include "start/all_types.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

using AllContentTest = EngineTest;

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
            for (const TimeRange& range : away->allowedRanges)
                EXPECT_LE(range.finishTime, (day->phases.front().finishTime - IntradayTime{3, 0})) << room;
            rooms++;
        }
    }
    EXPECT_EQ(rooms, 7);
}
