/*
 * Makes a readable class name at run time by demangling it and dropping the namespaces.
 */
#include "engine/base/type_name.h"

#include <cstdlib>

#include <cxxabi.h>

std::string TypeName(const std::type_info& type) {
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string name = readable ? readable : type.name();
    std::free(readable);
    // Searching back from the first "<" ignores colons in template arguments: "A::List<B::Item>"
    // gives "List<B::Item>".
    size_t end = name.find('<');
    size_t colons = name.rfind("::", end);
    return colons == name.npos ? name : name.substr(colons + 2);
}
