/*
 * Builds the worlds of one game and moves them to and from a save. The constructor puts a fresh
 * world in every place, and loading swaps in those that were read, so a world that an older save
 * lacks is still there, only new. SaveBinary and LoadBinary must agree on the layout: nine worlds
 * without a count, then a count and the rest.
 */
#include "app/cycle/game_state.h"

#include <algorithm>
#include <span>

#include "app/saves/versions.h"
#include "world/center_type.h"

// General and eight hospitals are in every save. Those that came later follow with their number: older games lack them.
constexpr size_t always = 9;

GameState::GameState() {
    dimensions.push_back(Make<Dimension>(DimensionName::General));
    for (const EnumMember& center : MembersOf(CenterType{}))
        dimensions.push_back(Make<Dimension>(DimensionName(center.value)));
    dimensions.push_back(Make<Dimension>(DimensionName::GameTemp));
}

void GameState::SaveBinary(BinaryWriter& writer) const {
    std::span saved(dimensions.begin(), dimensions.size() - 1);
    for (const Ref<Dimension>& dimension : saved.first(always)) writer.Write(dimension);
    writer.Write(int32_t(saved.size() - always));
    for (const Ref<Dimension>& dimension : saved.subspan(always)) writer.Write(dimension);
}

void GameState::LoadBinary(BinaryReader& reader) {
    auto read = [&] {
        auto dimension = reader.Read<Ref<Dimension>>();
        // Matched by name, so a save may hold its worlds in another order than this list.
        auto place = std::ranges::find(dimensions, dimension->DimensionName(), &Dimension::DimensionName);
        if (place == dimensions.end())
            throw SerializationError("This game has no place for {}.", dimension->DimensionName());
        *place = dimension;
    };
    // Saves before Camel hold eight worlds here, not nine, and those before Whole end without a
    // count.
    for (size_t i = reader.context.version < ProjectVersion::Camel ? 1 : 0; i < always; i++) read();
    if (reader.context.version < ProjectVersion::Whole) return;
    for (int32_t more = reader.ReadCount(); more > 0; more--) read();
}

Ref<Dimension> GameState::Get(DimensionName name) const {
    for (const Ref<Dimension>& dimension : dimensions)
        if (dimension->DimensionName() == name) return dimension;
    return nullptr;
}
