/*
 * Decides what a tile of the road gives and which card an event is about. TypeIn tells what to
 * show, Claim hands it out through the game's controllers, and both turn a skin that the player
 * already has into gems.
 */
#include "events/event_settings.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/chest_mechanic.h"
#include "collection/skins.h"
#include "economy/money.h"
#include "events/event_controller.h"
#include "services/dev_to_dev.h"

EventRewardType EventReward::TypeIn(const BaseEventController& event) const {
    // A skin won in this very event still shows as a skin, though it is unlocked by now.
    bool isOwned = rewardType == EventRewardType::Skin &&
                   ControllerOfGame<SkinsMechanicController>()->IsUnlocked(skinId) &&
                   !event.IsSkinUnlockedInCurrentInstance(skinId);
    return isOwned ? EventRewardType::Gems : rewardType;
}

void EventReward::Claim(BaseEventController& from, bool silent) const {
    auto giveGems = [this] { Game::GemsController->AddGems(gems, CurrencyAccrualType::Earned); };
    switch (rewardType) {
        case EventRewardType::Gems: return giveGems();
        case EventRewardType::Chest: return Game::Chests->OpenTheChest(chestType, true, !silent);
        case EventRewardType::Shards:
            // The fraction is cut off: 15 shards with a factor of 1.1 give 16.
            return Game::Chests->AddShards({{from.RewardCard(), int(float(shards) * from.ShardsFactor())}}, !silent);
        case EventRewardType::Skin:
            if (ControllerOfGame<SkinsMechanicController>()->IsUnlocked(skinId)) return giveGems();
            // Noted in the event before it is unlocked for good, so that TypeIn at no moment takes
            // it for one owned earlier.
            from.UnlockedSkinsInInstance()->UnlockSkin(skinId);
            return ControllerOfGame<SkinsMechanicController>()->UnlockSkins(
                {skinId}, {SkinUnlockContextId::EventReward}, !silent);
    }
    throw Error("No event gives a reward {}.", rewardType);
}

CardId Event_1SettingsComponent::GetRewardCard(DateTime startTime, int era) const {
    DateParts start = PartsOf(startTime);
    // Both days are included, and only the start counts: by default December 19 is winter, while
    // an event that starts on the 18th keeps a regular card.
    bool isWinter = (start.month == 12 && start.day >= startDay) || (start.month == 1 && start.day <= finishDay);
    const std::vector<CardId>& list = isWinter ? christmasCards : cards;
    if (list.empty()) throw Error("An event needs a card for its road, in winter and in summer.");
    return list[size_t(era) % list.size()];
}
