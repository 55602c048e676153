#pragma once
#include "events/event_offline.h"

// Dark Mesa: from Monday to Thursday nobody gets well there by waiting. See genetics_lab.h.

// What its rooms make of a day while nobody looks.
class Event_2OfflineSettings : public ReadOnlyComponent {
public:
    TYPE_ALIAS(Event_2OfflineSettings);
    FIELDS(biomaterialsProductionFactor, dosesProductionFactor, curedProductionFactor, transportCuredFactor);
    float biomaterialsProductionFactor = 0.05f, dosesProductionFactor = 0.05f, curedProductionFactor = 0.05f;
    float transportCuredFactor = 0.2f;  // of the cured, that wait in a shuttle
};

// Samples, doses and cures of such a day: nobody is cured without a dose, and there is none without samples. It goes
// by what the rooms have saved, so they may sleep.
struct GeneticsDay {
    float biomaterials = 0;
    float dosesProduction = 0;  // that the lab could make,
    float doses = 0;            // and those that it has samples for
    float cured = 0;
    int biomaterialsInDose = 0;
    static GeneticsDay Of(const Dimension& hospital, const Event_2OfflineSettings& settings, int patients,
                          int scientists);
};

class Event_2Controller : public BaseEventController {
public:
    static constexpr ::TypeAlias ClassAlias = ::TypeAlias::Event_2_Controller;
    ::TypeAlias TypeAlias() const override { return ClassAlias; }
    CenterType EventCenterType() const override { return CenterType::Event2; }
    ::ChestType ChestType() const override { return ::ChestType::Event_2_Chest; }

private:
    Span FirstTime() const override { return {Date(2022, 10, 17, 19), Date(2022, 10, 20, 19)}; }
    float CuredWhileAway(float gameHours) const override;
    int Loot() const override;
};

// Its chain goes on: some are cured, and some of them wait in the shuttles.
class Event2OfflineController : public EventOfflineController {
public:
    static constexpr ::TypeAlias ClassAlias = ::TypeAlias::Event_2_OfflineController;
    ::TypeAlias TypeAlias() const override { return ClassAlias; }
    void SetEntity(const Ref<::Entity>& to) override;

private:
    std::vector<float> DailyCured() override;
    void PayMore() override;
    void Compare(const GeneticsDay& day);
    static void StockUp(const GeneticsDay& day);
    Ref<Event_2OfflineSettings> settings;
};
