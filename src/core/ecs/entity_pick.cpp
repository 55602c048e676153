/*
 * Saves and loads a pick as its kind, followed by the one field which that kind needs, if any.
 * `WithField` chooses the field for both directions, so they agree on the layout. The kind must be
 * read first, as it decides what follows.
 */
#include "core/ecs/entity_pick.h"

namespace {

// Calls for the one field that is saved with the kind.
template <class Pick, class Call>
void WithField(Pick& pick, Call&& call) {
    switch (pick.pickType) {
        case PickType::None:
        case PickType::Context: return;
        case PickType::Reference: return call(pick.refContext);
        case PickType::Specific: return call(IfExists(pick.specific));
        case PickType::EntityId: return call(pick.entityId);
        case PickType::Strategy: break;
    }
    // Reached by `Strategy`, and by a loaded number that is no known kind.
    throw SerializationError("A pick by {} can't be saved.", pick.pickType);
}

}  // namespace

void EntityPick::SaveBinary(BinaryWriter& writer) const {
    writer.Write(pickType);
    WithField(*this, [&](const auto& field) { writer.Write(field); });
}

void EntityPick::LoadBinary(BinaryReader& reader) {
    *this = {};
    reader.Read(pickType);
    WithField(*this, [&](auto&& field) { reader.Read(field); });
}
