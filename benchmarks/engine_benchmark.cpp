/*
 * Measures the basic costs of the engine: a frame over objects with nothing to do, long tween
 * sequences, publishing to subscribers, copying a tree of objects, and reading content from disk.
 * Each benchmark builds its data first and times only the repeated step. Those that need frames
 * start the loop or step it by 0.01 themselves.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/content/register.h"
#include "engine/flow/loop.h"
#include "engine/scene/instantiate.h"
#include "engine/tween/tween.h"

// One core of the desktop this is built on: idle frame < 0.1 ms, publish < 0.2 us, template < 0.3 ms, content < 150 ms.

namespace {

struct Idle : Behaviour {
    float speed = 1;
    std::string title;
    vec3 at{0};
    Weak<SceneObject> target;
    FIELDS(speed, title, at, target);
};

struct Numbers : Asset {
    std::map<std::string, vec3> values;
    std::vector<std::string> texts;
    FIELDS(values, texts);
};

void FrameOverIdleObjects(benchmark::State& state) {
    Loop::Start();
    Subscriptions subscriptions;
    Subject<int> streams[100];
    for (int i = 0; i < 2000; i++) SceneObject::New("idle")->Add<Idle>();
    // Fifty subscribers on each of the 100 streams. Nothing publishes to them here; they are just
    // there while the frames run.
    for (int i = 0; i < 5000; i++) subscriptions += streams[i % 100].Subscribe([](int) {});
    // What only the first frame has to do for the new objects stays out of the timing.
    Loop::Frame(0.01);
    for (auto _ : state) Loop::Frame(0.01);
    Loop::Stop();
}
BENCHMARK(FrameOverIdleObjects)->Unit(benchmark::kMicrosecond);

void FrameOfLongSequences(benchmark::State& state) {
    Loop::Start();
    StartTweens();
    Weak<Idle> target = SceneObject::New("moving")->Add<Idle>();
    for (int i = 0; i < 20; i++) {
        Ref<Sequence> steps = Make<Sequence>(*target);
        // The 20 sequences hold 10,000 tweens in all, and each one aims at the same field of the
        // same object.
        for (int k = 0; k < 500; k++) steps->Append(TweenTo(*target, &Idle::speed, 1, 0.5f));
        steps->SetLoops(-1)->Play();
    }
    for (auto _ : state) Loop::Frame(0.01);
    Loop::Stop();
}
BENCHMARK(FrameOfLongSequences)->Unit(benchmark::kMicrosecond);

void PublishToTenSubscribers(benchmark::State& state) {
    Subject<int> subject;
    Subscriptions subscriptions;
    int sum = 0;
    for (int i = 0; i < 10; i++) subscriptions += subject.Subscribe([&sum](int value) { sum += value; });
    for (auto _ : state) subject.Publish(1);
    // The use of the sum keeps the compiler from dropping the additions in the subscribers.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(PublishToTenSubscribers)->Unit(benchmark::kNanosecond);

void TemplateOfTwoHundredObjects(benchmark::State& state) {
    Register<Idle>();
    Loop::Start();
    Ref<SceneObject> root = SceneObject::Build("root");
    for (int i = 0; i < 199; i++) {
        // Each fourth object goes under the root and the next three under that one. Object 0 must
        // come first, since the others look for the last child of the root. This gives 50 children
        // and 149 grandchildren.
        SceneObject* parent = i % 4 ? root->Children().back().Get() : root.Get();
        Ref<SceneObject> child = SceneObject::Build("child");
        // A reference back to the root gives the copy links within the tree to handle, besides
        // plain values.
        child->Add<Idle>()->target = *root;
        parent->Adopt(child);
    }
    for (auto _ : state) {
        Destroy(*Instantiate(*root));
        Loop::Frame(0.01);
    }
    Loop::Stop();
}
BENCHMARK(TemplateOfTwoHundredObjects)->Unit(benchmark::kMicrosecond);

void ReadFiveMegabytesOfContent(benchmark::State& state) {
    Register<Numbers>();
    namespace fs = std::filesystem;
    fs::path folder = fs::temp_directory_path() / "wardkeeper-benchmark" / "content";
    fs::create_directories(folder);
    size_t bytes = 0;
    // The size is checked before each file, so the last one may take the sum a little over the
    // five million.
    for (int file = 0; bytes < 5'000'000; file++) {
        std::string text = "{ \"is\": \"Numbers\",\n  \"values\": {\n";
        // The last entry ends with a comma as well, so the reader must accept more than strict
        // JSON.
        for (int i = 0; i < 150; i++) text += fmt::format("    \"entry{}\": [{}, {}.5, -3],\n", i, i * 7, i);
        text += "  },\n  \"texts\": [\n";
        for (int i = 0; i < 100; i++) text += fmt::format("    \"A sentence of usual length, number {}.\",\n", i);
        text += "  ] }\n";
        // The stream is a temporary: it is flushed and closed at the end of the statement, and the
        // file is complete before it is read.
        std::ofstream(folder / fmt::format("File{}.json", file)) << text;
        bytes += text.size();
    }
    for (auto _ : state) {
        Content::SetFolders({folder});
        for (const std::string& name : Content::Names()) Content::Find(name);
        Loop::Frame(0.01);
    }
    // Content lets go of the folder before it is deleted.
    Content::SetFolders({});
    fs::remove_all(folder.parent_path());
}
BENCHMARK(ReadFiveMegabytesOfContent)->Unit(benchmark::kMillisecond);

}  // namespace
