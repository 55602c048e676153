#pragma once
#include <string>

// A field that names an asset for functions that take names, and is checked when content is read. Empty: none.
template <class T>
struct AssetName : std::string {
    using std::string::string;
};
