#pragma once
#include <string>
#include <vector>

// Puts a value into a text: {"[amount]", "12"}.
struct Token {
    std::string key;  // with its brackets
    std::string text;
};
using Tokens = std::vector<Token>;

// A text that designers name by its key: "{quit.title}". One without braces stands for itself.
class LocalizableText {
public:
    using AuthoredAs = std::string;
    LocalizableText() = default;
    explicit LocalizableText(std::string key) : localizationKey(std::move(key)) {}
    std::string Localize(const Tokens& tokens = {}) const;  // in the player's language
    const std::string& LocalizationKey() const { return localizationKey; }

private:
    std::string localizationKey;
};
