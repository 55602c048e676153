#pragma once
#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

// Calls `work` with each item, on all cores at once, and waits for the last. A future gives the result, or throws what
// was thrown. No `work` may write what another one sees, nor touch an `Object`, not even a `Ref`, nor log.
template <class Item, class Work>
auto OnAllCores(const std::vector<Item>& items, const Work& work) {
    using Result = std::invoke_result_t<const Work&, const Item&>;
    std::vector<std::packaged_task<Result()>> tasks;
    std::vector<std::future<Result>> results;
    for (const Item& item : items)
        results.push_back(tasks.emplace_back([&] { return std::invoke(work, item); }).get_future());
    std::atomic<size_t> next = 0;
    auto help = [&] {
        for (size_t i; (i = next++) < tasks.size();) tasks[i]();
    };
    std::vector<std::jthread> helpers;  // leaving waits for them
    size_t most = std::min<size_t>(items.size(), std::thread::hardware_concurrency());
    for (size_t i = 1; i < most; i++) helpers.emplace_back(help);
    help();
    return results;
}
