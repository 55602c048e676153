#pragma once
#include <string>
#include <string_view>
#include <typeinfo>

// The class's name without its namespaces: "Room" for `Modules::Room`.
template <class T>
constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with T = Modules::Room; std::string_view = ...]"
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    size_t depth = 0, start = 0;
    for (size_t i = 0; i < name.size(); i++) {
        if (name[i] == '<') depth++;
        if (name[i] == '>') depth--;
        if (name[i] == ':' && depth == 0) start = i + 1;
    }
    return name.substr(start);
}

std::string TypeName(const std::type_info& type);
