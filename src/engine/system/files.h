#pragma once
#include <filesystem>
#include <future>
#include <string>
#include <string_view>

// Where the game keeps what belongs to the player: $XDG_DATA_HOME/wardkeeper, unless a test chose another place.
const std::filesystem::path& DataFolder();
void SetDataFolder(std::filesystem::path folder);
bool ClaimDataFolder();  // for the life of this process; false while another one has it

std::string ReadFile(const std::filesystem::path& file);
// All or nothing: whatever happens meanwhile, the file holds its old bytes or the new ones. Makes missing folders.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
// The same for whoever can't wait for the disk: a kill costs nothing, a power cut perhaps what was written a moment
// ago.
void WriteFileQuickly(const std::filesystem::path& file, std::string_view bytes);
// On a thread of its own, for a second copy: a power cut may tear what was written quickly, and never both.
std::future<void> WriteFileMeanwhile(std::filesystem::path file, std::string bytes);
void FlushFile(const std::filesystem::path& file);  // from now on a power cut costs nothing either
void WriteQuickly();  // from now on a power cut may cost what was written last: for games that nobody would miss
void RemoveUnfinishedFiles();  // in the data folder, from processes that were killed while they wrote

// Moves a file that can't be read out of the way, so that it is never lost. False: it is still there.
bool SetAside(const std::filesystem::path& file);
