#pragma once
#include "screens/quest_panel.h"

// The line of the game view that always says what to do next: the first open quest of the active contract. A tap on it
// opens the contract.
class ContractsWidget : public UIElement {
public:
    enum { ActiveQuest, ClaimQuest, ClaimContract, NoQuests };
    std::vector<Weak<UIElement>> states;  // in this order; one of them shows
    Weak<SceneObject> attention;          // something else can be claimed
    MORE_FIELDS(UIElement, states, attention);
    void ForceUnlock() { Owner().SetActive(true); }

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void OnNextContract(const Ref<Contract>& next);
    void CheckContractsState();
    void SetState(int state, const UiContext& context = {});

    Ref<Contract> contract;
    Subscriptions watching;  // this contract
};

class ContractsWidgetActiveState : public ElementOf<Ref<Quest>> {
public:
    Weak<Label> numberText, questText;
    Weak<Button> actionButton;
    LocalizableText number;
    MORE_FIELDS(UIElement, numberText, questText, actionButton, number);

private:
    void OnShow(const Ref<Quest>& quest) override;
};

class ContractsWidgetClaimQuestState : public ElementOf<Ref<Quest>> {
public:
    Weak<Label> questText;
    Weak<CurrencyGroup> reward;
    QuestClaim claim;
    MORE_FIELDS(UIElement, questText, reward, claim);

private:
    void OnShow(const Ref<Quest>& quest) override;
};

class ContractWidgetClaimContractState : public ElementOf<Ref<Contract>> {
public:
    Weak<Label> contractText;
    MORE_FIELDS(UIElement, contractText);

private:
    void OnShow(const Ref<Contract>& contract) override;
};

// All is done here: what is left is the way to the next hospital.
class ContractsWidgetNoQuestsState : public UIElement {
public:
    Weak<Label> lineText, openText;
    Weak<SceneObject> open;                     // in place of the line, once the player can move there
    LocalizableText nothing, cureMore, isOpen;  // "[amount]", "[center]"
    MORE_FIELDS(UIElement, lineText, openText, open, nothing, cureMore, isOpen);

private:
    void OnShow(const UiContext&, TransitionMode) override;
};
