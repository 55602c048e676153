/*
 * Checks that an image ends up with the picture asked for last, whichever arrives last, and with
 * none after Purge(), and that two sprites of one sheet load as themselves. Frames have to run for
 * a load to finish.
 */
#include "ui/sprite_loader.h"

#include "core/core_test.h"
#include "start/all_types.h"

using SpriteLoaderTest = CoreTest;

TEST_F(SpriteLoaderTest, ASlowPictureNeverReplacesANewerOne) {
    RegisterAllTypes();
    Author("Slow", R"({ "is": "Sprite" })");
    Author("Known", R"({ "is": "Sprite" })");
    SpriteLoader loader;
    loader.image = SceneObject::New("Picture")->Add<Image>();
    Ref<Sprite> known = Content::Get<Sprite>("Known");

    loader.LoadImmediate({"Slow"});
    // Without its picture the image is made transparent rather than shown blank.
    EXPECT_EQ(loader.image->color.a, 0);
    loader.LoadImmediate({"Known"});
    RunFrames(3);
    EXPECT_EQ(loader.image->sprite, known);

    loader.LoadImmediate({"Slow"});
    // Called while the load is still under way; its result must no longer reach the image.
    loader.Purge();
    RunFrames(3);
    EXPECT_FALSE(loader.image->sprite);
}

TEST_F(SpriteLoaderTest, TwoPicturesOfOneSheetAreToldApart) {
    RegisterAllTypes();
    Author("Fruit", R"({ "is": "SpriteSheet", "sprites": { "Pear": {}, "Plum": {} } })");
    Ref<Loading> pear = Content::Load(SpriteSource{"Fruit/Pear"}), plum = Content::Load(SpriteSource{"Fruit/Plum"});
    RunFrames(1);
    EXPECT_EQ(pear->Result<Sprite>(), Content::Get<Sprite>("Fruit/Pear"));
    EXPECT_EQ(plum->Result<Sprite>(), Content::Get<Sprite>("Fruit/Plum"));
}
