/*
 * Presents a card through several panels: its face, rarity tag, description and the rays behind
 * it, all fed by a CardShowContext. CardPanel chooses colours and lock from the state of the card,
 * then shows either a standing worker or a flat picture, and keeps a transport status up to date
 * on a timer. SetLevelData and SetTier change what is displayed without touching the card.
 * CardPanel accepts a context without a card; the other panels need one.
 */
#include "store_screens/card_panel.h"

#include "app/app.h"
#include "app/cycle/controller_of_game.h"
#include "app/game.h"
#include "collection/special_worker_cards.h"
#include "core/ecs/entity_builder.h"
#include "core/ecs/world_object_source.h"
#include "core/localization/common_localization_keys.h"
#include "economy/cash_transport.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "modules/ui_helper.h"
#include "ui/progress_bars.h"
#include "ui/standing_model.h"
#include "world/center_controller.h"

namespace {
// The worker that the card brings, or none.
Ref<Template> BodyOf(const Card& card) {
    auto* worker = dynamic_cast<const ISpecialWorkerCard*>(&card);
    // Each step yields null when the one before found nothing, so a card that is no worker, or a
    // worker without a template, ends as null and gets its flat picture.
    auto blueprint = worker ? Content::Get<EntityBuilder>(Content::NameOf(worker->ConfigId())) : nullptr;
    auto body = blueprint ? As<TemplateComponent>(blueprint->GetComponent(TemplateComponent::ClassAlias)) : nullptr;
    return body ? body->worldObject : nullptr;
}

// What keeps a worker from carrying cash, or for how long he still does. Empty for one who could go.
std::string TransportationStatus(const Card& card) {
    auto* worker = dynamic_cast<const ISpecialWorkerCard*>(&card);
    if (!worker || !Game::CurrentCenter) return "";
    const CashTransportMechanic& mechanic = *ControllerOfGame<CashTransportMechanic>();
    // A trip under way shows its remaining time. One that awaits its claim goes on to the status
    // below.
    if (Ref<CashTransportationData> trip = mechanic.TransportationOf(card.CardId()); trip && !trip->awaitingForClaim)
        return CommonLocalizationKeys::TwoSectionsTime(trip->arriveTime - App::Time(), false, true);
    switch (mechanic.Status(*worker)) {
        case TransporterStatus::NotPresentInCenter: return LocalizableText("{cards_screen.not_here}").Localize();
        case TransporterStatus::HasMoreImportantTaskToDo: return LocalizableText("{cards_screen.busy}").Localize();
        case TransporterStatus::TransportingToThisCenter:
            return LocalizableText("{cards_screen.on_the_way_here}").Localize();
        case TransporterStatus::TransportingToAnotherCenter:
            return LocalizableText("{cards_screen.on_the_way}").Localize();
        default: return "";
    }
}
}  // namespace

void CardPanel::OnShow(const CardShowContext& context) {
    card = context.card;
    Owner().SetActive(bool(card));
    if (!card) return;
    // A locked card with forceColoredMode is coloured and has no lock. Without it the card is
    // grey, and if it is restricted too, the lock takes the place of the level.
    bool isColored = card->IsUnlocked() || context.forceColoredMode;
    bool isRestricted = card->IsRestrictedAndNotUnlocked() && !context.forceColoredMode;
    const RarityInfo& look = CollectorUiConfig::LookOf(*card, context.forceColoredMode);
    titleText->text = card->Config().title.Localize();
    bgPicture->sprite = look.cardBg;
    levelBgPicture->color = look.levelBgColor;
    progressPicture->color = look.gradientColor;
    filter->mode = isColored ? EffectMode::None : EffectMode::Grayscale;
    lockerPicture->SetActive(isRestricted);
    levelGroup->SetActive(!isRestricted);
    restrictionText->SetEnabled(isRestricted);
    if (auto center = isRestricted ? Game::GetCenter(card->Config().restriction) : nullptr)
        restrictionText->text =
            LocalizableText("{cards_screen.opens_in}").Localize({{"[center]", center->Settings().title.Localize()}});
    SetLevelData(card->LevelData());
    ShowPicture();
    // `isWanted` is copied because the timer below calls this when `context` may be gone; the card
    // is read from the member.
    auto showTrip = [this, isWanted = context.showTransportation] {
        transportationStatusText->text = isWanted ? TransportationStatus(*card) : "";
        transportationBg->SetActive(!transportationStatusText->text.empty());
    };
    showTrip();
    // The timer starts only if there is a status at first; a card with none is not checked again
    // until the next OnShow.
    if (!transportationStatusText->text.empty()) untilPurge += Every(1, showTrip);  // his time runs
}

void CardPanel::ShowPicture() {
    Ref<Template> body = BodyOf(*card);
    portrait->Parent()->SetActive(bool(body));
    shadow->SetActive(!body);
    picture.Purge();
    if (!body) picture.LoadImmediate(card->Config().picture);
    // `standing` survives OnHide, so a panel that gets the same worker again keeps the model it
    // has.
    if (!body || body == standing) return;
    standing = body;
    LetStand(*body, *portrait, Rect::Of(*portrait->Parent())->Size().y, Portion::HeadAndShoulders);
}

void CardPanel::SetLevelData(const LevelData& level) {
    levelText->text = fmt::format("{}", level.level);
    SetTier(float(level.tier), level.threshold);
}

void CardPanel::SetTier(float tier, int threshold) {
    // The tier can be fractional while the bar moves: 3.6 of 10 reads 4/10, with the bar at 0.36.
    currentTierText->text = fmt::format("{:.0f}", tier);
    thresholdText->text = fmt::format("/{}", threshold);
    progressBar->SetValue(tier / float(threshold));
}

void CardPanel::OnHide(TransitionMode) {
    card = nullptr;
    picture.Purge();
}

void CardRarityPanel::OnShow(const CardShowContext& context) {
    // Goes by rarity alone, so neither a lock nor forceColoredMode changes the colour here.
    const RarityInfo& look = CollectorUiConfig::GetRarityInfo(context.card->Rarity());
    icon->color = look.gradientColor;
    rarityText->text = look.title.Localize();
}

std::string EffectAt(const Card& card, int level) {
    auto stats = card.StatsAt(level);
    Tokens tokens;
    // One stat fills [amount]; two fill [amount1] and [amount2], so the effect text must use the
    // tokens that fit the number of stats.
    for (size_t i = 0; i < stats.size(); i++)
        tokens.push_back(
            {stats.size() > 1 ? fmt::format("[amount{}]", i + 1) : "[amount]", "<b>" + stats[i].text + "</b>"});
    return card.Config().effect.Localize(tokens);
}

void CardDescriptionPanel::OnShow(const CardShowContext& context) {
    const Card& card = *context.card;
    levelText->text = level.Localize({{"[amount]", fmt::format("{}", card.Level())}});
    descriptionText->text = card.Config().description.Localize();
    effectText->Owner().Parent()->SetActive(card.IsUnlocked());
    effectText->text = EffectAt(card, card.Level());
    nextEffectText->text = EffectAt(card, card.Level() + 1);
    const LevelData& data = card.LevelData();
    // Counts what is left of the present level: 3 of 10 leaves 7.
    missingText->text = missing.Localize({{"[amount]", fmt::format("{}", data.threshold - data.tier)}});
    // One icon serves both effects. It comes from the first stat, so the list must not be empty.
    Ref<Sprite> icon = UiHelper::StatIcon(card.StatsToDisplay().front().stat);
    effectPicture->sprite = nextEffectPicture->sprite = icon;
}

void CardEffectPanel::OnShow(const CardShowContext& context) {
    // LookOf gets the same arguments as in CardPanel, so the rays match the progress picture of
    // the card.
    rays->color = CollectorUiConfig::LookOf(*context.card, context.forceColoredMode).gradientColor;
}
