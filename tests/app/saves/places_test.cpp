/*
 * Guards the order of lists whose entries are known to saves by position: equipment in rooms,
 * quests in contracts and contracts in hospitals. `PlacesIn` turns an asset into one line of
 * words, and the test compares today's lines with those kept in `places.txt`. Entries may be added
 * at the end, removed or replaced, but one that turns up at another place fails the test.
 */
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <sstream>

#include "engine/system/files.h"
#include "modules/module_components.h"
#include "progression/contracts.h"
#include "stage/engine_test.h"
#include "stage/test_content.h"
#include "start/all_types.h"

namespace {

std::string WhatItAsks(const Quest& quest) {
    std::string kind = TypeName(typeid(quest));
    if (auto room = dynamic_cast<const BuildModuleQuest*>(&quest)) return fmt::format("{}:{}", kind, room->module);
    if (auto piece = dynamic_cast<const FacilityQuest*>(&quest)) return fmt::format("{}:{}", kind, piece->facility);
    return kind;
}

// What stands in lists that saves know by their places: "Kitchen Kitchen_Plita Kitchen_Ogorod Kitchen_Stocks".
std::string PlacesIn(const std::string& name) {
    // The line begins with the asset's own name, so an asset without such lists gives back just
    // that name, and the test leaves it out of the file.
    std::string places = name;
    Ref<Asset> asset = Content::Find(name);
    if (auto contract = As<Contract>(asset))
        for (const Ref<Quest>& quest : contract->quests) places += " " + WhatItAsks(*quest);
    auto blueprint = As<EntityBuilder>(asset);
    if (!blueprint) return places;
    if (auto room = As<FacilitiesSettings>(blueprint->GetComponent(FacilitiesSettings::ClassAlias)))
        for (const FacilityInfo& piece : room->facilities) places += fmt::format(" {}", piece.facilityType);
    if (auto town = As<ContractsSettingsComponent>(blueprint->GetComponent(ContractsSettingsComponent::ClassAlias)))
        for (const auto& contract : town->contracts) places += " " + contract.Config()->Name();
    return places;
}

std::vector<std::string> Words(const std::string& line) {
    std::istringstream words(line);
    return {std::istream_iterator<std::string>(words), {}};
}

// Whoever takes something away, or puts another in its place, does so on purpose.
bool HasMoved(const std::vector<std::string>& had, const std::vector<std::string>& has, size_t place) {
    if (place < has.size() && has[place] == had[place]) return false;
    // Looks for the old entry at a place where it did not stand before. If "Kitchen A B" becomes
    // "Kitchen A C B", B is now at 3 and has moved. If it becomes "Kitchen A C", B is nowhere,
    // which counts as replaced. A second A that was at its place before is no move either.
    for (size_t i = 1; i < has.size(); i++)
        if (has[i] == had[place] && (i >= had.size() || had[i] != has[i])) return true;
    return false;
}

}  // namespace

using PlacesTest = EngineTest;

TEST_F(PlacesTest, NewEquipmentAndNewQuestsStandBehindTheOld) {
    RegisterAllTypes();
    Content::SetFolders({});
    std::filesystem::path list = TestsFolder() / "app/saves/places.txt";
    // Any value will do, even an empty one. The list is written first and then read back below, so
    // in such a run it is compared with itself.
    if (std::getenv("WARDKEEPER_KEEP_PLACES")) {  // tools/keep_games: a release goes out
        std::string all;
        for (const std::string& name : Content::Names())
            if (std::string places = PlacesIn(name); places != name) all += places + "\n";
        WriteFile(list, all);
    }
    const std::string all = ReadFile(list);
    std::istringstream lines(all);
    std::string moved;
    for (std::string line; std::getline(lines, line);) {
        std::vector<std::string> had = Words(line), has = Words(PlacesIn(had[0]));
        // What stood beside it then is no new name for it: there are kitchens of other hospitals.
        auto isOther = [&](const RenamedBlueprints::Blueprint& now) {
            // The line break before and the space behind make this match a whole first word:
            // "Kitchen" is not found in "Center2Kitchen".
            return all.find(fmt::format("\n{} ", Content::NameOf(now.ID()))) != all.npos;
        };
        // `all_of` is also true for an empty list, so a name that is gone and has no successor
        // fails here as well.
        if (!Content::Has(had[0]) && std::ranges::all_of(RenamedBlueprints::NamesNow(NameHash(had[0])), isOther))
            ADD_FAILURE() << "Players' games look for " << had[0]
                          << ", which is gone. If it has another name now, RenamedBlueprints.json must tell.";
        for (size_t place = 1; place < had.size(); place++)
            if (HasMoved(had, has, place)) moved += fmt::format("\n  {}: {}, number {}", had[0], had[place], place);
    }
    if (!moved.empty())
        ADD_FAILURE() << "Players' games know each by its place: a new one goes to the end. These have moved:" << moved;
}
