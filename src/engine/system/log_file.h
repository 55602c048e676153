#pragma once
#include <filesystem>

// From now on the log is written here, too. What the last start wrote stays beside it, as "Wardkeeper.1.log".
void KeepLogIn(const std::filesystem::path& file);
