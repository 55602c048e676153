/*
 * Draws one look of the staff in several panels, which all take the same SkinShowContext: the pass
 * itself, the description, the button to wear it, the rarity and the place where it can be found.
 * What depends on the status is redrawn through subscriptions to the look's StatusProperty(); the
 * rest is set once on show. Colours come from SkinsUiConfig, grey or not as the context says. Only
 * the pass accepts a context without a look; the other panels read it at once.
 */
#include "store_screens/skin_panel.h"

#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/skins.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "events/event_controller.h"
#include "events/event_helper.h"
#include "store_screens/skins_ui_config.h"
#include "ui/standing_model.h"
#include "world/center_controller.h"

void SkinPanel::OnShow(const SkinShowContext& context) {
    skin = context.skin;
    Owner().SetActive(bool(skin));
    // Must come before anything else: IsColored() and the lines below read the look without asking
    // whether there is one.
    if (!skin) return;
    const StaffSkinConfig& config = skin->Config();
    titleText->text = config.title.Localize();
    occupationText->text = SkinsUiConfig::GetOccupationInfo(config.AgentType()).occupation.Localize();
    if (stand) {
        // The person is fitted to the height of the stand's parent. The look needs at least one
        // entry in its sources here, as the first is taken unasked.
        float height = Rect::Of(*stand->Parent())->Size().y;
        LetStand(*Content::Get<Template>(config.sources.front().name), *stand, height, Portion::Whole);
    } else {
        picture.LoadImmediate(config.picture);
    }
    // The context is captured by value, since the reference ends with this call while the
    // subscription goes on. Nothing else here draws the status, so the first drawing comes from
    // this subscription too.
    untilPurge += skin->StatusProperty().Subscribe([this, context] { ShowStatus(context); });
}

void SkinPanel::ShowStatus(const SkinShowContext& context) {
    bool isColored = context.IsColored(), isForced = context.forceColoredMode;
    SkinRarityInfo look = SkinsUiConfig::LookOf(*skin, isColored);
    bgPicture->sprite = look.cardBg;
    ground->color = look.gradientColor;
    filter->mode = isColored ? EffectMode::None : EffectMode::Grayscale;
    statusBgPicture->color = look.statusBgColor;
    // Lock and tick need a field behind them, a look that is merely unlocked does not. With forced
    // colours the field stays away even if the look is locked.
    statusBgPicture->Owner().SetActive(!isForced && skin->Status() != StaffSkinStatus::Unlocked);
    lockerPicture->Owner().SetActive(skin->IsLocked());
    dressedCheckmark->Owner().SetActive(skin->IsDressed());
    titleText->color = look.primaryTextColor;
    // Small passes have neither of the two, so each is checked.
    for (const Weak<SceneObject>& festive : {shiny, particles})
        if (festive) festive->SetActive(isColored);
}

void SkinPanel::OnHide(TransitionMode) {
    skin = nullptr;
    picture.Purge();
}

// ---- one look in detail

void SkinDescriptionPanel::OnShow(const SkinShowContext& context) {
    const StaffSkinConfig& config = context.skin->Config();
    descriptionText->text = config.description.Localize();
    // This one field stands for the whole group: if it is set, icon, text and rays must be set as
    // well. Without it the description also keeps its own colour.
    if (!occupationBg) return;
    const OccupationInfo& who = SkinsUiConfig::GetOccupationInfo(config.AgentType());
    SkinRarityInfo look = SkinsUiConfig::LookOf(*context.skin, context.IsColored());
    descriptionText->color = look.primaryTextColor;
    occupationIcon->sprite = who.icon;
    occupationText->text = who.occupation.Localize();
    occupationBg->color = look.occupationBgColor;
    rays->color = look.occupationBgColor;
}

void SkinModePanel::OnShow(const SkinShowContext& context) {
    constexpr float betweenTaps = 1;  // seconds
    Ref<StaffSkinInstance> skin = context.skin;
    // Each click does the opposite of the present state, so a quick double tap would dress and
    // undress at once.
    untilPurge += button->OnClick().Throttle(betweenTaps).Subscribe([skin] {
        Ref<SkinsMechanicController> looks = ControllerOfGame<SkinsMechanicController>();
        skin->IsDressed() ? looks->UndressSkin(skin->SkinId()) : looks->DressSkin(skin->SkinId());
    });
    untilPurge += skin->StatusProperty().Subscribe([this](StaffSkinStatus status) {
        bool isDressed = status == StaffSkinStatus::Dressed;
        // The button appears as soon as the look is found, without the panel being shown again.
        button->Owner().SetActive(status != StaffSkinStatus::Locked);
        buttonText->text = (isDressed ? undress : dress).Localize();
        buttonPicture->sprite = isDressed ? undressSprite : dressSprite;
    });
}

void SkinRarityPanel::OnShow(const SkinShowContext& context) {
    const SkinRarityInfo& look = SkinsUiConfig::GetRarityInfo(context.skin->Rarity());
    icon->sprite = look.icon;
    rarityText->text = look.title.Localize();
}

void SkinRestrictionPanel::OnShow(const SkinShowContext& context) {
    CenterType restriction = context.skin->Config().restriction;
    // A look already found needs no hint, even if it is bound to a hospital or an event.
    bool isShown = context.skin->IsLocked() && context.skin->IsRestricted();
    Owner().SetActive(isShown);
    if (!isShown) return;
    if (CenterExtensions::IsEvent(restriction)) {
        restrictionLabel->text = rewardIn.Localize();
        Weak<BaseEventController> event = EventHelper::GetEventController(restriction);
        restrictionText->text = event ? event->Name() : "";
    } else {
        restrictionLabel->text = availableFrom.Localize();
        // Relies on hospitals being numbered in the order they are reached: a look bound to number
        // 3 names number 2. If there is no controller for it, the text stays empty.
        Weak<CenterController> before = Game::GetCenter(CenterType(int(restriction) - 1));
        restrictionText->text = before ? before->Settings().title.Localize() : "";
    }
}
