/*
 * Checks the configs of the special workers, brings an unlocked worker into his guild and turns
 * the values of a card into the texts shown for a level. The `StatsAt` methods take the level as
 * an argument and so can describe a level the card doesn't have, while
 * `ModifiedOfflineTimeInHours` uses the card's own level.
 */
#include "collection/special_worker_cards.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "engine/flow/task.h"
#include "world/center_controller.h"

static bool IsCardOf(AgentType type, CardId id) {
    using namespace CardIdExtensions;
    switch (type) {
        case AgentType::Orderly: return IsSpecialOrderly(id);
        case AgentType::Scientist: return IsSpecialScientist(id);
        case AgentType::Janitor: return IsSpecialJanitor(id);
        case AgentType::Builder: return IsSpecialBuilder(id);
        case AgentType::Therapist: return IsSpecialTherapist(id);
        // Cooks are handled here; for kinds without special workers the answer is no, so a config
        // of such a kind fails to load.
        default: return type == AgentType::Cook && IsSpecialCook(id);
    }
}

void SpecialWorkerCardConfig::OnLoaded() {
    // A number from another kind's range is refused on loading, before a card could bring a worker
    // into the wrong guild.
    if (!IsCardOf(AgentType(), workerId))
        throw Error("{} is the number of no {}. Give {} another workerId.", workerId, AgentType(), Name());
}

void ISpecialWorkerCard::OnUnlocked() {
    // Without a current center, or without a guild of this kind in it, there is nowhere to put the
    // worker, and the card is unlocked without a respawn.
    if (!Game::CurrentCenter) return;
    if (Ref<GuildController> guild = Game::CurrentCenter->StaffController()->GetGuild(AgentType()))
        guild->RespawnSpecialWorker(Ref(this)).Forget();
}

std::vector<Card::StatText> SpecialOrderlyCard::StatsAt(int level) const {
    return {{Stat::Hp, Config().hp.DisplayedTerm(level, false)},
            {Stat::Damage, Config().damage.DisplayedTerm(level, false)},
            {Stat::Perception, Config().perception.DisplayedTerm(level, false)},
            {Stat::Speed, Config().speed.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> FastWorkerCard::StatsAt(int level) const {
    return {{Stat::Time, Config().craftTime.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> TrevaneScientistCard::StatsAt(int level) const {
    return {{Stat::Comfort, Config().medsComfort.DisplayedTerm(level, false)}};
}

float DoctorStrangeScientistCard::ModifiedOfflineTimeInHours(float hours, bool isEvent) const {
    float counts = isEvent ? Config().eventFactor : 1;
    float minutes = float(Config().offlineMinutes.Term(Level()));
    // In events both the added minutes and the gain over a factor of 1 are scaled by
    // `eventFactor`. With 60 minutes, a factor of 1.5 and 4 hours, the result is 1 + 1.5 * 4 = 7
    // hours; in an event with 0.1 it is 0.1 + 1.05 * 4 = 4.3.
    return counts * minutes / 60 + ((Config().offlinePercentage.Factor(Level()) - 1) * counts + 1) * hours;
}

std::vector<Card::StatText> DoctorStrangeScientistCard::StatsAt(int level) const {
    return {{Stat::Time, Config().offlinePercentage.DisplayedTerm(level, true)},
            {Stat::Time,
             Config().offlineMinutes.DisplayedTerm(level, false) + " " + CommonLocalizationKeys::MinutesShort()}};
}

std::vector<Card::StatText> XavierScientistCard::StatsAt(int level) const {
    // The doubling is a fixed text and doesn't change with the level; the damage does.
    return {{Stat::SpecialPatient, "×2"}, {Stat::Damage, Config().reduceDamage.DisplayedTerm(level, false)}};
}

std::vector<Card::StatText> FastJanitorCard::StatsAt(int level) const {
    return {{Stat::Speed, Config().speed.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> EngineerCard::StatsAt(int level) const {
    return {{Stat::Time, Config().constructionTime.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> BuilderElfCard::StatsAt(int level) const {
    return {{Stat::Gems, Config().constructionSpeedUpCost.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> DunmerrowCard::StatsAt(int level) const {
    return {{Stat::Income, Config().cashTransportation.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> SpecialTherapistCard::StatsAt(int level) const {
    return {{Stat::Time, Config().visitTime.DisplayedTerm(level, true)}};
}

std::vector<Card::StatText> FastCookCard::StatsAt(int level) const {
    return {{Stat::Time, Config().cookingTime.DisplayedTerm(level, true)}};
}
