#pragma once
#include <functional>
#include <optional>

#include "engine/base/date.h"
#include "ui/ui_element.h"
#include "world/center_type.h"

class Button;
class Entity;
class Label;
class SaveMeta;

// What a player knows a game by.
struct GameSummary {
    std::string id;
    CenterType hospital{};  // the farthest that he has reached
    int gems = 0;
    TimeSpan played{};
    DateTime lastPlayed;
    static std::optional<GameSummary> Of(SaveMeta& save);  // none when it can't be read
    static GameSummary OfRunningGame();
    std::string Text() const;

private:
    GameSummary(const Entity& game, TimeSpan played, DateTime lastPlayed);
};

struct SaveChoice {
    std::string here, inCloud;  // what each holds
    std::function<void()> onHere, onCloud;
};

// Two games, and only one can go on: the player says which.
class SaveChoiceScreen : public ElementOf<SaveChoice> {
public:
    Weak<Label> here, inCloud;
    Weak<::Button> hereButton, cloudButton;
    MORE_FIELDS(UIElement, here, inCloud, hereButton, cloudButton);
    static void Ask(SaveChoice between);

private:
    void OnShow(const SaveChoice& between) override;
};
