#pragma once
#include <deque>

#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/content/asset_name.h"
#include "engine/scene/singleton.h"
#include "ui/layout_elements.h"

class LaunchPreset;
class Slider;

// For developers, behind a key at the side of the window: `./play --tools`

class TechButton;

// Something one can do to the game.
struct CheatContext {
    std::string name;
    std::function<void()> onClick;
    Color color{0.88f, 0.49f, 0.08f, 1};
    std::function<void(TechButton&)> onSetup;  // whenever the list opens; may be none
};

class TechButton : public ElementOf<CheatContext> {
public:
    Weak<::Button> button;
    Weak<Label> text;
    Weak<Image> face;
    MORE_FIELDS(UIElement, button, text, face);

private:
    void OnShow(const CheatContext& command) override;
};

class TechSelector : public Behaviour {
public:
    Weak<Button> hideButton;
    Weak<Label> name;
    Weak<SceneObject> buttonsRoot;
    TemplateOf<TechButton> template_;
    FIELDS(hideButton, name, buttonsRoot, template_);
    void Show(const std::string& title, std::vector<CheatContext> options, bool hideAfterSelected = true);
    void Hide() { Owner().SetActive(false); }

private:
    void OnAwake() override;
    std::vector<Weak<TechButton>> buttons;
};

// The newest lines of the log.
class TechLogs : public Behaviour {
public:
    Weak<Button> hideButton, clearButton;
    Weak<Label> logsText;
    std::string errorColor = "#FF0000";
    int mostLines = 40;
    FIELDS(hideButton, clearButton, logsText, errorColor, mostLines);
    void Show() { Owner().SetActive(true); }
    void Add(LogLevel level, std::string_view text);
    void Clear();

private:
    void OnAwake() override;
    std::deque<std::string> lines;
};

// Leaps ahead: the game finds that its player was away so long.
class TechTimeSkipSelector : public Behaviour {
public:
    Weak<Button> hideButton, skipButton;
    Weak<Slider> minutesSlider, hoursSlider, daysSlider;
    Weak<Label> minutesValue, hoursValue, daysValue;
    FIELDS(hideButton, skipButton, minutesSlider, hoursSlider, daysSlider, minutesValue, hoursValue, daysValue);
    void Show() { Owner().SetActive(true); }
    TimeSpan Chosen() const;

private:
    void OnAwake() override;
    void Skip();
};

class TechUi : public SingletonBehaviour<TechUi> {
public:
    Weak<Button> button;
    Weak<TechSelector> selector;
    Weak<TechLogs> logs;
    Weak<TechTimeSkipSelector> timeSkip;
    Weak<SceneObject> languages;
    Color harmless = White;  // of commands that leave the game as it is
    std::vector<AssetName<LaunchPreset>> presets;
    FIELDS(button, selector, logs, timeSkip, languages, harmless, presets);

private:
    void OnStart() override;
    void Open();
    void ShowPeople();
};
