/*
 * Chooses the header template for a pass screen by the kind of pass and the place it is meant for.
 * While a pass is active, the loader asks for the header of the current kind and shows it.
 */
#include "store_screens/battle_pass_config.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "engine/base/log.h"
#include "engine/flow/task.h"

Address<Template> BattlePassUIConfig::GetHeader(BattlePassComponentType of, SkinableBattlePassType type) const {
    auto skin = std::ranges::find(skins, type, &BattlePassSkin::Type);
    if (skin == skins.end()) {
        Log::Error("No skin found for {}", type);
        return {};
    }
    switch (of) {
        case BattlePassComponentType::Track: return skin->BattlePassTrackHeader;
        case BattlePassComponentType::Offer: return skin->BattlePassOfferHeader;
        case BattlePassComponentType::Info: return skin->BattlePassInfoHeader;
    }
    return {};
}

void BattlePassComponentLoader::OnShow(const UiContext&, TransitionMode) {
    const auto& pass = Game::GameInstanceController->BattlePass();
    if (!pass->IsActive()) return;
    Address<Template> header = battlePassUIConfig->GetHeader(type, pass->CurrentEventType().Value());
    // An empty name means there is no such header, and the place stays empty.
    if (!header.name.empty()) ShowVisual(header, {}).Forget();
}
