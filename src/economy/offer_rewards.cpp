/*
 * Pays out the rewards of offers and supplies what a view shows for them. Most of them pass a
 * fixed amount to the purse or the chests, while the sponsor's share and the looks are worked out
 * from the current state whenever they are asked. A view should therefore ask again when
 * OnViewUpdate signals, and AsPromised turns the sponsor's share into a fixed sum.
 */
#include "economy/offer_rewards.h"

#include <cmath>

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "core/localization/localizable_text.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/patron.h"
#include "economy/time_skips.h"
#include "engine/base/number_text.h"
#include "engine/base/random.h"
#include "services/dev_to_dev.h"
#include "world/center_controller.h"

std::string GenericReward::AmountString() const { return Grouped(Amount()); }

void CashReward::Grant() const { Game::MoneyController->AddMoney(float(amount)); }

std::string GemsReward::Title() const {
    return LocalizableText("{daily.gems}").Localize({{"[amount]", AmountString()}});
}
void GemsReward::Grant() const { Game::GemsController->AddGems(amount, CurrencyAccrualType::Earned); }

void CardReward::Grant() const { Game::Chests->AddRandomCard(cardRarity, amount); }

void ChestReward::Grant() const { Game::Chests->OpenTheChest(chestType, true); }

// ---- the sponsor's cash

int PatronPercentReward::Amount() const {
    auto patron = Game::CurrentCenter->GetMechanic<PatronMechanicController>();
    // Rounded up: a usual gift of 101 at 0.5 is 50.5 and pays 51. A center without a patron gives
    // 1.
    return patron ? ToInt(std::ceil(float(patron->UsualCash()) * _percent)) : 1;
}
Observable<> PatronPercentReward::OnViewUpdate() const {
    // The balance itself is dropped; it serves only as the signal to ask for Amount again.
    return Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Map([](float) { return Unit(); });
}
// Freezes the present sum in a plain cash reward, so that income changing before the payment no
// longer matters. Grant on the share itself counts anew.
Ref<GenericReward> PatronPercentReward::AsPromised() {
    Ref<CashReward> promised = Make<CashReward>();
    promised->icon = icon;
    promised->amount = Amount();
    return promised;
}
void PatronPercentReward::Grant() const { Game::MoneyController->AddMoney(float(Amount())); }

// ---- time skips

std::string TimeSkipReward::AmountString() const { return config->DisplayValue(); }
Observable<> TimeSkipReward::OnViewUpdate() const { return config->OnViewUpdate(); }
void TimeSkipReward::Grant() const { config->TryGrant(); }

// ---- looks

static void GrantSkin(StaffSkin skin) {
    // Both skin rewards come through here, so unlocking and the reported purchase name the same
    // source.
    ControllerOfGame<SkinsMechanicController>()->UnlockSkins({skin}, {SkinUnlockContextId::ChainOffer}, true);
    SkinEvents::Purchased(skin, SkinSource::ChainOffer);
}

bool SkinReward::IsOwned() const { return ControllerOfGame<SkinsMechanicController>()->IsUnlocked(staffSkin); }
// Ownership is asked on every call, not remembered. Amount, icon, title and grant therefore switch
// to the alternative together, and do so as soon as the look is unlocked, even by this very
// reward. A look that may already be owned needs an alternative set.
int SkinReward::Amount() const { return IsOwned() ? alternativeReward->Amount() : amount; }
const Address<Sprite>& SkinReward::RewardIcon() const { return IsOwned() ? alternativeReward->RewardIcon() : icon; }
std::string SkinReward::Title() const {
    if (IsOwned()) return alternativeReward->Title();
    return ControllerOfGame<SkinsMechanicController>()->GetSkin(staffSkin)->Config().title.Localize();
}
void SkinReward::Grant() const {
    if (IsOwned()) alternativeReward->Grant();
    else GrantSkin(staffSkin);
}

void RandomSkinReward::Grant() const {
    const std::set<StaffSkin>& left = ControllerOfGame<SkinsMechanicController>()->ObtainableSkins();
    // With no look left, an alternative set by the designers comes first; without one, the gems
    // that the skin chest would give are paid.
    if (left.empty() && !alternativeReward) {
        int gems = ControllerOfGame<SkinsMechanicController>()->SkinChestModel()->AlternativeRewardGems();
        return Game::GemsController->AddGems(gems, CurrencyAccrualType::Earned);
    }
    if (left.empty()) return alternativeReward->Grant();
    // A set has no index, so an iterator walks a random number of steps. The look is passed by
    // value and stays valid even if unlocking changes the set.
    GrantSkin(*std::next(left.begin(), Chance().Int(0, int(left.size()))));
}
