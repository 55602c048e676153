/*
 * Two parts make a fight. The controller on a body keeps health, target, attackers and weapon, and
 * turns hits into damage, flinching and falling. The brain state looks around ten times a second
 * and decides whether to run after the target, strike or rest. Blows do not come from the brain:
 * it starts the attack clip, the clip calls OnHit, and that hurts the target of the moment.
 * Prepare has to come before all this, as it sets the agent and the health, and ExitFightMode
 * undoes it.
 */
#include "agents/fighting.h"

#include <algorithm>

#include "agents/outbreak.h"
#include "app/time/time_scale.h"
#include "core/util/collections.h"
#include "engine/flow/loop.h"
#include "engine/sound/sounds.h"
#include "engine/world/renderer.h"
#include "ui/effects_manager.h"
#include "ui/progress_bars.h"
#include "world/animation_commands.h"
#include "world/equipment.h"
#include "world/movement.h"

// ---- a fighter

void FightingController::Prepare(IAgent& whose) {
    agent = whose;
    // At least 1, because ReceiveDamage divides by it.
    maxHp = hp = std::max(whose.MaxHp(), 1.f);
    damage = whose.HitDamage();
    hpRate = 1;
    target = nullptr;
    attackers.clear();
    if (!weapons.empty()) whose.EquipmentController()->Equip(RandomElement(weapons));
    state = FightState::Fighting;
}

void FightingController::ExitFightMode() {
    // OnDisable calls this too, so a second call has to do nothing.
    if (state.Value() == FightState::None) return;
    if (bar) bar->Stop();
    if (flinch) flinch->Rewind();
    IsInvincible = false;
    state = FightState::None;
    // The fallen fighter's weapon was taken out of his hand by DropWeapon, so it is released on
    // its own. The others go with DisarmAndReleaseAll.
    if (Weak<Item> weapon = std::exchange(dropped, nullptr)) weapon->Release();
    if (!agent || !agent->EquipmentController()) return;
    agent->EquipmentController()->DisarmAndReleaseAll();
    agent->Animator().speed = 1;
}

void FightingController::SetTarget(Weak<FightingController> enemy) {
    target = std::move(enemy);
    // Each enemy is listed once, however often he picks the same target. Nobody is taken off when
    // he picks another one, so the count is of all who have chosen him since Prepare.
    if (target && std::ranges::find(target->attackers, Weak(this)) == target->attackers.end())
        target->attackers.push_back(*this);
}

float FightingController::DistanceTo(const FightingController& other) const {
    // Height is left out, so a step or a slope between them does not put an enemy out of reach.
    vec3 way = other.Owner().World().position - Owner().World().position;
    return glm::length(vec2(way.x, way.z));
}

// Whoever is near, or attacks him; not one who has enough enemies.
int FightingController::WeightOf(const FightingController& enemy) const {
    float distance = DistanceTo(enemy);
    int weight = distance < attackRange ? 10 : distance < 20 ? 7 : distance < 40 ? 5 : 0;
    // An enemy at 2 has weight 10. With four attackers it drops to 10 - 8 = 2, but if he is one of
    // my own attackers it is 17. The weight may be negative: far away with three attackers it is
    // -6.
    if (enemy.attackers.size() >= 3) weight -= 2 * int(enemy.attackers.size());
    bool isMyEnemy = std::ranges::any_of(attackers, [&](const auto& one) { return one.Get() == &enemy; });
    return weight + (isMyEnemy ? 15 : 0);
}

void FightingController::OnHit() {
    // The clip may strike late, so everything is checked again at the blow. The longer distance
    // counts here: with the defaults, an enemy who has stepped back to 2.8 is still hit.
    if (IsFighting() && target && target->IsFighting() && DistanceTo(*target) <= lostTargetDistance)
        target->ReceiveDamage(damage);
}

void FightingController::ReceiveDamage(float by) {
    if (!IsFighting()) return;
    hp -= by;
    hpRate = std::clamp(hp / maxHp, 0.f, 1.f);
    if (!hitSounds.empty() && EffectTarget(Owner()).IsVisible()) Sounds::PlayOnce(RandomElement(hitSounds));
    // With 20 of 100 left, a hit of 50 leaves -30 and a rate of 0. He falls, unless he is
    // invincible: then he flinches and fights on with an empty bar.
    if (hp <= 0 && !IsInvincible) return Fall();
    Flinch();
    receiveDamageEffect.Show(agent->EffectsRoot());
    // The bar first appears with a hit he survives. It is handed this controller, which
    // HpBar::OnPlay looks for.
    if (!bar && !hpBar.empty() && EffectsManager::Instance())
        bar = EffectsManager::Instance()->Show(hpBar, agent->EffectsRoot(), Ref(this));
}

void FightingController::Flinch() {
    // Made once, from the scale he has at his first hit. A new tween in the middle of a flinch
    // would take the squashed scale for his own and deform him more with each blow.
    if (!flinch) flinch = TweenScale(Owner(), Owner().Scale() * vec3(1.2f, 0.75f, 1.2f), 0.1f)->SetLoops(2, true);
    flinch->Restart();
}

void FightingController::Fall() {
    deathEffect.Show(agent->EffectsRoot());
    if (bar) bar->Stop();
    state = FightState::Fallen;  // his task stops what he does
    AnimationCommandBuffer::PlayState(agent->Animator(), NameHash(fallState), {.fadeTime = 0.3f});
    DropWeapon();
}

// It lies flat beside him until the fight is over.
void FightingController::DropWeapon() {
    constexpr float seconds = 0.3f;
    constexpr vec3 aside{2.6f, 0, -1};
    dropped = agent->EquipmentController()->Disarm(SlotType::RightHand);
    if (!dropped) return;
    SceneObject& weapon = dropped->Owner();
    const Bounds body = BoundsOf(weapon.Get<Shapes>()->shapes);
    // A weapon taller than its narrower side is tipped by 90 degrees, and its depth becomes its
    // height. One of 0.2 by 1 by 0.3 is tipped and raised by 0.15. One of 1 by 0.1 by 0.3 is
    // turned over by 180 and raised by 0.05.
    bool isUpright = body.size.y > std::min(body.size.x, body.size.z);
    quat lying = Owner().World().rotation * Turn({isUpright ? 90 : 180, 0, 0});
    // The turned centre is subtracted so that the middle of the weapon, not its pivot, comes to
    // lie at the spot beside him.
    vec3 ground = Owner().World().position + Owner().World().rotation * aside - lying * body.center;
    ground.y += (isUpright ? body.size.z : body.size.y) / 2;
    TweenPosition(weapon, ground, seconds)->SetEase(Ease::InQuad)->Play();
    TweenTo<quat>(
        weapon, [&weapon] { return weapon.Rotation(); }, [&weapon](quat to) { weapon.SetRotation(to); }, lying, seconds)
        ->Play();
}

void HpBar::OnPlay(const UiContext& context) {
    Ref<FightingController> whose;
    if (!context.Get(whose)) return Stop();
    changes = whose->HpRate().Subscribe([this](float rate) { progress->SetValue(rate); });
}

// ---- his fight

FightingBrainState::FightingBrainState(IAgent& agent, OutbreakInstance& outbreak, vec3 gathering)
    : agent(agent), fighter(agent.Transform().Get<FightingController>()), outbreak(outbreak), gathering(gathering) {}

void FightingBrainState::PerformState() {
    constexpr float betweenLooks = 0.1f;
    float secondsToGather = agent->IsPatient() ? 1.5f : 1.4f;
    agent->MovementBehaviour().MoveTo(
        {.target = gathering, .speed = agent->RunSpeed(), .animation = NameHash(fighter->runState)}, [](bool) {});
    // Game time: at a scale of 2, a patient's 1.5 seconds become 0.75. Until then he runs and
    // looks for nobody.
    work += After(secondsToGather / TimeScale::Scale, [this] {
        work += Every(betweenLooks, [this] { Look(); });
        Look();
    });
}

void FightingBrainState::Cancel() {
    if (agent) agent->MovementBehaviour().InterruptMovement();
    InterruptibleState::Cancel();
}

void FightingBrainState::Look() {
    if (!outbreak || outbreak->State() != OutbreakState::InProgress) {
        agent->MovementBehaviour().InterruptMovement();
        return Complete();
    }
    // A reference to the fighter's own field, so after SetTarget it already shows the new enemy.
    const Weak<FightingController>& target = fighter->Target();
    if (!target || !target->IsFighting()) {
        fighter->SetTarget(NextTarget());
        if (!target) return Rest();
        // Forgets the last attack. If it stayed Attacking, he would go on striking towards the
        // fallen one and not turn to the new enemy.
        doing = Waiting;
    }
    float distance = fighter->DistanceTo(*target);
    // Two limits keep him from switching to and fro at the edge. With 2.5 and 3, an enemy at 2.8
    // is still attacked by one who has begun, while a runner comes closer first.
    if (doing == Attacking ? distance > fighter->lostTargetDistance : distance > fighter->attackRange) return Pursue();
    if (doing != Attacking) Attack();
}

Weak<FightingController> FightingBrainState::NextTarget() const {
    Weak<FightingController> best;
    int most = 0;
    for (const Weak<FightingController>& enemy : outbreak->EnemiesOf(*agent)) {
        if (!enemy->IsFighting()) continue;
        int weight = fighter->WeightOf(*enemy);
        // The first enemy who still fights is taken whatever his weight, even a negative one, so
        // there is a target as long as anybody stands. On a tie the earlier one stays.
        if (best && weight <= most) continue;
        best = enemy;
        most = weight;
    }
    return best;
}

// After him, wherever he runs.
void FightingBrainState::Pursue() {
    vec3 place = fighter->Target()->Owner().World().position;
    constexpr float aFewSteps = 2;
    MovementBehaviour& body = agent->MovementBehaviour();
    // Looks come every 0.1 seconds. The run is started anew when the enemy is 2 or more from the
    // old goal or the run has ended, not at each look.
    if (doing == Pursuing && body.PerformingMovement() && glm::distance(place, goal) < aFewSteps) return;
    doing = Pursuing;
    goal = place;
    agent->Animator().speed = 1;
    // He stops at 0.95 of the attack range, 2.375 by default, so that the next look finds him
    // close enough to strike.
    body.MoveTo({.target = place,
                 .speed = agent->RunSpeed(),
                 .animation = NameHash(fighter->runState),
                 .fadeTime = 0.2f,
                 .arriveDistance = 0.95f * fighter->attackRange},
                [this](bool arrived) {  // a wall may stand between them, but a fight must end
                    // Asked again here, since the target may have changed or gone during the run.
                    const Weak<FightingController>& target = fighter->Target();
                    if (!arrived && target) agent->MovementBehaviour().WarpTo(target->Owner().World().position);
                });
}

void FightingBrainState::Attack() {
    doing = Attacking;
    agent->MovementBehaviour().InterruptMovement();
    vec3 way = fighter->Target()->Owner().World().position - agent->Transform().World().position;
    // The angle is measured from the z axis: an enemy straight along x gives 90 degrees. The turn
    // is about the vertical alone.
    agent->NavMeshAgent().TurnTo(glm::quat(vec3(0, std::atan2(way.x, way.z), 0)));
    agent->Animator().speed = TimeScale::Scale;  // its clip deals the blows
    AnimationCommandBuffer::PlayState(agent->Animator(), NameHash(fighter->attackState), {.fadeTime = 0.2f});
}

// Nobody is left who could stop him.
void FightingBrainState::Rest() {
    // Looks go on while he rests, so the idle clip is started just the first time. A new enemy
    // ends the rest.
    if (std::exchange(doing, Resting) == Resting) return;
    agent->MovementBehaviour().InterruptMovement();
    agent->Animator().speed = 1;
    AnimationCommandBuffer::PlayState(agent->Animator(), AnimHashes::Idle, {true, 0.2f});
}
