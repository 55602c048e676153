/*
 * Turns the designers' values into one flat table of text keys and reads single values of a center
 * back by the same keys. `OnLoaded` fills the table; the functions in `RemoteHelper` build a key
 * and ask `App::Config` for it. Both sides begin a center's key with `CenterSuffix` but spell its
 * ending separately, so an ending changed in `Add` has to change in its getter, too.
 */
#include "app/saves/config_values.h"

#include "app/app.h"
#include "engine/base/error.h"

void RemoteValuesPreset::OnLoaded() {
    // Assigning replaces the whole table, so this has to come before the loop: after it, the
    // centers' keys would be lost.
    defaultValues = {{"vip_minutes_for_ads", vipMinutesForAds}, {"vip_hours_cap", vipHoursCap}};
    for (const auto& [center, values] : centers) Add(center, values);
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

// A fraction is cut off towards zero: 2.7 reads as 2.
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
    // A number that is no member of the enum has no name. It stops here, before it becomes a key
    // that nobody has filled and that would quietly read as 0.
    if (NameOf(center).empty()) throw Error("There are no balance values for the center type {}.", center);
    // Events are numbered from 50: 50 gives "e1", 51 gives "e2".
    return CenterExtensions::IsEvent(center) ? fmt::format("e{}", int(center) - 49)
                                             : fmt::format("c{}", CenterExtensions::OrdinalNumber(center));
}

// Each of these getters builds its key and looks it up anew, and throws where `CenterSuffix` does.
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
