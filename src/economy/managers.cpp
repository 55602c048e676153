/*
 * Keeps which managers the player has and what they add up to. The two controllers work alike: the
 * flags live in a saved component, a purchase sets one and announces it on the app's broker, and
 * Count derives the total from all flags, an income factor for one and a limit of offline hours
 * for the other. The totals aren't saved, so SetEntity counts them anew. Flags and tables are
 * indexed by the number of the type, so their order must be that of the enum.
 */
#include "economy/managers.h"

#include <algorithm>

#include "app/app.h"
#include "app/game_messages.h"
#include "core/localization/common_localization_keys.h"
#include "services/dev_to_dev.h"

namespace {

constexpr std::array percentages{50, 100};  // more income
constexpr std::array hours{1, 3, 7, 12};    // more that a night pays

bool All(const auto& owned) {
    return std::ranges::all_of(owned, [](const Reactive<bool>& one) { return one.Value(); });
}

std::string Hours(int amount) { return fmt::format("+{}{}", amount, CommonLocalizationKeys::HoursShort()); }

}  // namespace

// ---- those who make it pay

void FinancialManagersStatusComponent::SaveBinary(BinaryWriter& writer) const {
    // Bare flags without a count or names: loading must read as many in the same order, or
    // everything after them shifts.
    for (const Reactive<bool>& one : owned) writer.Write(one.Value());
}
void FinancialManagersStatusComponent::LoadBinary(BinaryReader& reader) {
    for (Reactive<bool>& one : owned) one = reader.Read<bool>();
}

void MasterOfCoins::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<FinancialManagersStatusComponent>();
    // Without this the factor would ignore the managers of a loaded game until the next purchase.
    Count();
}

bool MasterOfCoins::HasAllManagers() const { return All(status->owned); }

void MasterOfCoins::PurchaseFinancialManager(FinancialManagerType type) {
    // A type out of range throws here, before anything is announced. The flag is set first, so
    // that listeners already find him engaged.
    status->owned.at(int(type)) = true;
    App::MessageBroker.Publish(ManagerPurchasedMessage::Financial(type));
    Count();
    // Numbered from 1: type 0 reports as financial_manager_1_status.
    DevToDevManager::SetUserProperty(fmt::format("financial_manager_{}_status", int(type) + 1), 1);
}

// Percentages are added, not multiplied: both managers make 150 and a factor of 2.5, none makes 1.
// The sum becomes a float before the division, as 50 / 100 in integers would be 0.
void MasterOfCoins::Count() {
    int sum = 0;
    for (size_t i = 0; i < percentages.size(); i++)
        if (status->owned[i].Value()) sum += percentages[i];
    globalFactor = 1 + float(sum) / 100;
}

// Goes back from the factor to per cent, 1.5 to 50. Rounding removes the small error of the float,
// which could otherwise turn into one per cent less.
int MasterOfCoins::AdditiveManagersPercentage() const { return ToInt(std::rint((globalFactor.Value() - 1) * 100)); }

std::string MasterOfCoins::DisplayedManagerEffect(FinancialManagerType type) {
    return fmt::format("+{}%", percentages.at(int(type)));
}
// What both would give, +150%, whoever is engaged; the total below counts only those the player
// has.
std::string MasterOfCoins::DisplayedCapEffect() { return fmt::format("+{}%", percentages[0] + percentages[1]); }
std::string MasterOfCoins::DisplayedTotalEffect() const { return fmt::format("+{}%", AdditiveManagersPercentage()); }

// ---- those who keep it open

// The order of the save is not that of the types.
void IdleManagersStatusComponent::SaveBinary(BinaryWriter& writer) const {
    using enum IdleManagerType;
    // Saving and loading must keep the same list. Sorting it by type would give one manager's flag
    // to another in existing saves.
    for (IdleManagerType type : {Virologist, ChiefPhysician, Leader, CEO}) writer.Write(owned[int(type)].Value());
}
void IdleManagersStatusComponent::LoadBinary(BinaryReader& reader) {
    using enum IdleManagerType;
    for (IdleManagerType type : {Virologist, ChiefPhysician, Leader, CEO}) owned[int(type)] = reader.Read<bool>();
}

void IdleManagersController::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    status = to->GetOrAddComponent<IdleManagersStatusComponent>();
    // The limit is derived from the flags just attached, as it isn't part of the save.
    Count();
}

bool IdleManagersController::HasAllManagers() const { return All(status->owned); }

void IdleManagersController::PurchaseIdleManager(IdleManagerType type) {
    status->owned.at(int(type)) = true;
    App::MessageBroker.Publish(ManagerPurchasedMessage::Idle(type));
    DevToDevManager::SetUserProperty(fmt::format("idle_manager_{}_status", int(type) + 1), 1);
    Count();
}

// Starts at 1, the hour that needs no manager. The first and the third add 1 and 7, which makes 9;
// all four make 24.
void IdleManagersController::Count() {
    int sum = 1;
    for (size_t i = 0; i < hours.size(); i++)
        if (status->owned[i].Value()) sum += hours[i];
    offlineHoursLimit = sum;
}

int IdleManagersController::TermForType(IdleManagerType type) { return hours.at(int(type)); }

std::string IdleManagersController::DisplayedManagerEffect(IdleManagerType type) { return Hours(TermForType(type)); }
// Adds up the given types, engaged or not. A type listed twice counts twice, and an empty list
// shows +0.
std::string IdleManagersController::DisplayedManagerEffect(std::span<const IdleManagerType> types) {
    int sum = 0;
    for (IdleManagerType type : types) sum += TermForType(type);
    return Hours(sum);
}
// Shows +23, one less than the full limit of 24, because the hour without managers isn't their
// doing.
std::string IdleManagersController::DisplayedCapEffect() { return Hours(hours[0] + hours[1] + hours[2] + hours[3]); }
