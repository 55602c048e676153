#pragma once
#include <map>
#include <string>
#include <unordered_map>

#include "engine/content/content.h"
#include "world/center_type.h"

// Balance values by key, such as "vip_hours_cap" or "c1_cured_target". A missing key reads as 0.
class IConfigValuesSource {
public:
    virtual int32_t IntValue(const std::string& key) const = 0;
    virtual float FloatValue(const std::string& key) const = 0;

protected:
    ~IConfigValuesSource() = default;
};

struct CenterValues {
    int32_t curedTarget = 0;
    float totalFactor = 0, analystCuredTerm = 0, cfoCuredTerm = 0;
    float noAdsCuredTerm = 0, oneAdCuredTerm = 0, adsCapTerm = 0;
    int32_t x3IncomeCost = 0;
    float k1 = 0;
    int32_t m1 = 0;
    float k2 = 0;
    int32_t m2 = 0;
    FIELDS(curedTarget, totalFactor, analystCuredTerm, cfoCuredTerm, noAdsCuredTerm, oneAdCuredTerm, adsCapTerm,
           x3IncomeCost, k1, m1, k2, m2);
};

// The designers' values. Whoever needs one copies it when its center or mechanic is set up.
class RemoteValuesPreset : public Asset, public IConfigValuesSource {
public:
    int32_t vipMinutesForAds = 0, vipHoursCap = 0;
    std::map<CenterType, CenterValues> centers;
    FIELDS(vipMinutesForAds, vipHoursCap, centers);
    void OnLoaded() override;
    int32_t IntValue(const std::string& key) const override;
    float FloatValue(const std::string& key) const override;

private:
    void Add(CenterType center, const CenterValues& values);
    std::unordered_map<std::string, double> defaultValues;  // holds whole numbers and floats alike
};

// The values of one center in `App::Config`.
namespace RemoteHelper {
std::string CenterSuffix(CenterType center);  // begins its keys: "c1" to "c6", "e1", "e2"
int32_t CuredTarget(CenterType center);
float TotalFactor(CenterType center);
float AnalystTerm(CenterType center);
float CfoTerm(CenterType center);
float NoAdsTerm(CenterType center);
float OneAdTerm(CenterType center);
float AdsCapTerm(CenterType center);
int32_t X3IncomeCost(CenterType center);
float K1(CenterType center);  // these four: how prices grow
int32_t M1(CenterType center);
float K2(CenterType center);
int32_t M2(CenterType center);
}  // namespace RemoteHelper
