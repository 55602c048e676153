/*
 * Works out what a chest holds and checks its configuration when it is loaded. `OnLoaded` refuses
 * contents that could not be opened, then compares the fixed amounts of all contents to learn what
 * every chest of the kind gives. The luck and the size of each stack are computed later, from the
 * player's streak and the numbers drawn for that chest.
 */
#include "collection/chest_config.h"

// Both extraordinary chests share the default name, and so would a new type without a case of its
// own.
std::string_view ChestTypeExtensions::ToAnalytics(ChestType type) {
    switch (type) {
        case ChestType::Common: return "common";
        case ChestType::Improved: return "improved";
        case ChestType::Expert: return "expert";
        case ChestType::Event_1_Chest: return "event_rusty";
        case ChestType::Event_2_Chest: return "event_mesa";
        default: return "extraordinary";
    }
}

int LuckSettings::ActualLuck(bool everOpenedBefore, int badLuckStreak) const {
    if (!everOpenedBefore) return startLuck;
    // With 10 steps the chance is 10 per cent after no bad luck and 100 after nine bad chests.
    // Zero steps are caught here, before the division.
    return stepsToDefinitelyGetLucky ? 100 / stepsToDefinitelyGetLucky * (badLuckStreak + 1) : 0;
}

int ShardsInfo::Shards(const std::vector<int>& xs) const {
    switch (mode) {
        case ChestContent::AmountMode::Constant: return constant;
        // `xs` holds the numbers drawn for this chest. If x1 is 7, a stack of mode `X` gets 7, and
        // its partner with the constant 20 gets 13.
        case ChestContent::AmountMode::X: return xs[size_t(x)];
        case ChestContent::AmountMode::ConstantMinusX: return constant - xs[size_t(x)];
    }
    throw Error("A stack of shards has no mode {}.", mode);
}

// An x has no effect on the total when it is added as often as it is subtracted. An x that no
// stack uses passes as well, with zero on both sides.
bool ChestContentConfig::CheckX(ChestContent::X x) const {
    auto count = [&](ChestContent::AmountMode mode) {
        return std::ranges::count_if(shards, [&](const ShardsInfo& info) { return info.mode == mode && info.x == x; });
    };
    return count(ChestContent::AmountMode::X) == count(ChestContent::AmountMode::ConstantMinusX);
}

ChestContentConfig::Amounts ChestContentConfig::CardsAmount() const {
    // A single unpaired x makes all five amounts unknown, even those of rarities it does not
    // touch.
    for (const EnumMember& x : MembersOf(ChestContent::X{}))
        if (!CheckX(ChestContent::X(x.value))) return {-1, -1, -1, -1, -1};
    Amounts sum{};
    for (const ShardsInfo& info : shards) {
        if (info.mode == ChestContent::AmountMode::X) continue;  // its pair holds the constant of both
        sum[0] += info.constant;
        sum[size_t(info.rarity)] += info.constant;
    }
    return sum;
}

void ChestConfig::OnLoaded() {
    if (contents.empty()) throw Error("The chest '{}' has no contents.", Name());
    amounts = contents.front().contentConfig.CardsAmount();
    for (const ChestContentInfo& content : contents) {
        if (content.contentConfig.shards.empty()) throw Error("A content of the chest '{}' has no shards.", Name());
        // `ShardsInfo::Shards` indexes by x without a check of its own, so an x beyond the ranges
        // is stopped at loading.
        for (const ShardsInfo& info : content.contentConfig.shards)
            if (info.mode != ChestContent::AmountMode::Constant &&
                size_t(info.x) >= content.contentConfig.xArray.size())
                throw Error("The chest '{}' names {}, which its xArray does not have.", Name(), info.x);
        ChestContentConfig::Amounts other = content.contentConfig.CardsAmount();
        // Once an amount is -1 it stays so. Contents with 10, 10 and 12 shards end as -1, and no
        // later content can bring the number back.
        for (size_t i = 0; i < amounts.size(); i++)
            if (amounts[i] != other[i]) amounts[i] = -1;
    }
}

const ChestConfig& ChestsSettings::GetChestConfig(ChestType type) const {
    switch (type) {
        case ChestType::Common: return *common;
        case ChestType::Improved: return *improved;
        case ChestType::Expert: return *expert;
        case ChestType::Extraordinary: return *extraordinary;
        case ChestType::ExtraordinaryEvent2: return *extraordinaryEvent2;
        case ChestType::Event_1_Chest: return *event_1;
        case ChestType::Event_2_Chest: return *event_2;
    }
    throw Error("There is no chest of the type {}.", type);
}
