/*
 * Runs every chosen benchmark in a child process, one after another. The parent only collects the
 * names and waits, so that each child starts without a window, a loop or any static state from the
 * others.
 */
#include <benchmark/benchmark.h>

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <iostream>
#include <sstream>
#include <string_view>

// Each benchmark runs in a process of its own: none pays for what another left behind.
//   wardkeeper_benchmarks --benchmark_filter=Patients

static std::istringstream Names() {
    // In listing mode the library runs nothing and writes the names to the reporter's stream, one
    // on each line.
    std::ostringstream names;
    benchmark::ConsoleReporter reporter;
    reporter.SetOutputStream(&names);
    benchmark::RunSpecifiedBenchmarks(&reporter);
    return std::istringstream(names.str());
}

// The options are a copy, because the library removes those it knows. The listing flag goes last,
// to win over one given by the user.
static void Initialize(std::vector<char*> options, std::string listing) {
    options.push_back(listing.data());
    int count = int(options.size());
    options.push_back(nullptr);
    benchmark::Initialize(&count, options.data());
    if (benchmark::ReportUnrecognizedArguments(count, options.data())) std::exit(2);
}

int main(int argc, char** argv) {
    std::vector<char*> options(argv, argv + argc);
    Initialize(options, "--benchmark_list_tests=true");
    std::istringstream names = Names();
    bool isListing = std::ranges::any_of(options, [](std::string_view option) {
        return option == "--benchmark_list_tests" || option == "--benchmark_list_tests=true";
    });
    if (isListing) return std::cout << names.rdbuf(), 0;
    Initialize(options, "--benchmark_list_tests=false");
    bool isWell = true;
    for (std::string name; std::getline(names, name);) {
        pid_t child = fork();
        if (!child) {
            // The anchors keep a name from also matching longer ones that contain it.
            benchmark::RunSpecifiedBenchmarks("^" + name + "$");
            return 0;
        }
        int status = 0;
        waitpid(child, &status, 0);
        // A child that crashes has a status other than 0 as well.
        isWell = isWell && status == 0;
    }
    return isWell ? 0 : 1;
}
