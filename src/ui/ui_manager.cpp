/*
 * Turns requests for screens into open elements, in order of priority. `AddUiCommand` sorts a
 * request into `commandBuffer`, and once a frame `OnLateUpdate` executes, rejects or keeps what
 * waits there. `Execute` refills a screen that is showing or starts `Open`, a coroutine that loads
 * or reuses the element, shows it and calls back. The notifier beside each made element keeps
 * `activeElements` up to date, from which locking and reading are judged. `Initialize` must run
 * before the first request, as it sizes `elements` to match the table.
 */
#include "ui/ui_manager.h"

#include <algorithm>
#include <ranges>

#include "core/util/world_object_extensions.h"
#include "engine/base/log.h"
#include "engine/base/type_name.h"
#include "engine/canvas/canvas.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "ui/player_hands.h"
#include "ui/tap_guard.h"

// ---- requests

Ref<UiCommand> UiCommand::FromType(::UiElementType type, UiContext context) {
    Ref<UiCommand> command = Make<UiCommand>();
    command->uiElementType = type;
    command->context = std::move(context);
    return command;
}

// The type stays Unknown: `EntryOf` takes the entry from the request itself, `Execute` looks for
// no showing element, and `GetInstance` stores none.
Ref<UiCommand> UiCommand::FromInfo(UiElementInfo info, UiContext context) {
    Ref<UiCommand> command = FromType(UiElementType::Unknown, std::move(context));
    command->info = std::move(info);
    return command;
}

Ref<UiCommand> UiCommand::SetMode(TransitionMode to) { return mode = to, Ref(this); }
Ref<UiCommand> UiCommand::Force() { return force = true, Ref(this); }
Ref<UiCommand> UiCommand::IgnorePreparing() { return ignorePreparing = true, Ref(this); }
Ref<UiCommand> UiCommand::SetPriority(int to) { return priority = to, Ref(this); }
Ref<UiCommand> UiCommand::Persistent() { return persistent = true, Ref(this); }
Ref<UiCommand> UiCommand::ByItself() { return byItself = true, Ref(this); }
Ref<UiCommand> UiCommand::PerformCondition(std::function<bool()> to) {
    return performCondition = std::move(to), Ref(this);
}
Ref<UiCommand> UiCommand::WithToken(CancelToken to) { return token = std::move(to), Ref(this); }
Ref<UiCommand> UiCommand::Callback(std::function<void(UIElement*)> to) { return callback = std::move(to), Ref(this); }

void UiCommand::EnqueueCommand() { UiManager::Instance()->AddUiCommand(Ref(this)); }

void UiCommand::EnqueueCommand(const Observable<>& cancelStream) {
    EnqueueCommand();
    cancelSub = cancelStream.Take(1).Subscribe([this] { Cancel(); });
}

void UiCommand::Cancel() {
    isCanceled = true;
    // Dropped so that a screen still on its way ends without calling back; `IsAbandoned` sees the
    // flag once the template has arrived.
    callback = nullptr;
    if (UiManager::Instance()) std::erase(UiManager::Instance()->commandBuffer, Ref(this));
}

void UiCommand::CallBack(UIElement* element) {
    cancelSub.End();
    if (auto call = std::exchange(callback, {})) call(element);
}

// ---- the manager

void UiManager::Initialize() {
    // One slot per table entry, matched by index, so the table must keep its size and order from
    // here on.
    elements.assign(elementInfos.size(), nullptr);
    activeElements.clear();
    commandBuffer.clear();
    isPreparingElement = false;
    isEnabled = true;
}

void UiManager::Disable() {
    isEnabled = false;
    Purge();
}

void UiManager::ShowUiElement(::UiElementType type, UiContext context, TransitionMode mode) {
    AddUiCommand(UiCommand::FromType(type, std::move(context))->SetMode(mode));
}

void UiManager::AddUiCommand(Ref<UiCommand> command) {
    if (!isEnabled) return command->CallBack(nullptr);
    const UiElementInfo* entry = EntryOf(*command);
    // 0 means that no priority was set: an entry with `byItself` 30 then puts the request at 30,
    // while one set to 40 stays there.
    if (entry && command->priority == 0) command->priority = entry->byItself;
    auto first = [](const Ref<UiCommand>& a, const Ref<UiCommand>& b) { return a->priority > b->priority; };
    // Largest first, and behind its equals: into 40, 10, 10 a new 20 goes second and a new 10
    // last.
    commandBuffer.insert(std::ranges::upper_bound(commandBuffer, command, first), command);
}

void UiManager::OnLateUpdate(float) {
    if (!isEnabled) return;
    // What a callback adds waits for the next frame; what it cancels or purges is skipped.
    due = commandBuffer;
    for (const Ref<UiCommand>& command : due) {
        if (std::find(commandBuffer.begin(), commandBuffer.end(), command) == commandBuffer.end()) continue;
        bool fine = Guard("a request to show a screen", std::source_location::current(), [&] {
            if (MayCome(*command)) Execute(command);
            else Refuse(command);
        });
        command->isInVain = !fine;
        // After a throw the request must leave the buffer, or a persistent one would fail again in
        // the next frame.
        if (!fine) Reject(command);
    }
    due.clear();
    isPreparingElement = !loading.empty();
    onAfterUpdate.Publish();
}

// Which comes first, or it would cover what comes by itself.
bool UiManager::HasJustTapped() const { return !std::ranges::all_of(commandBuffer, &UiCommand::persistent); }

// A waiting request that isn't persistent counts as a tap and holds back those made with
// `ByItself`. Such a request must therefore be persistent too, else it holds back itself and is
// rejected. Without a condition, nobody asks whether the hands are free.
bool UiManager::MayCome(const UiCommand& command) const {
    if (command.byItself && HasJustTapped()) return false;
    if (!command.performCondition) return true;
    return command.performCondition() && (!command.byItself || PlayerHands::Instance()->AreFree());
}

void UiManager::Execute(const Ref<UiCommand>& command) {
    if (command->token && command->token->IsCancelled()) return Reject(command);
    // A showing screen is only filled anew, so neither a lock nor another screen's loading keeps
    // the request back.
    Weak<UIElement> showing = command->info ? nullptr : GetActiveUiElement(command->uiElementType);
    if (showing) {
        std::erase(commandBuffer, command);
        Show(*command, *showing);
        return command->CallBack(showing.Get());
    }
    const UiElementInfo* entry = EntryOf(*command);
    if (!entry) throw Error("There is no screen {}: give it a line in Interface.json.", command->uiElementType);
    // Force or an entry with `allowOther` gets past a lock; loading is a separate bar, which only
    // `ignorePreparing` lifts. A forced request is therefore still refused while another screen
    // loads.
    bool mayOpen = command->force || entry->allowOther || !IsLocked();
    if (!mayOpen || (!command->ignorePreparing && !loading.empty())) return Refuse(command);
    std::erase(commandBuffer, command);
    Open(command, entry).Forget();
}

const UiElementInfo* UiManager::EntryOf(const UiCommand& command) const {
    if (command.info) return &*command.info;
    auto entry = std::ranges::find(elementInfos, command.uiElementType, &UiElementInfo::elementType);
    return entry == elementInfos.end() ? nullptr : &*entry;
}

void UiManager::Refuse(const Ref<UiCommand>& command) {
    // Staying in the buffer is all the waiting there is: the next frame tries the request again.
    if (!command->persistent) Reject(command);
}

void UiManager::Reject(const Ref<UiCommand>& command) {
    std::erase(commandBuffer, command);
    command->CallBack(nullptr);
}

void UiManager::Show(const UiCommand& command, UIElement& element) {
    // Thrown here because `UIElement::Show` would answer a wrong context by hiding the element,
    // without a word.
    if (!element.CanShow(command.context))
        throw Error("{} can't be shown with {}.", TypeName(typeid(element)),
                    command.context.IsEmpty() ? "nothing" : "a context of another type");
    if (!element.IsShowing()) element.Owner().SetSiblingIndex(-1);  // what came last lies on top
    element.Show(command.context, command.mode);
}

// A tap that was meant for what lay there before must not answer what came by itself.
void UiManager::LetItBeSeen(const UIElement& element) {
    if (element.Owner().Get<CanvasGroup>())
        WorldObjectExtensions::GetOrAddComponent<TapGuard>(element.Owner())->Begin();
}

Task<> UiManager::Open(Ref<UiCommand> command, const UiElementInfo* entry) {
    loading.push_back(command);
    isPreparingElement = true;
    Ref<UIElement> element;
    try {  // whatever goes wrong, the next screen can come
        element = co_await GetInstance(entry, command);
        std::erase(loading, command);
        // The condition may ask `IsPreparingElement` or `IsNothingRead`, and must not be held up
        // by this very screen. With nothing else loading, the flag goes from true to false for the
        // check, then back to true until `OnLateUpdate` sets it anew.
        bool wasPreparing = std::exchange(isPreparingElement, !loading.empty());
        bool isInTheWay = element && command->persistent && !MayCome(*command);  // something has opened meanwhile
        isPreparingElement = wasPreparing;
        if (isInTheWay) {
            Destroy(element->Owner());
            // The request goes back into the buffer with its callback unspent, and loads its
            // screen anew when its turn comes.
            co_return AddUiCommand(command);
        }
        if (element) Show(*command, *element);
        if (element && command->byItself && command->performCondition) LetItBeSeen(*element);
    } catch (const Cancelled&) {
        throw;  // the game ends
    } catch (...) {
        ReportException(fmt::format("opening {}", command->uiElementType));
        command->isInVain = true;
    }
    // A failed load skipped the erase above, and a leftover would keep the next screens out.
    std::erase(loading, command);
    // An element may hide itself in `OnShow`; it then counts as refused.
    bool isShowing = element && element->IsShowing();
    if (Weak<UIElement> refused = isShowing ? nullptr : element) {
        command->isInVain = true;
        Destroy(refused->Owner());  // else it would lie there as authored, above all others, and take their touches
    }
    command->CallBack(isShowing ? element.Get() : nullptr);
}

Task<Ref<UIElement>> UiManager::GetInstance(const UiElementInfo* entry, Ref<UiCommand> command) {
    if (command->info) co_return co_await CreateElement(*entry, command);
    size_t index = entry - elementInfos.data();
    // A hidden element that is still alive is used again; one that was destroyed reads as null and
    // is loaded anew.
    if (elements[index]) co_return Ref(elements[index].Get());
    Ref<UIElement> created = co_await CreateElement(*entry, command);
    if (created) elements[index] = created;
    co_return created;
}

// Takes the entry by value, since it is needed after the wait and then moved into the notifier.
// Null means that there is no template or the request was given up.
Task<Ref<UIElement>> UiManager::CreateElement(UiElementInfo info, Ref<UiCommand> command) {
    Ref<Loading> source = Content::Load(info.source);
    co_await source->Wait();
    Ref<Template> made = source->Result<Template>();
    if (!made || IsAbandoned(*command)) co_return nullptr;

    const Weak<SceneObject>& parent = info.scalerType == ScalerType::ExpandedRaw      ? expandedRaw
                                      : info.scalerType == ScalerType::ScaledByHeight ? scaledRaw
                                                                                      : expandedSafe;
    Weak<SceneObject> object = Instantiate(made->Root(), {.parent = &*parent});
    Weak<UIElement> element = object->Get<UIElement>();
    if (!element) {
        Destroy(*object);
        throw Error("The template '{}' has no UIElement, so it can't be shown.", info.source.name);
    }
    // The notifier is such a handler: with this switched off in the template, the element would
    // never enter `activeElements`.
    element->useElementHandlers = true;
    WorldObjectExtensions::GetOrAddComponent<UiManagerShowHideNotifier>(*object)->info = std::move(info);
    co_return Ref(element.Get());
}

bool UiManager::IsAbandoned(const UiCommand& command) const {
    bool known = std::any_of(loading.begin(), loading.end(), [&](auto& one) { return one.Get() == &command; });
    return !known || command.isCanceled || (command.token && command.token->IsCancelled());
}

// ---- hiding

void UiManager::HideUiElement(::UiElementType type, TransitionMode mode) {
    // This way drops persistent requests too, whereas a single type leaves them waiting in the
    // buffer.
    if (type == UiElementType::All) return HideAllElements();
    // What was asked for in this frame, or is still loading, shall not appear later.
    for (const Ref<UiCommand>& command : std::vector(commandBuffer))
        if (command->uiElementType == type && !command->persistent) Reject(command);
    // The coroutine that is loading runs on, finds itself missing from the list in `IsAbandoned`
    // and calls back with null.
    std::erase_if(loading, [&](const Ref<UiCommand>& command) { return command->uiElementType == type; });
    // A copy, because `Hide` removes the element from `activeElements` through the notifier.
    std::vector<Weak<UIElement>> showing = activeElements;
    for (auto element = showing.rbegin(); element != showing.rend(); ++element)
        if (*element && (*element)->UiElementType() == type) (*element)->Hide(mode);
}

void UiManager::HideAllElements() {
    Purge();
    std::vector<Weak<UIElement>> showing = activeElements;
    for (auto element = showing.rbegin(); element != showing.rend(); ++element)
        if (*element) (*element)->Hide();
}

void UiManager::Purge() {
    loading.clear();
    // The buffer is emptied before anybody is called back, so a callback may enqueue without
    // disturbing the loop.
    for (const Ref<UiCommand>& command : std::exchange(commandBuffer, {})) command->CallBack(nullptr);
}

// ---- what is showing

Weak<UIElement> UiManager::GetActiveUiElement(::UiElementType type) const {
    for (const Weak<UIElement>& element : activeElements)
        if (element && element->UiElementType() == type) return element;
    return nullptr;
}

// An element gets into `activeElements` only by way of its notifier, so there is one to read
// `info` from. A single screen without `allowOther` is enough to lock.
bool UiManager::IsLocked() const {
    return std::any_of(activeElements.begin(), activeElements.end(), [](const Weak<UIElement>& element) {
        return element && !element->Owner().Get<UiManagerShowHideNotifier>()->info.allowOther;
    });
}

bool UiManager::IsOfRoom(::UiElementType type) {
    return IsGameViewRelevant(type) || type == UiElementType::ModuleAvailableOrUnderConstruction;
}

bool UiManager::IsInRoom() const {
    return std::ranges::any_of(activeElements,
                               [](const Weak<UIElement>& one) { return one && IsOfRoom(one->UiElementType()); });
}

bool UiManager::IsNothingRead() const { return !HasJustTapped() && !isPreparingElement && !IsReading(); }

bool UiManager::IsReading() const {
    // An element that is gone passes for the game view, and so counts as not read.
    auto isRead = [](const Weak<UIElement>& element) {
        ::UiElementType type = element ? element->UiElementType() : UiElementType::GameView;
        return type != UiElementType::GameView && type != UiElementType::Tutorial && !IsOfRoom(type);
    };
    return sheet || std::ranges::any_of(activeElements, isRead);
}

bool UiManager::IsAsking() const {
    return std::ranges::any_of(loading, [this](const auto& one) { return EntryOf(*one)->byItself > 0; }) ||
           std::ranges::any_of(activeElements, [](const Weak<UIElement>& one) {
               return one && one->Owner().Get<UiManagerShowHideNotifier>()->info.byItself > 0;
           });
}

static void TapOn(Button& button) {
    button.OnPointerDown({});
    button.OnPointerUp({});
    button.OnPointerClick({});
}

bool UiManager::AnswerWhatCameByItself() {
    if (sheet) {
        if (auto over = sheet->Get<IBackButtonHandler>()) over->OnBackButton();
        return true;
    }
    for (const Weak<UIElement>& element : std::views::reverse(activeElements)) {
        if (!element) continue;
        const UiElementInfo& info = element->Owner().Get<UiManagerShowHideNotifier>()->info;
        if (info.byItself == 0) continue;
        Ref<UIElement> alive(element.Get());
        SceneObject* key = info.answer.empty() ? nullptr : element->Owner().Find(info.answer);
        // The named button counts only while it is active. With "/Panel/Yes" switched off, the
        // back handler is tried, and without one the element is simply hidden.
        if (key && key->ActiveInHierarchy()) TapOn(*key->Get<Button>());
        else if (auto back = element->Owner().Get<IBackButtonHandler>()) back->OnBackButton();
        else element->Hide();
        return true;
    }
    return false;
}

void UiManager::NotifyShow(UIElement& element) {
    std::erase_if(activeElements, [](const Weak<UIElement>& one) { return !one; });
    if (std::find(activeElements.begin(), activeElements.end(), Weak(element)) == activeElements.end())
        activeElements.push_back(element);
    onAfterShow.Publish(Ref(element));
}

// Also comes for an element that was never shown, as its first `Hide` runs the handlers too.
void UiManager::NotifyHide(UIElement& element) {
    std::erase(activeElements, Weak(element));
    onAfterHide.Publish(Ref(element));
}

// Answers at the end of an update at the earliest, even if nothing is loading now, and not while
// the manager is disabled.
Observable<> UiManager::OnNotPreparing() const {
    return onAfterUpdate.Filter([this](const Unit&) { return !isPreparingElement; }).Take(1);
}

Observable<> UiManager::OnNothingRead() const {
    return onAfterUpdate.Filter([this](const Unit&) { return IsNothingRead(); }).Take(1);
}

// ---- handlers

void UiManagerShowHideNotifier::OnShow(UIElement& element, TransitionMode) {
    UiManager::Instance()->NotifyShow(element);
}
void UiManagerShowHideNotifier::OnHide(UIElement& element, TransitionMode) {
    UiManager::Instance()->NotifyHide(element);
}

void ReleaseHideHandler::OnHide(UIElement&, TransitionMode) {
    if (delay <= 0) return Destroy(Owner());
    // `OnShow` ends this timer: with a delay of 3, a screen opened again after 2 seconds is kept,
    // and the next close starts a full 3 seconds.
    release = After(delay, [this] { Destroy(Owner()); });
}
