/*
 * Keeps one piece of equipment in step with its saved level: what it offers, what the next level
 * costs, and which model stands in the scene. The level lives in the shared status and is read
 * through CurrentTier(), so Setup() has to come before anything that depends on it. Upgrade()
 * pays, stores the level, starts loading a model if it differs, and tells the room. Selection is
 * separate from that: it shows an outline or a preview, and OnDeselected() removes both.
 */
#include "modules/facility_behaviour.h"

#include "app/game.h"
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
    // `info` is a copy, so the type is filled in here without touching the settings of the
    // blueprint.
    for (FacilityTier& tier : info.tiers) tier.facilityType = info.facilityType;
    index = place;
    // The bonus is off until the room calls SetupBound(), which it does after setting up its
    // pieces.
    isBoundTarget = false;
}

void FacilityBehaviour::SetupBound(bool isTarget, const FacilityTier& effect) {
    isBoundTarget = isTarget;
    boundEffect = effect;
}
bool FacilityBehaviour::IsBoundTargetFor(const IFacility& source) const {
    return isBoundTarget && module->BoundExists(info.facilityType, source);
}

// Before Setup() the level is -1, which counts as not built. A saved level 5 of a piece with three
// levels is read as 3.
int FacilityBehaviour::CurrentTier() const { return status ? std::clamp(status->Tier(index), 0, MaxTier()) : -1; }

FacilityTier FacilityBehaviour::TierInfo(int number) const {
    // Levels count from 1 and the vector from 0. Level 0 has no entry and makes at() throw, which
    // is why CurrentTierInfo() asks IsBuilt() first.
    const FacilityTier& tier = info.tiers.at(number - 1);
    return isBoundTarget ? tier.WithBound(boundEffect) : tier;
}
FacilityTier FacilityBehaviour::CurrentTierInfo() const { return IsBuilt() ? TierInfo(CurrentTier()) : FacilityTier(); }
FacilityTier FacilityBehaviour::NextTierInfo() const {
    // The status is asked as well, because before Setup() the level -1 doesn't pass for the final
    // one.
    return status && !IsFinalTier() ? TierInfo(CurrentTier() + 1) : FacilityTier();
}

// ---- purchases

bool FacilityBehaviour::CanUpgrade(bool force) const {
    // A model still on its way blocks the next purchase, so upgrades of one piece don't overlap.
    if (!module || module->CurrentState() != ModuleState::Built || loading) return false;
    if (IsFinalTier() || IsUpgradeForbidden()) return false;
    // Force skips only the checks below; the state of the room, a running load and the highest
    // level still forbid the upgrade.
    if (force) return true;
    if (!PlayerResources::CanSpendCost(NextTierCost())) return false;
    const CenterController& center = *Game::CurrentCenter;
    FacilityTier current = CurrentTierInfo(), next = NextTierInfo();
    return center.Energy()->CanUpgrade(current, next) && center.Water()->CanUpgrade(current, next);
}

Task<bool> FacilityBehaviour::Upgrade(bool force) {
    // Payment is tried last, so nothing is spent when the upgrade isn't allowed.
    if (!CanUpgrade(force) || !PlayerResources::TrySpendCost(NextTierCost())) co_return false;
    // Both tiers must be taken before SetTier(), since they follow from the current level.
    FacilityTier previous = CurrentTierInfo(), next = NextTierInfo();
    int tier = CurrentTier() + 1;
    OnDeselected();
    // What is paid counts at once: the game may be saved while the model loads, and the model may fail.
    status->SetTier(index, tier);
    // Levels beyond the last model share it. With two entries in `tiers`, going from level 1 to 2
    // stays at index 1, so nothing is reloaded.
    if (SourceOf(LoadingIndex(tier)) != SourceOf(LoadingIndex(tier - 1))) LoadTier(LoadingIndex(tier), !force).Forget();
    module->OnFacilityUpgrade(*this, index, previous, next);
    co_await When([this] { return !loading; });
    co_return true;
}

// ---- models

void FacilityBehaviour::Prepare() { LoadTier(LoadingIndex(CurrentTier()), false).Forget(); }

void FacilityBehaviour::Disable() {
    // The outline hangs on the parts of the standing model, so it goes before the model does.
    OnDeselected();
    ReleaseTier();
}

std::string FacilityBehaviour::ModelName() const {
    // At least level 1 is asked for, so that a piece not bought yet is named after what the player
    // would get.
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
    // The destructor lowers the count on every way out of the coroutine, early returns and
    // exceptions included; otherwise CanUpgrade() would stay false and Upgrade() would wait
    // forever. It is a count because loads may overlap.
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
    // Derived classes are told while the model still exists, and only if there is one.
    if (standing.Model()) OnPreReleaseTier();
    standing.Clear();
}

// ---- selection

void FacilityBehaviour::OnSelected(const Ref<Material>& buildMaterial, const Ref<Material>& selectedMaterial) {
    OnDeselected();
    if (!IsBuilt()) return ShowPreview(buildMaterial, 1).Forget();
    if (!standing.Model()) return;
    const Camera* camera = Camera::Newest();
    // The offset follows the newest camera's rotation, so the outline is shifted along its view.
    // Without a camera it isn't shifted.
    vec3 behind = camera ? camera->Owner().World().rotation * vec3(0, 0, outlineDepth) : vec3(0);
    for (const Weak<Shapes>& body : standing.Model()->Below<Shapes>(false)) {
        const Ref<Material>& material = body->Owner().Above<Renderer>()->material;
        // See-through parts get no outline.
        if (material && material->SeeThrough()) continue;
        outline.push_back(SceneObject::New("Outline", &body->Owner()));
        Pose place = body->Owner().World();
        outline.back()->SetWorld({place.position + behind, place.rotation});
        outline.back()->Add<Renderer>()->material = selectedMaterial;
        outline.back()->Add<Shapes>()->shapes = OutlineOf(body->shapes, outlineWidth);
    }
}

// The material is taken by value because the coroutine may outlast the reference its caller holds.
Task<> FacilityBehaviour::ShowPreview(Ref<Material> material, int tier) {
    Weak<SceneObject> object = co_await preview.Fill(SourceOf(LoadingIndex(tier)), TiersRoot());
    if (!object) co_return;
    for (const Weak<Renderer>& renderer : object->Below<Renderer>(true)) renderer->material = material;
}

void FacilityBehaviour::OnDeselected() {
    preview.Clear();
    // The outlines are children of the model's parts and may already be gone with them, hence the
    // test of each.
    for (const Weak<SceneObject>& line : std::exchange(outline, {}))
        if (line) Destroy(*line);
}
