#include "app/app.h"
#include "core/core.h"
#include "engine/content/content.h"
#include "engine/engine.h"
#include "stage/engine_test.h"
#include "start/all_types.h"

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
