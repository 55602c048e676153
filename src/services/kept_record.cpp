/*
 * Reads a file and, if the caller's check refuses it, its backup, setting refused ones aside.
 */
#include "services/kept_record.h"

#include "engine/base/log.h"
#include "engine/system/files.h"

namespace fs = std::filesystem;

void ReadKept(const fs::path& file, const std::function<bool(std::string_view text)>& read) {
    // For record.json the copy is record.backup.json, in the same folder.
    fs::path copy = fs::path(file).replace_extension(".backup.json");
    for (const fs::path& one : {file, copy}) {
        if (!fs::exists(one)) continue;
        std::string text;
        try {
            text = ReadFile(one);
        } catch (const std::exception& error) {  // perhaps it isn't even a file
            Log::Warning("{}", error.what());
        }
        // After a failed read the text is empty, and the caller's check decides on that.
        if (!read(text)) {
            SetAside(one);
            continue;
        }
        if (one == copy) return Log::Warning("What {} held at an earlier start counts.", file.filename().string());
        try {
            // Written only when it differs, and a failure here costs no more than a warning.
            if (!fs::exists(copy) || ReadFile(copy) != text) WriteFile(copy, text);
        } catch (const std::exception& error) {
            Log::Warning("There is no new copy of {}: {}", file.filename().string(), error.what());
        }
        return;
    }
}
