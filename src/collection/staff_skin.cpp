/*
 * Derives the wearer of a look from its number and tells whether its center is still to be
 * reached.
 */
#include "collection/staff_skin.h"

#include "app/game.h"
#include "world/center_controller.h"

AgentType StaffSkinExtensions::GetAgentType(StaffSkin skin) {
    using enum AgentType;
    if (skin == StaffSkin::Default) throw Error("StaffSkin не должен быть StaffSkin.Default");
    static constexpr AgentType types[] = {Orderly, Scientist, Janitor, Builder, Cook, Therapist, Psych, Mentor};
    // The hundreds give the index: 110 becomes 0, an orderly, and 810 becomes 7, a mentor.
    return types[std::clamp(int(skin) / 100 - 1, 0, 7)];
}

bool StaffSkinInstance::IsRestricted() const {
    if (Rarity() != StaffSkinRarity::Progress) return false;
    // A center that isn't regular never counts as reached.
    if (!CenterExtensions::IsRegular(config->restriction)) return true;
    Weak<CenterController> center = Game::GetCenter(config->restriction);
    return !center || center->Status() < CenterStatus::Active;
}
