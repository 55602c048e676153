#include "modules/facility_behaviour.h"

#include <optional>

#include "app/game.h"
#include "app/saves/game_saver.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"
#include "engine/world/camera.h"
#include "engine/world/renderer.h"
#include "modules/module_components.h"
#include "modules/resource_modules.h"
#include "ui/effects_manager.h"
#include "world/center_controller.h"

// An outline lies a little behind its body, or it would also show between the parts.
static constexpr float outlineWidth = 0.12f, outlineDepth = 0.3f;

// ---- levels

void FacilityBehaviour::Setup(IFacilitiesModule& to, const Ref<FacilitiesStatus>& levels,
                              const ::FacilityInfo& settings, int place) {
    module = to;
    status = levels;
    info = settings;
    for (FacilityTier& tier : info.tiers) tier.facilityType = info.facilityType;
    index = place;
    isBoundTarget = false;
}

void FacilityBehaviour::SetupBound(bool isTarget, const FacilityTier& effect) {
    isBoundTarget = isTarget;
    boundEffect = effect;
}
bool FacilityBehaviour::IsBoundTargetFor(const IFacility& source) const {
    return isBoundTarget && module->BoundExists(info.facilityType, source);
}

int FacilityBehaviour::CurrentTier() const { return status ? std::clamp(status->Tier(index), 0, MaxTier()) : -1; }

FacilityTier FacilityBehaviour::TierInfo(int number) const {
    const FacilityTier& tier = info.tiers.at(number - 1);
    return isBoundTarget ? tier.WithBound(boundEffect) : tier;
}
FacilityTier FacilityBehaviour::CurrentTierInfo() const { return IsBuilt() ? TierInfo(CurrentTier()) : FacilityTier(); }
FacilityTier FacilityBehaviour::NextTierInfo() const {
    return status && !IsFinalTier() ? TierInfo(CurrentTier() + 1) : FacilityTier();
}

// ---- purchases

// Its own next level, and those of all that is renewed with it: `act(piece, level)`.
template <class F>
void FacilityBehaviour::ForEachLevelBought(F act) const {
    int level = CurrentTier() + 1;
    act(*this, level);
    for (const Weak<IFacility>& other : module->RenewedWith(*this))
        for (int missing = other->CurrentTier() + 1; missing <= std::min(level, other->MaxTier()); missing++)
            act(*other, missing);
}

CostInfo FacilityBehaviour::NextTierCost() const {
    if (!status || IsFinalTier()) return CostInfo::Cash(0);
    CostInfo sum{IsForGems() ? Currency::Gems : Currency::Cash};
    ForEachLevelBought(
        [&](const IFacility& piece, int level) { sum.cost += module->Cost(piece.FacilityInfo(), level).cost; });
    return sum;
}

FacilityTier FacilityBehaviour::NextGain() const {
    FacilityTier gain;
    if (!IsFinalTier())
        ForEachLevelBought([&](const IFacility& piece, int level) {
            gain = gain + piece.TierInfo(level) - (level > 1 ? piece.TierInfo(level - 1) : FacilityTier());
        });
    return gain;
}

bool FacilityBehaviour::CanUpgrade(bool force) const {
    if (!module || module->CurrentState() != ModuleState::Built || loading) return false;
    if (IsFinalTier() || IsUpgradeForbidden()) return false;
    if (force) return true;
    if (!PlayerResources::CanSpendCost(NextTierCost())) return false;
    const CenterController& center = *Game::CurrentCenter;
    FacilityTier gain = NextGain();
    return center.Energy()->CanUpgrade({}, gain) && center.Water()->CanUpgrade({}, gain);
}

Task<bool> FacilityBehaviour::Upgrade(bool force) {
    if (!CanUpgrade(force) || !PlayerResources::TrySpendCost(NextTierCost())) co_return false;
    Deliver(!force);
    co_await When([this] { return !loading; });
    co_return true;
}

void FacilityBehaviour::Deliver(bool showEffect) {
    int level = CurrentTier() + 1;
    std::vector<Weak<IFacility>> others = module->RenewedWith(*this);
    std::optional<OneAct> renewal;
    if (!others.empty()) renewal.emplace();
    Raise(level, showEffect);
    for (const Weak<IFacility>& other : others) other->Raise(std::min(level, other->MaxTier()), showEffect);
    Game::MessageBroker.Publish(FacilityBoughtMessage{});
}

// What is paid counts at once: the game may be saved while the model loads, and the model may fail.
void FacilityBehaviour::Raise(int to, bool showEffect) {
    int from = CurrentTier();
    OnDeselected();
    for (int level = from + 1; level <= to; level++) {
        FacilityTier previous = CurrentTierInfo(), next = NextTierInfo();
        status->SetTier(index, level);
        if (level == to && SourceOf(LoadingIndex(to)) != SourceOf(LoadingIndex(from)))
            LoadTier(LoadingIndex(to), showEffect).Forget();
        module->OnFacilityUpgrade(*this, index, previous, next);
    }
}

// ---- models

void FacilityBehaviour::Prepare() { LoadTier(LoadingIndex(CurrentTier()), false).Forget(); }

void FacilityBehaviour::Disable() {
    OnDeselected();
    ReleaseTier();
}

std::string FacilityBehaviour::ModelName() const {
    Ref<WorldObjectSource> source = SourceOf(LoadingIndex(std::max(CurrentTier(), 1)));
    return source ? source->ModelName() : "";
}

Ref<WorldObjectSource> FacilityBehaviour::SourceOf(int model) const {
    if (model < 0 || tiers.empty()) return nullptr;
    return tiers[std::min(size_t(model), tiers.size() - 1)];
}

Task<> FacilityBehaviour::LoadTier(int model, bool showEffect) {
    ReleaseTier();
    Ref<IWorldObjectSource> source = SourceOf(model);
    if (!source) co_return;
    struct Busy {
        explicit Busy(int& models) : models(models) { models++; }
        ~Busy() { models--; }
        int& models;
    } busy(loading);
    Weak<SceneObject> object = co_await standing.Fill(source, TiersRoot());
    if (!object) co_return;
    if (showEffect && EffectsManager::Instance()) EffectsManager::Instance()->ShowFacilityUpgrade(*object);
    OnPostLoadedTier();
}

void FacilityBehaviour::ReleaseTier() {
    if (standing.Model()) OnPreReleaseTier();
    standing.Clear();
}

// ---- selection

void FacilityBehaviour::OnSelected(const Ref<Material>& buildMaterial, const Ref<Material>& selectedMaterial) {
    OnDeselected();
    if (!IsBuilt() || module->CurrentState() != ModuleState::Built) return ShowPreview(buildMaterial).Forget();
    if (!standing.Model()) return;
    const Camera* camera = Camera::Newest();
    vec3 behind = camera ? camera->Owner().World().rotation * vec3(0, 0, outlineDepth) : vec3(0);
    for (const Weak<Shapes>& body : standing.Model()->Below<Shapes>(false)) {
        const Ref<Material>& material = body->Owner().Above<Renderer>()->material;
        if (material && material->SeeThrough()) continue;
        outline.push_back(SceneObject::New("Outline", &body->Owner()));
        Pose place = body->Owner().World();
        outline.back()->SetWorld({place.position + behind, place.rotation});
        outline.back()->Add<Renderer>()->material = selectedMaterial;
        outline.back()->Add<Shapes>()->shapes = OutlineOf(body->shapes, outlineWidth);
    }
}

Task<> FacilityBehaviour::ShowPreview(Ref<Material> material) {
    if (tiers.size() < 2) co_return;
    Weak<SceneObject> object = co_await preview.Fill(tiers[1], TiersRoot());
    if (!object) co_return;
    for (const Weak<Renderer>& renderer : object->Below<Renderer>(true)) renderer->material = material;
}

void FacilityBehaviour::OnDeselected() {
    preview.Clear();
    for (const Weak<SceneObject>& line : std::exchange(outline, {}))
        if (line) Destroy(*line);
}
