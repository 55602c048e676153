#pragma once
#include <source_location>
#include <stdexcept>
#include <string>
#include <type_traits>

#include <fmt/format.h>

// A format string that remembers the line it stands on.
template <class... Args>
struct LocatedFormat {
    template <class Text>
    consteval LocatedFormat(const Text& text, std::source_location where = std::source_location::current())
        : text(text), where(where) {}
    fmt::format_string<Args...> text;
    std::source_location where;
};

// A mistake: says what happened, to what, and what to do. The loop catches it, logs it and goes on.
class Error : public std::runtime_error {
public:
    template <class... Args>
    explicit Error(LocatedFormat<std::type_identity_t<Args>...> format, Args&&... args)
        : runtime_error(fmt::format(format.text, std::forward<Args>(args)...)), where(format.where) {}
    std::source_location Where() const { return where; }

private:
    std::source_location where;
};

// "src/modules/room.cpp:15", for the log.
std::string ToText(const std::source_location& where);
