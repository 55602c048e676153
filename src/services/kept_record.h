#pragma once
#include <filesystem>
#include <functional>

#include "engine/content/register.h"

void ReadKept(const std::filesystem::path& file, const std::function<bool(std::string_view text)>& read);

// What the stand-in of a service knows, and nobody could tell it again. A damaged file is kept aside and said in the
// log; the copy of the last start that could read it takes its place. Nothing when there is neither.
template <class T>
T KeptRecord(const std::filesystem::path& file) {
    std::optional<T> record;
    ReadKept(file, [&](std::string_view text) {
        record = FromJson<T>(text);
        return record.has_value();
    });
    return record ? std::move(*record) : T();
}
