#include "core/ecs/core_components.h"
#include "core/core_test.h"

namespace {

class EntityTest : public CoreTest {};

TEST_F(EntityTest, SavesAsTheFormatSays) {
    Ref<Entity> entity = Make<Entity>();
    entity->SetGuid(10005);
    entity->SetDimension(DimensionName::Center2);
    EXPECT_EQ(Saved(*entity), "15 27 00 00 29 00 EE 03 14 00");
}

}  // namespace
