/*
 * Watches the cured points of a center, asks for the reward popup once they reach the required
 * number, and pays the card shards on Claim. SetEntity must come first, as the other methods use
 * the settings and status it fetches.
 */
#include "collection/zero_cured.h"

#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/saves/game_saver.h"
#include "collection/chest_mechanic.h"
#include "world/center_components.h"

void ZeroCuredMechanic::SetEntity(const Ref<::Entity>& to) {
    EntityController::SetEntity(to);
    settings = to->GetComponent<ZeroCuredSettings>();
    // Fails at setup, where the entity can be named, and not later at the first use of the
    // settings.
    if (!settings) throw Error("{} needs ZeroCuredSettings in its blueprint.", to->ToString());
    status = to->GetOrAddComponent<ZeroCuredStatus>();
}

void ZeroCuredMechanic::Activate() {
    // Checks the claim and not the review, so a reward that was seen but not taken is offered
    // again at the next activation.
    if (IsRewardClaimed()) return;
    const Reactive<int>& cured = Entity().GetComponent<CenterStatusComponent>()->curedPoints;
    // The points go on changing after the goal is met. Take(1) keeps that from asking for the
    // popup again.
    enoughCured = cured.Filter([this](int now) { return now >= CuredRequired(); }).Take(1).Subscribe([this] {
        popup.Ask([this] {
            return UiCommand::FromType(UiElementType::ZeroCuredRewardPopup, Ref(this))->PerformCondition([] {
                return GameStatusBuilder::Default().BuildAsResult();
            });
        });
    });
}

void ZeroCuredMechanic::Deactivate() {
    // The callbacks hold a bare pointer to this mechanic, so both the subscription and the pending
    // request end here.
    enoughCured.End();
    popup.Cancel();
}

void ZeroCuredMechanic::Claim() {
    if (IsRewardClaimed()) return;
    OneAct claim;
    // Marked before the shards are added, so a repeated call returns at the check above and pays
    // nothing.
    status->claimed = status->rewardReviewed = true;
    Game::Chests->AddShards({{CardData().cardId, CardData().shards}});
}
