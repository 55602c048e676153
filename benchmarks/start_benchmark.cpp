#include <benchmark/benchmark.h>

#include <cstdio>
#include <filesystem>
#include <string>

namespace fs = std::filesystem;

namespace {

// What the log says after `key`, such as "0.74 s" after "In the game after ".
std::string After(const std::string& log, std::string_view key) {
    size_t at = log.find(key);
    return at == log.npos ? "" : log.substr(at + key.size(), log.find('\n', at) - at - key.size());
}

// From the command to the game, off screen: first a new one, then the saved one. Aims: the first picture within 0.5 s,
// the game within 2 s. The label says what each step took.
void StartGame(benchmark::State& state) {
    fs::path game = fs::read_symlink("/proc/self/exe").replace_filename("wardkeeper");
    fs::path data = fs::temp_directory_path() / "wardkeeper_start";
    if (state.range(0) == 0) fs::remove_all(data);
    std::string command = fmt::format("SDL_VIDEODRIVER=offscreen XDG_DATA_HOME='{}' timeout 5 '{}' 2>&1", data.string(),
                                      game.string());  // asked to end, it saves
    for (auto _ : state) {
        std::string log;
        FILE* output = popen(command.c_str(), "r");
        for (char piece[1000]; fgets(piece, sizeof(piece), output);) log += piece;
        pclose(output);
        std::string inGame = After(log, "In the game after ");
        if (inGame.empty()) return state.SkipWithError("The game was not reached.");
        state.SetIterationTime(std::stod(inGame));
        state.SetLabel(fmt::format("first picture after {}, started in {}", After(log, "First picture after "),
                                   After(log, "Started in ")));
    }
}
BENCHMARK(StartGame)->Arg(0)->Arg(1)->ArgName("saved")->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
