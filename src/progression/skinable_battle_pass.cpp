#include "progression/skinable_battle_pass.h"

namespace Utilities {

void SkinableBattlePassStatus::SaveBinary(BinaryWriter& writer) const {
    writer.Write(currentEventType);
    if (currentEventType.Value() != SkinableBattlePassType::None)
        writer.Write(simpleBattlepass, vipBattlepass, *timer, hasPremium, lastSeen);
}

void SkinableBattlePassStatus::LoadBinary(BinaryReader& reader) {
    reader.Read(currentEventType);
    if (currentEventType.Value() == SkinableBattlePassType::None) return;
    reader.Read(simpleBattlepass, vipBattlepass, *timer, hasPremium, lastSeen);
    if (!simpleBattlepass || !vipBattlepass) currentEventType = SkinableBattlePassType::None;  // a track is gone
}

void SkinableBattlePassController::OnCreate() {
    settings = Entity()->GetBlueprintComponent<SkinableBattlePassSettings>();
    if (!settings) throw Error("'{}' needs SkinableBattlePassSettings.", Entity()->Blueprint().Config()->Name());
    status = Entity()->GetOrAddComponent<SkinableBattlePassStatus>();
}

void SkinableBattlePassController::AddPoints(int points, bool silent) {
    int before = Points().Value(), step = Simple()->GetCurrentRewardIndex();
    int added = std::min(points, Simple()->LastThreshold() - before);
    if (added <= 0) return;
    Simple()->AddPoints(added);
    if (HasPremium().Value()) Vip()->AddPoints(added);
    if (!silent) progressChanged.Publish({Points().Value(), Simple()->GetCurrentRewardIndex(), before, step});
}

}  // namespace Utilities
