/*
 * Makes the folder with mkdtemp, which fills in the X's in place and so needs a writable string.
 */
#include "stage/temporary_folder.h"

#include <cstdlib>
#include <string>

TemporaryFolder::TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "wardkeeper-XXXXXX";
    path = mkdtemp(name.data());
}
