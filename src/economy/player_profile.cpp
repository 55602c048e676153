/*
 * Keeps a player's profile up to date for live offers and lets conditions read its numbers by a
 * dotted path. SetProfile fills a new profile from the running game, then subscribes to game
 * messages, whose handlers write through Set, so that listeners hear of a change only when a value
 * differs. The handlers share one subscription list, which is cleared before another profile takes
 * over.
 */
#include "economy/player_profile.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_state.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "core/util/texts.h"
#include "economy/ads_controller.h"
#include "economy/managers.h"
#include "economy/money.h"
#include "economy/vault.h"
#include "engine/base/error.h"
#include "modules/module_components.h"
#include "modules/sector.h"
#include "progression/contracts.h"
#include "progression/scenario.h"
#include "progression/tutorial_helper.h"
#include "services/apps_flyer.h"
#include "world/center_controller.h"

namespace Balancy {

namespace {
// Visited with the fields one after another. For "Info.MaxCenter" the field Info leaves
// ".MaxCenter", and a second Finder looks for "MaxCenter" among the fields of Info. A field name
// that is just the beginning of a longer word leaves a rest without a dot in front and is passed
// over. Texts are skipped, so asking for one ends in the error of Value.
struct Finder {
    std::string_view path;
    std::optional<double> value;
    template <class T>
    void operator()(std::string_view name, const T& field) {
        if (!path.starts_with(name)) return;
        std::string_view rest = path.substr(name.size());
        if constexpr (std::is_arithmetic_v<T>) {
            if (rest.empty()) value = double(field);
        } else if constexpr (!std::is_same_v<T, std::string>) {
            if (!rest.starts_with('.')) return;
            Finder inside{rest.substr(1)};
            // The field is const here, so a copy is visited; the number found outlives it in
            // `inside`.
            T record = field;
            record.VisitFields(inside);
            if (inside.value) value = inside.value;
        }
    }
};
}  // namespace

double DefaultProfile::Value(std::string_view path) const {
    Finder finder{path};
    // The cast only lets VisitFields run: Finder takes its fields as const and changes none.
    const_cast<DefaultProfile*>(this)->VisitFields(finder);
    if (!finder.value) throw Error("The profile of a player has no number '{}'.", path);
    return *finder.value;
}

CenterInfo& DefaultProfile::CenterRecord(CenterType center) {
    switch (center) {
        case CenterType::Center1: return Center01;
        case CenterType::Center2: return Center02;
        case CenterType::Center3: return Center03;
        case CenterType::Center4: return Center04;
        case CenterType::Center5: return Center05;
        case CenterType::Center6: return Center06;
        case CenterType::Event1: return CenterEvent01;
        case CenterType::Event2: return CenterEvent02;
        // Left out of FIELDS, so what is written here is neither stored nor found by a path.
        default: return unlisted;
    }
}

}  // namespace Balancy

// ---- what the game tells

static bool& FlagOf(Balancy::Managers& managers, FinancialManagerType type) {
    // Anything but CFO lands on the analyst, so a new type needs a case of its own here.
    return type == FinancialManagerType::CFO ? managers.HasFinancialCFO : managers.HasFinancialAnalyst;
}

static bool& FlagOf(Balancy::Managers& managers, IdleManagerType type) {
    switch (type) {
        case IdleManagerType::Leader: return managers.HasIdleLeader;
        case IdleManagerType::ChiefPhysician: return managers.HasIdleChiefPhysician;
        case IdleManagerType::CEO: return managers.HasIdleCEO;
        default: return managers.HasIdleVirologist;
    }
}

template <class Message, class Call>
void MorlowDefaultProfileManager::On(Call call) {
    subs += App::MessageBroker.Receive<Message>().Subscribe(std::move(call));
}

void MorlowDefaultProfileManager::SetProfile(Ref<Balancy::DefaultProfile> to) {
    // The handlers below hold a plain reference to the profile, so they must go before it can be
    // released.
    subs.Clear();
    profile = std::move(to);
    if (!profile) return;
    if (profile->Info.CurrentCenter == 0) Fill();
    Balancy::DefaultProfile& now = *profile;

    On<RelocationMessage>([this] { FillProgress(); });
    On<ScenarioCompletedMessage>([this] { FillProgress(); });
    // The index starts at 0 and the profile counts from 1: claiming contract 0 stores 1, as 0
    // means none.
    On<RewardTakenMessage>([&now](const RewardTakenMessage& message) {
        if (message.isContract)
            now.Set(now.CenterRecord(message.centerType).LastClaimedContract, message.contractIndex + 1);
    });
    On<ModuleConstructingMessage>([&now](const ModuleConstructingMessage& message) {
        if (auto sector = As<SectorController>(message.module))
            now.Set(now.CenterRecord(Game::CurrentCenter->CenterType()).LastSectorConstructing, sector->Number());
    });
    On<ManagerPurchasedMessage>([&now](const ManagerPurchasedMessage& message) {
        now.Set(message.isIdle ? FlagOf(now.Managers, message.idleManagerType)
                               : FlagOf(now.Managers, message.financialManagerType),
                true);
    });
    On<GemsBalanceMessage>([&now](const GemsBalanceMessage& message) { now.Set(now.Info.Gems, message.gems); });
    On<VaultIsFullMessage>([&now] { now.Set(now.Info.IsVaultFull, true); });
    On<VaultPurchasedMessage>([&now] { now.Set(now.Info.IsVaultFull, false); });
    On<NoAdsUnlockedEvent>([&now] { now.Set(now.Info.HasNoAds, true); });
    On<AdWatchedMessage>([&now](const AdWatchedMessage& message) {
        now.Set(now.Info.HasNoAds, message.hasNoAds);
        now.Set(now.Info.AdsWatched, message.totalAdsWatched);
    });
    // Attribution is awaited only while its status is empty. The early return makes this the last
    // step: a subscription added below it would be missed by profiles that already have a status.
    if (!now.Attribution.AFStatus.empty()) return;
    subs += AppsFlyerManager::AttributionData().Subscribe([&now](const std::optional<AttributionData>& data) {
        if (data) now.Set(now.Attribution, {data->status, data->mediaSource, data->campaign, data->channel});
    });
}

// ---- what it holds when a game is new to the service

void MorlowDefaultProfileManager::Fill() {
    // Plain assignments publish nothing. FillProgress comes last and uses Set, so whoever hears of
    // the change finds the rest filled in; CurrentCenter, whose zero asks for this fill, is
    // written at its very end.
    profile->Info.Gems = Game::GemsController->GemsLeft();
    profile->Info.HasNoAds = Game::AdsController->HasNoAds();
    profile->Info.AdsWatched = Game::AdsController->TotalAdsWatched();
    for (FinancialManagerType type : GetEnumValues<FinancialManagerType>())
        FlagOf(profile->Managers, type) = Game::MasterOfCoins->HasManager(type);
    for (IdleManagerType type : GetEnumValues<IdleManagerType>())
        FlagOf(profile->Managers, type) = Game::IdleManagersController->HasManager(type);
    for (CenterType center : GetEnumValues<CenterType>())
        if (center <= Game::GameInstanceController->MaxRegularCenterType()) FillCenter(center);
    FillProgress();
}

void MorlowDefaultProfileManager::FillProgress() {
    const GameInstanceController& game = *Game::GameInstanceController;
    CenterType farthest = game.MaxRegularCenterType();
    Balancy::GeneralInfo& info = profile->Info;
    profile->Set(info.IsTutorialCompleted, TutorialHelper::IsTutorialCompleted(AuxiliaryTutorialType::new_game_final));
    profile->Set(info.MaxCenter, CenterExtensions::OrdinalNumber(farthest));
    profile->Set(info.CurrentCenter, CenterExtensions::OrdinalNumber(game.CurrentCenterType()));
}

void MorlowDefaultProfileManager::FillCenter(CenterType center) {
    const Dimension& dimension = *Game::GameState->Get(DimensionName(center));
    Balancy::CenterInfo& info = profile->CenterRecord(center);
    // Sectors count from the Constructing state upwards: two begun out of five give 2, and none
    // still gives 1, the lowest value the profile knows.
    int begun = 0;
    for (const Ref<Entity>& sector : dimension.GetEntitiesByType(SectorController::ClassAlias))
        if (auto state = sector->GetComponent<ModuleStateComponent>())
            begun += state->moduleState.Value() >= ModuleState::Constructing;
    info.LastSectorConstructing = std::max(begun, 1);
    // The active index goes in as it is, without the + 1 of the reward message: while contract 2
    // is active, 2 is stored.
    for (const Ref<Entity>& contracts : dimension.GetEntitiesByType(ContractsController::ClassAlias))
        if (auto status = contracts->GetComponent<ContractsStatusComponent>())
            info.LastClaimedContract = status->activeContractIndex;
}
