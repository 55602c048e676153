/*
 * Puts the process into the same state before each test and collects what is logged as an error
 * while it runs. The constructor sets folder, clock, languages, chance and network before it
 * starts the frame loop; the destructor stops the loop and turns the errors still collected into
 * failures.
 */
#include "stage/engine_test.h"

#include <cmath>
#include <cstdlib>

#include "engine/base/language.h"
#include "engine/base/number_text.h"
#include "engine/base/random.h"
#include "engine/system/desktop.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/system/udp.h"

EngineTest::EngineTest() {
    before = Log::SetListener([this](LogLevel level, std::string_view text) {
        if (level == LogLevel::Error) errors.emplace_back(text);
    });
    SetDataFolder(data.Path());
    WriteQuickly();
    TurnMachineClock({});
    PretendNetwork(true);
    SetSystemLanguage("en");
    SetNumberLanguage("");
    Chance() = Random(1);
    SetHttpStandIn([](const HttpRequest&) { return HttpAnswer{"No network in tests"}; });
    SetUdpStandIn({[](const std::string&, int) { return std::vector<NetworkAddress>(); },
                   [](const NetworkAddress&, const std::string&) { return std::string(); }});
    // The 1 replaces a value that the environment already has.
    setenv("SDL_AUDIODRIVER", "none", 1);  // nobody wants to hear the tests
    Loop::Start();
}

EngineTest::~EngineTest() {
    // The loop stops while the listener is still ours, so errors logged on the way down count too.
    // The listener holds `this` and must be gone before the object is.
    Loop::Stop();
    Log::SetListener(before);
    for (const std::string& error : errors) ADD_FAILURE() << "Logged: " << error;
}

void EngineTest::RunFrames(int count, double seconds) {
    for (int i = 0; i < count; i++) Loop::Frame(seconds);
}

// Rounded, not cut, since the quotient may fall just short of a whole number: 0.51 seconds at 1/60
// are 30.6 frames, so 31 run.
void EngineTest::RunSeconds(double seconds, double frame) { RunFrames(int(std::lround(seconds / frame)), frame); }
