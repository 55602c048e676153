#pragma once
#include "core/serialization/encoding.h"
#include "core/serialization/type_utilities.h"
#include "core/shell.h"
#include "engine/base/type_name.h"

// The library's own records: quests, passes, items. They lie inside the game's save, each known by an int32.
namespace Utilities {

// In every player's file: never changed, and never given again.
ENUM(ClassID, SerializationContext = -900, Entity = -899, BattlePassController = -898, BattlePassStatus = -897,
     IntQuestController = -896, IntQuestCommonStatus = -895, BigNumberQuestController = -894,
     BigNumberQuestCommonStatus = -893, QuestsController = -892, QuestsStatus = -891, PeriodicQuestsController = -890,
     PeriodicQuestsStatus = -889, CurrencyItemController = -888, BattlePassPointsItemController = -887,
     ItemContainerController = -886, InAppReviewController = -885, InAppReviewStatus = -884,
     MorlowInAppReviewStatus = -883, ListIntQuestController = -882, ListIntQuestCommonStatus = -881,
     CardItemController = -880, SkinableBattlePassController = -879, SkinableBattlePassStatus = -878,
     SkinablePassPointsItemController = -877, SkinItemController = -876, ConcreteCardItemController = -875,
     TimeSkipItemController = -874);

// Writes its own fields, see SAVED. A field of type `Ref<T>` holds any registered class that is a T.
class ISerializable {
public:
    virtual void SaveBinary(BinaryWriter& writer) const = 0;
    virtual void LoadBinary(BinaryReader& reader) = 0;

protected:
    ~ISerializable() = default;
};

namespace Serializer {
ClassTable<ClassID>& Classes();
void Serialize(const ISerializable& object, BinaryWriter& writer);
Ref<Object> CreateInstance(ClassID id, std::string_view wanted);

template <class T>
Ref<T> CreateInstance(ClassID id) {
    return CastTo<T>(CreateInstance(id, TypeName<T>()));
}

template <class T>
Ref<T> Deserialize(BinaryReader& reader) {
    Ref<T> object = CreateInstance<T>(reader.Read<ClassID>());
    reader.Load(*object);
    return object;
}

template <class T>
Ref<T> Copy(const T& source) {
    BinaryWriter writer({SerializationIntention::Clone, Shell::Version()});
    Serialize(source, writer);
    BinaryReader reader(writer.bytes, writer.context);
    return Deserialize<T>(reader);
}

// Of every class that is a T.
template <class T>
std::vector<ClassID> GetIDsOfType() {
    std::vector<ClassID> ids;
    for (const auto& [id, known] : Classes())
        if (As<T>(known.create())) ids.push_back(id);
    return ids;
}
}  // namespace Serializer
}  // namespace Utilities

template <std::derived_from<Utilities::ISerializable> T>
struct Encoding<Ref<T>> {
    static void Write(BinaryWriter& writer, const Ref<T>& object) { Utilities::Serializer::Serialize(*object, writer); }
    static void Read(BinaryReader& reader, Ref<T>& object) { object = Utilities::Serializer::Deserialize<T>(reader); }
};
