#include "modules/ui_helper.h"

#include <cmath>

#include "core/library/services_registry.h"
#include "core/localization/common_localization_keys.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/draw/sprite.h"

namespace {
const StatsUiConfig& Config() { return *Utilities::ServicesRegistry::Get<StatsUiConfig>(); }

UiHelper::TextInfo AsMoney(float amount, int decimals, bool addPlusSign, bool discardMinusSign) {
    const StatsUiConfig& config = Config();
    Color color = amount > 0 ? config.positiveDeltaColor : amount < 0 ? config.negativeDeltaColor : config.zeroColor;
    std::string text = Grouped(discardMinusSign ? std::abs(amount) : amount, decimals);
    return {color, (amount > 0 && addPlusSign ? "+" : "") + text};
}
}  // namespace

const StatLook& StatsUiConfig::Of(Stat stat) const {
    auto found = stats.find(stat);
    return found != stats.end() ? found->second : stats.at(Stat::None);
}

Ref<Sprite> UiHelper::StatIcon(Stat stat) { return Config().Of(stat).picture; }
Color UiHelper::StatColor(Stat stat) { return Config().Of(stat).color; }
std::string UiHelper::StatTitle(Stat stat) { return Config().Of(stat).title.Localize(); }

// Small incomes to the cent, but no cents where there are none.
static std::string Income(float value) {
    bool isWhole = std::abs(value) >= 10 || std::abs(value - std::round(value)) < 0.005f;
    return Grouped(value, isWhole ? 0 : 2);
}

std::string UiHelper::Format(Stat stat, float value) {
    if (stat == Stat::Income) return Income(value);
    if (stat == Stat::Time && value < 0) return fmt::format("\u2212{}", Format(stat, -value));  // what a help saves
    if (stat == Stat::Time && value >= 60) return CommonLocalizationKeys::TwoSectionsTime(Seconds(value), false, true);
    if (stat == Stat::Time) return CommonLocalizationKeys::FromTimespan(Seconds(value), true);
    return Plain(value);
}

std::string UiHelper::DeltaFormat(Stat stat, float value) {
    return fmt::format("{}{}", value > 0 ? "+" : "", Format(stat, value));
}

bool UiHelper::IsGoodDelta(Stat stat, float delta) {
    return stat == Stat::Biomaterials || (stat == Stat::Time ? delta <= 0 : delta > 0);
}
Color UiHelper::DeltaColor(Stat stat, float delta) {
    return IsGoodDelta(stat, delta) ? Config().positiveDeltaColor : Config().negativeDeltaColor;
}

UiHelper::TextInfo UiHelper::AsMoneyInteger(float amount, bool addPlusSign, bool discardMinusSign) {
    return AsMoney(amount, 0, addPlusSign, discardMinusSign);
}
UiHelper::TextInfo UiHelper::AsMoneyTwoSigns(float amount, bool addPlusSign, bool discardMinusSign) {
    return AsMoney(amount, 2, addPlusSign, discardMinusSign);
}

void UiHelper::SetTextInfo(Label& label, const TextInfo& info) {
    label.color = info.color;
    label.text = info.text;
}
