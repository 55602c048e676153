/*
 * Plays the game faster than real time and prints a table of how the hospital fares. PlayUnseen
 * counts the minutes and leaps over the time between visits; PlayMinute drives the frames and lets
 * the diary look once a second while a hospital is open. The diary adds up waits, levels and news
 * between two lines, then prints them and starts its counts again. The small functions before it
 * judge what a player could do or buy at that moment, and the diary depends on them for its idle
 * time.
 */
#include "start/unseen_play.h"

#include <algorithm>
#include <set>

#include <fmt/core.h>
#include <fmt/ranges.h>

#include "agents/builders.h"
#include "agents/outbreak.h"
#include "agents/staff_controller.h"
#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "collection/free_card.h"
#include "economy/income.h"
#include "economy/money.h"
#include "economy/price.h"
#include "engine/flow/loop.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "modules/facilities_module.h"
#include "modules/resource_modules.h"
#include "patients/patient.h"
#include "patients/patients_fellowship.h"
#include "progression/contracts.h"
#include "world/center_controller.h"
#include "world/center_time.h"

namespace {

bool CanBuild(const ModuleController& room) {
    return room.CanStartConstruction() && PlayerResources::CanSpendCost(room.ConstructionCostInfo());
}

// What cash can buy for a room: the next level of each piece.
std::vector<Weak<IFacility>> ForCash(const ModuleController& room) {
    auto* equipped = dynamic_cast<const FacilitiesModuleController*>(&room);
    // Rooms of another kind, for which the cast gives null, and rooms not yet built have no pieces
    // to offer.
    if (!equipped || !room.IsBuilt()) return {};
    std::vector<Weak<IFacility>> pieces = equipped->Facilities();
    std::erase_if(pieces, [](const Weak<IFacility>& piece) { return piece->IsFinalTier() || piece->IsForGems(); });
    return pieces;
}

bool CanEquip(const ModuleController& room) {
    return std::ranges::any_of(ForCash(room), [](const Weak<IFacility>& piece) { return piece->CanUpgrade(false); });
}

// What each next thing costs, from the cheapest.
std::vector<int> Wishes(const CenterController& center) {
    // Prices count whether or not there is cash for them. Print relies on the order: first is
    // cheapest, last is dearest.
    std::vector<int> prices;
    for (const Ref<ModuleController>& room : center.InnerModules()) {
        if (room->CanStartConstruction()) prices.push_back(room->ConstructionCostInfo().cost);
        for (const Weak<IFacility>& piece : ForCash(*room)) prices.push_back(piece->NextTierCost().cost);
    }
    std::ranges::sort(prices);
    return prices;
}

bool CanClaim(const Ref<Contract>& contract) {
    // Generic because it is asked of the contract itself and of its quests; either one awaiting
    // its claim is enough.
    auto isDone = [](const auto& one) { return one->State().Value() == Quests::QuestState::AwaitingForClaim; };
    return contract && (isDone(contract) || std::ranges::any_of(contract->ActiveQuests(), isDone));
}

bool CanClaimOnRoad(const CenterController& center) {
    Weak<BaseEventController> event = EventHelper::GetEventController(center.CenterType());
    return event && event->IsRewardAvailable();
}

// Where somebody is missing. One more is nearly always possible.
bool CanHire(const CenterController& center) {
    return std::ranges::any_of(center.StaffController()->ActiveGuilds(), [](const Ref<GuildController>& guild) {
        auto builders = As<BuildersGuild>(guild);
        // CanHire alone would be true nearly all the time and keep the idle count at zero. So
        // builders count as missing when they can't construct everything, other guilds when they
        // have no regular staff.
        bool isShort = builders ? builders->NotEnoughBuildersToConstructAll() : guild->CurrentRegular() <= 0;
        return isShort && guild->CanHire();
    });
}

// While a guest of honour is there, everything pays double.
float IncomeWithoutGuest(const CenterController& center) {
    float wages = center.StaffController()->Wages().Value();
    // The factor applies to gross income, while the balance has wages already taken off. They are
    // added back before dividing and subtracted afterwards: balance 150, wages 50 and factor 2
    // give 200 / 2 - 50 = 50, not 75.
    float gross = center.IncomeAndExpensesController()->EffectiveBalance().Value() + wages;
    return gross / center.IncomeAndExpensesController()->TotalFactor().Value() - wages;
}

// In percent, in the order of `needStats`: "80 45 60 90 71 50".
std::string NeedsOf(const PatientsFellowship& patients) {
    NeedRates needs{};
    std::vector<Ref<PatientController>> all = patients.AllPatients();
    for (const Ref<PatientController>& patient : all) {
        // Each patient adds his share of the mean: rates of 0.8 and 0.6 add 40 and 30, which makes
        // 70. Without patients the loop doesn't run and the needs stay at zero.
        NeedRates rates = patient->Rates();
        for (size_t i = 0; i < needs.size(); i++) needs[i] += rates[i] * 100 / float(all.size());
    }
    return fmt::format("{:.0f}", fmt::join(needs, " "));
}

// What a player finds in the hospital each second, and what became of it within a minute. What gems buy doesn't count:
// he has always some.
class Diary {
public:
    void Look(const CenterController& center) {
        // Another hospital has other rooms and contracts, so what was seen in the last one is
        // forgotten and its title opens the news.
        if (center.CenterType() != last) {
            last = center.CenterType();
            begun.clear();
            contractNum = 0;
            news.push_back(center.Settings().title.Localize());
        }
        // True at the first look, and again once a load has ended the subscriptions. One stands
        // for all three, as they are made together.
        if (outbreaks.Over()) Listen();
        Ref<Contract> contract = ContractsController::ActiveContractOf(center);
        bool canAct = Game::FreeCardMechanic->CardState().Value() == FreeCardState::Available || CanClaim(contract) ||
                      CanHire(center) || CanClaimOnRoad(center);
        if (contract && contract->ContractNum() != contractNum) {
            contractNum = contract->ContractNum();
            news.push_back(fmt::format("contract {}", contractNum));
        }
        // Taken before the loop, which counts levels anew while the set of begun rooms only grows.
        // From 12 levels and 3 rooms, a fourth room makes 16 against 15 and ends the saving.
        int had = levels + int(begun.size());
        levels = 0;
        for (const Ref<ModuleController>& room : center.InnerModules()) {
            canAct = canAct || CanBuild(*room) || CanEquip(*room);
            // The insertion succeeds once for each room, so its name enters the news a single
            // time.
            if (room->IsBuiltOrConstructing() && begun.insert(room->Entity().Guid()).second)
                news.push_back(room->BaseModuleName());
            auto* equipped = dynamic_cast<FacilitiesModuleController*>(room.Get());
            if (equipped && room->IsBuilt()) levels += equipped->CurrentTiers();
        }
        // A single thing to do in this second ends the wait; the longest one is kept for the next
        // line.
        idle = canAct ? 0 : idle + 1;
        longestIdle = std::max(longestIdle, idle);
        saving = levels + int(begun.size()) > had ? 0 : saving + 1;
        longestSaving = std::max(longestSaving, saving);
    }

    void Print(int minute, const CenterController& center) {
        auto rooms = std::ranges::count_if(center.InnerModules(), [](const auto& room) { return room->IsBuilt(); });
        int staff = 0;
        for (const Ref<GuildController>& guild : center.StaffController()->AvailableGuilds())
            staff += guild->CurrentTotal();
        const std::vector<int> wishes = Wishes(center);
        // Income times the game hours that pass in a sixtieth of an hour gives the cash of one
        // minute of play.
        float income = IncomeWithoutGuest(center), aMinute = income * CenterTimeController::GameHours(1 / 60.f);
        // Also covers an empty list: size() - 1 then wraps round to a huge index, fails the test
        // and yields 0. A wish of 600 at 120 a minute reads 5.0.
        auto minutes = [&](size_t nth) { return nth < wishes.size() ? float(wishes[nth]) / aMinute : 0; };
        // The arguments must keep the order of the heading that PlayUnseen prints.
        fmt::print("{}\t{:.0f}\t{:.0f}\t{}\t{:.1f}\t{:.1f}\t{:.1f}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\t{}\n",
                   minute, center.MoneyController()->Money().Value(), income, wishes.size(), minutes(0),
                   minutes(wishes.size() / 2), minutes(wishes.size() - 1), longestSaving,
                   center.PatientsFellowship()->PatientsAmount().Value(), center.PatientsFellowship()->PatientsCap(),
                   NeedsOf(*center.PatientsFellowship()), center.Cured().Value(), rooms, levels, bought, staff,
                   Game::GemsController->GemsLeft(), longestIdle, fmt::join(news, ", "));
        // Lets each line be read while the run goes on, even through a pipe.
        std::fflush(stdout);
        news.clear();
        bought = 0;
        // Starts from the wait still under way, not from zero, so one that spans two lines is told
        // in full: 50 seconds before this line and 30 after make 80 in the next.
        longestIdle = idle;
        longestSaving = saving;
    }

private:
    // Until the game is loaded anew.
    void Listen() {
        // The callbacks hold this diary. The subscriptions are its last members and so are
        // destroyed before the news they write to.
        outbreaks = Game::MessageBroker.Receive<OutbreakFinishedMessage>().Subscribe([this](const auto& message) {
            news.push_back(message.result == OutbreakState::PatientsWon ? "outbreak, lost" : "outbreak");
        });
        upgrades = Game::MessageBroker.Receive<FacilityUpgradeMessage>().Subscribe([this](const auto&) { bought++; });
        goals = Game::MessageBroker.Receive<RewardWasClaimed>().Subscribe([this](const RewardWasClaimed& claimed) {
            news.push_back(fmt::format("goal {}", claimed.rewardIndex + 1));
        });
    }

    CenterType last{};
    std::set<int32_t> begun;  // entities of rooms
    std::vector<std::string> news;
    int contractNum = 0;
    int levels = 0, bought = 0;         // of equipment; rooms come with some
    int idle = 0, longestIdle = 0;      // seconds in which there was nothing to buy, hire or claim
    int saving = 0, longestSaving = 0;  // and in which nothing was built or equipped
    Subscription outbreaks, upgrades, goals;
};

// Minutes until the next visit: those of a day are equally far apart, then he sleeps.
int PauseAfter(int visit, const Visits& visits) {
    constexpr int day = 24 * 60, night = 9 * 60;
    int away = day - visits.aDay * visits.minutes;
    // Three visits of 20 minutes leave 1380 minutes; less the night of 540, that is 420 for each
    // of the two gaps.
    int betweenTwo = visits.aDay > 1 ? (away - night) / (visits.aDay - 1) : 0;
    // The last pause of a day takes what remains, including what the division cut off, so that a
    // day adds up to 1440: 60 of play, 840 between and 540 of night. A single visit gets all the
    // time away.
    return visit % visits.aDay > 0 ? betweenTwo : away - betweenTwo * (visits.aDay - 1);
}

// False: nobody is in the hospital at its end.
bool PlayMinute(Diary& diary) {
    constexpr int framesASecond = 10;
    bool isInGame = false;
    for (int second = 0; second < 60 && !Loop::Quitting(); second++) {
        for (int i = 0; i < framesASecond; i++) Loop::Frame(1.0 / framesASecond);
        // Asked anew each second, so the result tells of the last one only. Quitting is tested
        // first, before the game's state is touched.
        isInGame = !Loop::Quitting() && Game::CurrentCenter && Game::GameInstanceController->IsInGame();
        if (isInGame) diary.Look(*Game::CurrentCenter);
    }
    return isInGame;
}

}  // namespace

// What each wish costs is told in minutes of income: `cheapest`, `median` and `dearest`.
void PlayUnseen(int minutes, const Visits& visits) {
    fmt::print(
        "minute\tcash\tincome\twishes\tcheapest\tmedian\tdearest\tsaving\tpatients\tbeds\tneeds\tcured\t"
        "rooms\tlevels\tbought\tstaff\tgems\twait\twhat\n");
    Diary diary;
    bool wasInGame = false;
    int visit = 1, stayed = 0;
    for (int minute = 1; minute <= minutes && !Loop::Quitting(); minute++) {
        bool isInGame = PlayMinute(diary);
        wasInGame = wasInGame || isInGame;
        // The count of minutes stayed moves only when there are visits; without them each minute
        // in the hospital gets its line.
        bool leaves = visits.aDay > 0 && ++stayed == visits.minutes;
        if (isInGame && (leaves || visits.aDay == 0)) diary.Print(minute, *Game::CurrentCenter);
        if (!leaves) continue;
        int away = PauseAfter(visit++, visits);
        Loop::Turn(away * 60, away * 60);  // the machine sleeps
        // Time away counts toward the total as well: a visit that ends at minute 20 with a pause
        // of 420 goes on at minute 441.
        minute += away;
        stayed = 0;
    }
    if (!wasInGame) throw Error("Nobody ever got into the hospital. What kept them out is in the log.");
}
