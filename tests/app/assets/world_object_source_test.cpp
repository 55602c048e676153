/*
 * Checks that an object given back to its source ends up where that kind of source keeps its
 * objects: a loaded copy is destroyed, a pooled one is switched off and handed out again, an
 * existing one is merely switched off. `Take` fetches an object through the coroutine, and the
 * tests change `sourceType` between calls on the same source.
 */
#include "app/assets/world_object_source.h"

#include "core/core_test.h"
#include "core/scene/asset_pool.h"
#include "engine/flow/task.h"
#include "start/all_types.h"

namespace {

class WorldObjectSourceTest : public CoreTest {
protected:
    WorldObjectSourceTest() {
        RegisterAllTypes();
        Author("Bed", R"({ "AutoReleaseToDatabase": { "delay": 1 } })");
        pool = SceneObject::New("Pool")->Add<AssetPool>();
        source->asset = {"Bed"};
    }
    Weak<SceneObject> Take() {
        Weak<SceneObject> object;
        // The lambda captures nothing, because captures would die with the lambda while the
        // coroutine still runs. `into` is a local of `Take`, so the answer has to come within the
        // two frames below.
        auto keep = [](Ref<WorldObjectSource> from, Weak<SceneObject>& into) -> Task<> {
            into = co_await from->GetWorldObjectAsync({{{1, 2, 3}}});
        };
        keep(source, object).Forget();
        RunFrames(2);
        return object;
    }
    Ref<WorldObjectSource> source = Make<WorldObjectSource>();
    Weak<AssetPool> pool;
};

TEST_F(WorldObjectSourceTest, WhatIsGivenBackGoesWhereItCameFrom) {
    source->sourceType = SourceType::Addressable;
    Weak<SceneObject> copy = Take();
    EXPECT_EQ(copy->World().position, vec3(1, 2, 3));
    source->Release(*copy);
    EXPECT_FALSE(copy);

    source->sourceType = SourceType::AssetDatabase;
    Weak<SceneObject> pooled = Take();
    EXPECT_TRUE(pooled->ActiveInHierarchy());
    EXPECT_EQ(pooled->World().position, vec3(1, 2, 3));
    source->Release(*pooled);
    EXPECT_FALSE(pooled->Active());
    EXPECT_EQ(Take(), pooled);

    source->sourceType = SourceType::ExistingObject;
    source->existing = SceneObject::New("Old bed");
    source->existing->SetActive(false);
    EXPECT_EQ(Take(), source->existing);
    EXPECT_TRUE(source->existing->Active());
    source->Release(*source->existing);
    EXPECT_FALSE(source->existing->Active());
}

TEST_F(WorldObjectSourceTest, APooledObjectIsNeverHandedToTwo) {
    source->sourceType = SourceType::AssetDatabase;
    Weak<SceneObject> first = Take();
    source->Release(*first);
    // The second release must not put the object into the pool twice, or the next two calls of
    // `Take` would both get it.
    source->Release(*first);
    EXPECT_EQ(Take(), first);
    EXPECT_NE(Take(), first);
    RunSeconds(1.1);  // both go back by themselves
    EXPECT_FALSE(first->Active());
    // Three calls after the first release cycle made just two objects: `first`, used twice, and
    // one more.
    EXPECT_EQ(pool->Owner().Children().size(), 2u);
}

}  // namespace
