#pragma once
#include <map>

#include "events/transport.h"
#include "modules/module_indicators.h"
#include "ui/interface_effects.h"
#include "ui/ui_element.h"

class Button;

// Over a room with a vehicle: one of its panels, by what the vehicle does.
class TransportIndicator : public ModuleIndicator {
public:
    std::map<TransportStatus, Weak<SceneObject>> panels;
    Weak<SceneObject> fullPanel;       // while it could leave, and nothing more fits in; none: nothing special
    Weak<SceneObject> noOrderlyPanel;  // while it could leave, but nobody can drive; none: nothing special
    Weak<Label> filledText, tripText;
    Weak<ProgressBar> filledBar;
    MORE_FIELDS(ModuleIndicator, panels, fullPanel, noOrderlyPanel, filledText, tripText, filledBar);

private:
    void OnPlay(const Ref<ModuleController>& module) override;
    void OnStop() override;
    void ShowState();
    Ref<TransportModule> room;
    Subscription refresh;
};

// In the sheet of such a room: how things are, and the key for what comes next.
class TransportPanel : public UIElement {
public:
    ::ModuleType moduleType{};  // for which it is
    Weak<UIElement> screen;     // closed by the key
    Weak<Label> descriptionText;
    std::map<TransportStatus, LocalizableText> descriptions;  // with "[filled]", "[capacity]" and "[timeLeft]"
    LocalizableText noOrderly;
    Weak<SceneObject> noOrderlyPicture;
    Color color = White, noOrderlyColor = White;  // of the description
    Weak<Button> tripButton, claimButton;         // none where nothing is to be claimed
    Weak<Label> reward;                           // gems
    UiEffectInfo paid;
    MORE_FIELDS(UIElement, moduleType, screen, descriptionText, descriptions, noOrderly, noOrderlyPicture, color,
                noOrderlyColor, tripButton, claimButton, reward, paid);
    bool CanShow(const UiContext& context) const override;

private:
    void OnShow(const UiContext& context, TransitionMode) override;
    void OnHide(TransitionMode) override { room = nullptr; }
    void ShowState();
    void TryGo();
    void TryClaim();
    Ref<TransportModule> room;
};
