#include "app/saves/config_values.h"

#include "app/app.h"
#include "engine/base/error.h"
#include "world/center_type.h"

void RemoteValuesPreset::OnLoaded() {
    defaultValues = {{"vip_minutes_for_ads", vipMinutesForAds}, {"vip_hours_cap", vipHoursCap}};
    Add(CenterType::Center1, center1Values);
    Add(CenterType::Center2, center2Values);
    Add(CenterType::Center3, center3Values);
    Add(CenterType::Center4, center4Values);
    Add(CenterType::Center5, center5Values);
    Add(CenterType::Center6, center6Values);
    Add(CenterType::Event1, event1Values);
    Add(CenterType::Event2, event2Values);
}

void RemoteValuesPreset::Add(CenterType center, const CenterValues& values) {
    std::string prefix = RemoteHelper::CenterSuffix(center);
    defaultValues[prefix + "_cured_target"] = values.curedTarget;
    defaultValues[prefix + "_total_factor"] = values.totalFactor;
    defaultValues[prefix + "_analyst_cured_term"] = values.analystCuredTerm;
    defaultValues[prefix + "_cfo_cured_term"] = values.cfoCuredTerm;
    defaultValues[prefix + "_no_ads_cured_term"] = values.noAdsCuredTerm;
    defaultValues[prefix + "_one_ad_cured_term"] = values.oneAdCuredTerm;
    defaultValues[prefix + "_ads_cap_term"] = values.adsCapTerm;
    defaultValues[prefix + "_x3_income"] = values.x3IncomeCost;
    defaultValues[prefix + "_k1"] = values.k1;
    defaultValues[prefix + "_m1"] = values.m1;
    defaultValues[prefix + "_k2"] = values.k2;
    defaultValues[prefix + "_m2"] = values.m2;
}

int32_t RemoteValuesPreset::IntValue(const std::string& key) const {
    auto found = defaultValues.find(key);
    return found == defaultValues.end() ? 0 : int32_t(found->second);
}

float RemoteValuesPreset::FloatValue(const std::string& key) const {
    auto found = defaultValues.find(key);
    return found == defaultValues.end() ? 0 : float(found->second);
}

namespace RemoteHelper {

std::string CenterSuffix(CenterType center) {
    int number = int(center);
    if (center >= CenterType::Center1 && center <= CenterType::Center6) return fmt::format("c{}", number - 39);
    if (center == CenterType::Event1 || center == CenterType::Event2) return fmt::format("e{}", number - 49);
    throw Error("There are no balance values for the center type {}.", number);
}

int32_t CuredTarget(CenterType center) { return App::Config->IntValue(CenterSuffix(center) + "_cured_target"); }
float TotalFactor(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_total_factor"); }
float AnalystTerm(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_analyst_cured_term"); }
float CfoTerm(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_cfo_cured_term"); }
float NoAdsTerm(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_no_ads_cured_term"); }
float OneAdTerm(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_one_ad_cured_term"); }
float AdsCapTerm(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_ads_cap_term"); }
int32_t X3IncomeCost(CenterType center) { return App::Config->IntValue(CenterSuffix(center) + "_x3_income"); }
float K1(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_k1"); }
int32_t M1(CenterType center) { return App::Config->IntValue(CenterSuffix(center) + "_m1"); }
float K2(CenterType center) { return App::Config->FloatValue(CenterSuffix(center) + "_k2"); }
int32_t M2(CenterType center) { return App::Config->IntValue(CenterSuffix(center) + "_m2"); }

}  // namespace RemoteHelper
