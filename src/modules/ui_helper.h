#pragma once
#include <map>
#include <string>

#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "modules/stat.h"

class Label;
class Sprite;

// How a stat is shown everywhere.
struct StatLook {
    Ref<Sprite> picture;
    Color color = White;
    LocalizableText title;
    FIELDS(picture, color, title);
};
class StatsUiConfig : public Asset {
public:
    std::map<Stat, StatLook> stats;  // `None` for those without a look of their own
    Color positiveDeltaColor = White, negativeDeltaColor = White, zeroColor = White;
    FIELDS(stats, positiveDeltaColor, negativeDeltaColor, zeroColor);
    const StatLook& Of(Stat stat) const;
};

// What many screens write and show alike.
namespace UiHelper {

Ref<Sprite> StatIcon(Stat stat);
Color StatColor(Stat stat);
std::string StatTitle(Stat stat);

std::string Format(Stat stat, float value);       // "1,250", "2m 05s", "8"
std::string DeltaFormat(Stat stat, float value);  // "+8", "-10s"
bool IsGoodDelta(Stat stat, float delta);         // less time is
Color DeltaColor(Stat stat, float delta);         // says so on light ground

struct TextInfo {
    Color color;
    std::string text;
};
TextInfo AsMoneyInteger(float amount, bool addPlusSign = false, bool discardMinusSign = false);
TextInfo AsMoneyTwoSigns(float amount, bool addPlusSign = false, bool discardMinusSign = false);  // two decimals
void SetTextInfo(Label& label, const TextInfo& info);

}  // namespace UiHelper
