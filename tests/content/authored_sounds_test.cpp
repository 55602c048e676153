/*
 * Synthesizes each sound in the content and measures its samples: the loudest must lie between
 * 2000 and 24000, and the end must meet silence or, in a loop, the start. Content that is not a
 * sound is passed over.
 */
#include "engine/content/content.h"
#include "engine/engine.h"
#include "engine/sound/sound.h"
#include "engine/sound/synthesizer.h"
#include "engine/system/files.h"
#include "stage/engine_test.h"
#include "start/all_types.h"

using AuthoredSoundsTest = EngineTest;

TEST_F(AuthoredSoundsTest, NeitherClipNorJump) {
    RegisterAllTypes();
    Content::SetFolders({});
    for (const std::string& name : Content::Names()) {
        Ref<Sound> sound = Content::Get<Sound>(name);
        if (!sound) continue;
        std::vector<int16_t> samples = Synthesize(ReadScore(sound->tones, sound->phrases, sound->room, sound->loop));
        ASSERT_FALSE(samples.empty()) << name;
        if (const char* folder = std::getenv("WARDKEEPER_SOUNDS"))  // to hear them: play -r 44100 -c 2 -b 16 -e signed
            WriteFile(fmt::format("{}/{}.raw", folder, name),
                      {reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(int16_t)});
        auto [low, high] = std::minmax_element(samples.begin(), samples.end());
        // The minus turns the 16-bit sample into an int, so even -32768 can be negated without
        // overflow.
        int peak = std::max(-*low, int(*high));
        EXPECT_LT(peak, 24000) << name << " leaves no room for the others";
        EXPECT_GT(peak, 2000) << name << " is hardly heard";
        // Where it ends it is silent, or goes on with its start.
        int after = sound->loop ? samples.front() : 0;
        // The two channels alternate, so the last sample but one belongs to the same channel as
        // the first.
        EXPECT_NEAR(samples[samples.size() - 2], after, 200) << name << " ends with a crack";
    }
}
