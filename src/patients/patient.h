#pragma once
#include "agents/agent.h"
#include "agents/security_level.h"
#include "core/localization/localizable_text.h"
#include "engine/base/date.h"
#include "patients/needs.h"
#include "patients/patient_look.h"
#include "ui/sprite_loader.h"

class BlockController;
class CellController;
class HysteriaSettingsComponent;
class HysteriaTaskSource;
class ITimer;
class PatientsCommunity;
class SectorController;

// Where a patient lives: numbers from 0.
struct CellId {
    uint8_t sector = 99, block = 99, cell = 99;  // 99: nowhere
    bool operator==(const CellId&) const = default;
};

// `SettledDown`: he lives in his cell. `Free`: he is cured and on his way out.
ENUM(PatientCellStatus, None, Booked, SettledDown, Free);

class PatientStatusComponent : public Component {
public:
    TYPE_ALIAS(PatientStatusComponent);
    SAVED(cellStatus, id.sector, id.block, id.cell, upperBed, settleDownTime, cureTime, isPunished, redemptionTime,
          isCured, TwoDigits(stats));
    FIELDS();

    PatientCellStatus cellStatus{};
    CellId id;
    bool upperBed = false;
    DateTime settleDownTime, cureTime;
    bool isCured = false;
    std::vector<float> stats = std::vector<float>(needStats.size());  // what he has of each need
    bool isPunished = false;
    DateTime redemptionTime;  // when that ends
};

// Makes a patient a special one.
class SpecialPatientComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SpecialPatientComponent);
    FIELDS(hp, damage, subsidy, title, description, picture, damageStat, securityLevel);
    int hp = 0, damage = 0;
    int subsidy = 30;  // cash an hour
    LocalizableText title, description;
    SpriteSource picture;
    Stat damageStat{};
    SecurityLevel securityLevel{};
};

// Somebody who is infected. He comes by truck, lives in a cell until he is well, and goes home. Six needs tell how he
// feels; they sink every hour and rise by what he uses.
class PatientController : public BaseAgentController {
public:
    TYPE_ALIAS(PatientController);
    void SetEntity(const Ref<::Entity>& to) override;
    ::AgentType AgentType() const override { return ::AgentType::Patient; }
    float MaxHp() const override;
    float HitDamage() const override;

    bool IsSpecial() const override { return bool(special); }  // by his blueprint
    void SetAsSpecial(::CardId card) override;                 // refuses
    // None for a regular one
    const Ref<::SpecialPatientComponent>& SpecialPatientComponent() const { return special; }
    PatientStatusComponent& PatientStatus() const { return *status; }
    ::CellId CellId() const { return status->id; }

    // Where he lives
    SectorController& Sector() const;
    BlockController& Block() const;
    CellController& Cell() const;
    PatientsCommunity& Community() const;

    // How he feels
    NeedController& Need(Stat stat);  // throws for what is no need
    std::span<NeedController> Needs() { return needs; }
    std::span<const NeedController> Needs() const { return needs; }
    float NeedsSum() const;
    NeedRates Rates() const;
    float Aggression() const { return AggressionOf(Rates()); }  // 0 to 1
    void ResetStats();
    void TickNeeds(float hours);  // not while he is cured, punished or escorted
    void ApplyNeedsEffect(const std::vector<NeedInfo>& deltas);
    void FillNeedInfos(std::vector<NeedInfo>& infos);  // with what he has of each

    // What may happen to him now
    bool IsCapableOfVisits() const { return !status->isPunished && !status->isCured; }  // to therapy or to work
    bool IsCapableOfHysteria() const;
    bool IsCapableOfOutbreak() const;
    void ScheduleHysteria(TimeSpan timeOfDay, const Ref<HysteriaSettingsComponent>& settings);

    bool IsBeingEscorted = false;
    bool TookMeds = false, HadDinner = false, TreatedInGenetics = false;  // today
    void SetCuredTimer(Ref<ITimer> timer);                                // replaces the one before
    PatientLook& Look() const { return *look; }

private:
    void PrimeInitialization() override;
    void FinishInitialization() override;
    void DisableSendMessages() override;

    Ref<PatientStatusComponent> status;
    Ref<::SpecialPatientComponent> special;
    std::vector<NeedController> needs;
    Ref<ITimer> cureTimer;
    Ref<HysteriaTaskSource> hysteria;
    Weak<PatientLook> look;
};
