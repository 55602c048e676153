#pragma once
#include <functional>

#include "app/game.h"
#include "app/game_messages.h"
#include "core/localization/localizable_text.h"
#include "core/util/progress.h"
#include "economy/reward.h"
#include "engine/flow/observable.h"
#include "modules/facility_type.h"
#include "modules/module_type.h"
#include "modules/workshop_type.h"
#include "progression/quest_state.h"

class ContractsController;

// Something that a contract asks for. What stands in content is never run itself, but a copy of it.
//
// A new kind says what it counts, and where the player can do it:
//   class SleepQuest : public Quest {
//       int Cap() const override { return nightsRequired; }
//       void InnerActivate() override { CountSaved<NightMessage>([](const auto&) { return 1; }); }
class Quest : public Object, public IProgress {
public:
    LocalizableText description;
    bool useToken = false;  // the text has places for what the kind knows: [module], [facility], [amount], [tier]
    ::Reward reward;
    FIELDS(description, useToken, reward);

    void Activate(ContractsController& in, const std::string& name, int index);  // `name`: its own, and for ever
    void Purge() { sub.End(); }
    void Claim();  // does nothing before it is done, or twice
    void ForceComplete() { SetAwaitingForClaim(); }

    const Reactive<Quests::QuestState>& State() const { return state; }
    const Reactive<int>& Current() const { return current; }
    virtual int Cap() const = 0;
    float Progress() const override { return Cap() ? float(current.Value()) / float(Cap()) : 1; }
    int Id() const { return id; }               // under which its progress is saved
    int QuestNum() const { return index + 1; }  // in its contract

    std::string Description() const { return description.Localize(useToken ? GetTokens() : Tokens()); }
    bool IsCashReward() const { return reward.IsCash(); }
    int EffectiveCashReward() const;
    int GemsReward() const;
    virtual void FocusOnObjectives() const = 0;  // leads the player to where it can be done

protected:
    virtual void InnerActivate() = 0;
    virtual bool HasPlace() const { return true; }  // false: the hospital lacks the room that it asks for
    virtual Tokens GetTokens() const { return {{"[amount]", std::to_string(Cap())}}; }

    void SetCurrent(int to);
    void SetState(Quests::QuestState to) { state = to; }
    // What the hospital itself remembers is counted anew with each of these messages,
    template <class... Messages>
    void CountWith(std::function<int()> count) {
        SetCurrent(count());
        auto unit = [](const auto&) { return Unit(); };
        sub = Merge<Unit>({Game::MessageBroker.Receive<Messages>().Map(unit)...}).Subscribe([this, count] {
            SetCurrent(count());
        });
    }
    // and the rest goes on from where the save left it.
    template <class Message>
    void CountSaved(std::function<int(const Message&)> amount) {
        SetCurrent(SavedValue());
        sub = Game::MessageBroker.Receive<Message>().Subscribe([this, amount](const Message& message) {
            SetCurrent(current.Value() + amount(message));
            SaveValue();
        });
    }
    Subscription sub;

private:
    void SetAwaitingForClaim();
    int SavedValue() const;
    void SaveValue();

    Weak<ContractsController> contracts;  // none once the reward is taken
    int index = 0, id = 0;
    Reactive<Quests::QuestState> state;
    Reactive<int> current;
};

class BuildModuleQuest : public Quest {
public:
    ModuleType module{};
    int modulesRequired = 1;
    MORE_FIELDS(Quest, module, modulesRequired);
    int Cap() const override { return modulesRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    bool HasPlace() const override;
    Tokens GetTokens() const override;
};

class BuildWorkshopQuest : public Quest {
public:
    WorkshopType workshopType{};
    int modulesRequired = 1;
    MORE_FIELDS(Quest, workshopType, modulesRequired);
    int Cap() const override { return modulesRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    bool HasPlace() const override;
    Tokens GetTokens() const override;
};

class CurePatientsQuest : public Quest {
public:
    int curedRequired = 1;
    MORE_FIELDS(Quest, curedRequired);
    int Cap() const override { return curedRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
};

// The only one that can be undone: by spending the cash before the claim.
class EarnCashQuest : public Quest {
public:
    int cashRequired = 0;
    MORE_FIELDS(Quest, cashRequired);
    int Cap() const override { return cashRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    Tokens GetTokens() const override;
};

class RadiationTreatmentQuest : public Quest {
public:
    int treatmentsRequired = 1;
    MORE_FIELDS(Quest, treatmentsRequired);
    int Cap() const override { return treatmentsRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    Tokens GetTokens() const override;
};

class ServeFoodQuest : public Quest {
public:
    int foodsRequired = 1;
    MORE_FIELDS(Quest, foodsRequired);
    int Cap() const override { return foodsRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    Tokens GetTokens() const override;
};

class TakeMedsQuest : public Quest {
public:
    int medsRequired = 1;
    MORE_FIELDS(Quest, medsRequired);
    int Cap() const override { return medsRequired; }
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    Tokens GetTokens() const override;
};

// Equipment of one kind, in all rooms of one kind together.
class FacilityQuest : public Quest {
public:
    FacilityType facility{};
    ModuleType module{};
    WorkshopType workshopType{};  // which workshop the player is led to
    int facilitiesRequired = 1;
    MORE_FIELDS(Quest, facility, module, workshopType, facilitiesRequired);
    int Cap() const override { return facilitiesRequired; }
    virtual int TierRequired() const = 0;
    void FocusOnObjectives() const override;

private:
    void InnerActivate() override;
    bool HasPlace() const override;
    Tokens GetTokens() const override;
    virtual ModuleType NamedModule() const { return module; }
};

class BuildFacilityQuest : public FacilityQuest {
public:
    MORE_FIELDS(FacilityQuest);
    int TierRequired() const override { return 1; }
};

class UpgradeFacilityQuest : public FacilityQuest {
public:
    int tierRequired = 2;
    MORE_FIELDS(FacilityQuest, tierRequired);
    int TierRequired() const override { return tierRequired; }

private:
    // Cells are known by their ward.
    ModuleType NamedModule() const override { return module == ModuleType::Cell ? ModuleType::Block : module; }
};
