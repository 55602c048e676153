#pragma once
#include <functional>
#include <vector>

#include "engine/content/content.h"
#include "engine/flow/cancel.h"
#include "engine/scene/singleton.h"
#include "ui/ui_element.h"

// The part of the interface under which a screen is placed.
ENUM(ScalerType, ExpandedSafe = 0, ExpandedRaw = 20, ScaledByHeight = 100);

// An entry of the screen table, or a screen that its caller knows by itself.
struct UiElementInfo {
    UiElementType elementType = UiElementType::Unknown;
    ScalerType scalerType{};
    bool allowOther = false;  // false: while it is open it keeps other screens away
    Address<Template> source;
    int byItself = 0;    // more than 0: it opens without a tap. Of those that wait, the largest comes first
    std::string answer;  // the button that somebody in a hurry taps then, as "/Panel/Yes"; none: the back key
    FIELDS(elementType, scalerType, allowOther, source, byItself, answer);
};

class UiManager;

// One request to show a screen. Made, described and enqueued in one line:
//   UiCommand::FromType(UiElementType::Rate)->SetPriority(40)->Persistent()->EnqueueCommand();
class UiCommand : public Object {
public:
    static Ref<UiCommand> FromType(UiElementType type, UiContext context = {});
    static Ref<UiCommand> FromInfo(UiElementInfo info, UiContext context = {});  // always a new element
    Ref<UiCommand> SetMode(TransitionMode mode);
    Ref<UiCommand> Force();                    // also while a locking screen is open
    Ref<UiCommand> IgnorePreparing();          // also while others are being loaded
    Ref<UiCommand> SetPriority(int priority);  // the largest runs first, equal ones as they came; else `byItself`
    Ref<UiCommand> Persistent();               // waits where others are rejected
    Ref<UiCommand> ByItself();                 // nobody has tapped for it: with a condition, it waits for free hands
    Ref<UiCommand> PerformCondition(std::function<bool()> condition);
    Ref<UiCommand> WithToken(CancelToken token);                        // ends it also while its screen is loading
    Ref<UiCommand> Callback(std::function<void(UIElement*)> callback);  // null when it was rejected
    void EnqueueCommand();
    void EnqueueCommand(const Observable<>& cancelStream);  // its first value cancels the request
    void Cancel();                                          // nothing more happens, and nobody is called back
    // By a mistake that was told, or as the screen has nothing to say and closes at once: the next one would, too.
    bool IsInVain() const { return isInVain; }

private:
    friend class UiManager;
    template <class U, class... Args>
    friend Ref<U> Make(Args&&...);
    UiCommand() = default;
    void CallBack(UIElement* element);

    UiElementType uiElementType = UiElementType::Unknown;
    std::optional<UiElementInfo> info;
    UiContext context;
    TransitionMode mode = TransitionMode::OpenOrClose;
    std::function<bool()> performCondition;
    std::function<void(UIElement*)> callback;
    std::optional<CancelToken> token;
    Subscription cancelSub;
    int priority = 0;
    bool force = false, ignorePreparing = false, persistent = false, byItself = false;
    bool isCanceled = false, isInVain = false;
};

// Opens every screen and popup of the game, one request after the other, late in each frame.
class UiManager : public SingletonBehaviour<UiManager> {
public:
    void Initialize();  // until then every request is rejected
    void Enable() { isEnabled = true; }
    void Disable();  // rejects all that waits and whatever comes

    // Shows a screen, or fills it anew when it is showing. Rejected while another is loading or locks the interface.
    void ShowUiElement(UiElementType type, UiContext context = {}, TransitionMode mode = TransitionMode::OpenOrClose);
    void HideUiElement(UiElementType type, TransitionMode mode = TransitionMode::OpenOrClose);
    void HideAllElements();  // and rejects all that waits
    void AddUiCommand(Ref<UiCommand> command);

    Weak<UIElement> GetActiveUiElement(UiElementType type) const;
    template <class T>
    Weak<T> GetActiveUiElement() const {
        for (const Weak<UIElement>& element : activeElements)
            if (T* found = dynamic_cast<T*>(element.Get())) return found;
        return nullptr;
    }
    bool IsShowing(UiElementType type) const { return bool(GetActiveUiElement(type)); }

    static bool IsOfRoom(::UiElementType type);  // one that stands, or is still to be built
    bool IsInRoom() const;
    bool IsLocked() const;  // a locking screen is open
    bool IsPreparingElement() const { return isPreparingElement; }
    // Nobody reads anything, nor has just tapped for it: only the game view is open, rooms, and what a lesson says.
    // Whatever comes by itself waits for that, also where `allowOther` would let it in.
    bool IsNothingRead() const;
    bool IsReading() const;  // what is read has opened
    bool IsAsking() const;   // what comes by itself is there, or about to be. Nothing exciting begins behind it
    void SetSheet(SceneObject& to) { sheet = to; }  // over all screens, though none of them: an ad. It is read, too

    // As somebody in a hurry does, for the latest of those that came by themselves. False: there is none.
    bool AnswerWhatCameByItself();

    Observable<Ref<UIElement>>& OnAfterShow() { return onAfterShow; }
    Observable<Ref<UIElement>>& OnAfterHide() { return onAfterHide; }
    Observable<>& OnAfterUpdate() { return onAfterUpdate; }  // this frame's requests have been seen to
    Observable<> OnNotPreparing() const;                     // once
    Observable<> OnNothingRead() const;                      // once

    std::vector<UiElementInfo> elementInfos;
    Weak<SceneObject> expandedSafe, expandedRaw, scaledRaw;
    FIELDS(elementInfos, expandedSafe, expandedRaw, scaledRaw);

private:
    friend class UiCommand;
    friend class UiManagerShowHideNotifier;
    void OnLateUpdate(float) override;
    void Execute(const Ref<UiCommand>& command);
    bool HasJustTapped() const;  // the player, for a screen
    bool MayCome(const UiCommand& command) const;
    const UiElementInfo* EntryOf(const UiCommand& command) const;  // null: it is not in the table
    void Refuse(const Ref<UiCommand>& command);                    // a persistent one goes on waiting
    void Reject(const Ref<UiCommand>& command);
    void Show(const UiCommand& command, UIElement& element);
    void LetItBeSeen(const UIElement& element);
    Task<> Open(Ref<UiCommand> command, const UiElementInfo* entry);
    Task<Ref<UIElement>> GetInstance(const UiElementInfo* entry, Ref<UiCommand> command);
    Task<Ref<UIElement>> CreateElement(UiElementInfo info, Ref<UiCommand> command);
    bool IsAbandoned(const UiCommand& command) const;
    void Purge();
    void NotifyShow(UIElement& element);
    void NotifyHide(UIElement& element);

    std::vector<Ref<UiCommand>> commandBuffer;    // by priority, then as they came
    std::vector<Ref<UiCommand>> due, loading;     // of this frame; on their way
    std::vector<Weak<UIElement>> elements;        // by entry of the table; reused while alive
    std::vector<Weak<UIElement>> activeElements;  // in the order in which they were shown
    Weak<SceneObject> sheet;
    Subject<Ref<UIElement>> onAfterShow, onAfterHide;
    Subject<> onAfterUpdate;
    bool isEnabled = false, isPreparingElement = false;
};

// Beside every element that the manager made: tells it when the element comes and goes.
class UiManagerShowHideNotifier : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    UiElementInfo info;
    bool CanHandleShow(TransitionMode) const override { return true; }
    bool CanHandleHide(TransitionMode) const override { return true; }
    void OnShow(UIElement& element, TransitionMode) override;
    void OnHide(UIElement& element, TransitionMode) override;
};

// Frees a closed screen after a while; the next request loads it again.
class ReleaseHideHandler : public Behaviour, public IElementShowHandler, public IElementHideHandler {
public:
    float delay = 3;  // seconds
    FIELDS(delay);
    bool CanHandleShow(TransitionMode) const override { return true; }
    bool CanHandleHide(TransitionMode mode) const override { return mode == TransitionMode::OpenOrClose; }
    void OnShow(UIElement&, TransitionMode) override { release.End(); }
    void OnHide(UIElement&, TransitionMode) override;

private:
    Subscription release;
};
