/*
 * Tells the player what the center earned or lost during an absence and hands it over when he
 * continues. Showing the screen picks the event panel or the managers' offer, then Refresh updates
 * the offline values and fills in cash, supplies, cured patients and time away. The cash panel
 * works on the same offline controller, whose income an ad or gems can increase. Continue has the
 * controller add the result, marks the session as in game, hides the screen and queues the game
 * view.
 */
#include "screens/welcome_back.h"

#include "app/cycle/game_instance.h"
#include "app/cycle/game_view_mode.h"
#include "app/game.h"
#include "core/localization/common_localization_keys.h"
#include "economy/managers.h"
#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "events/event_1.h"
#include "events/event_helper.h"
#include "events/event_screen_data.h"
#include "screens/ads_button.h"
#include "screens/game_view.h"
#include "screens/resource_buttons.h"
#include "ui/audio.h"
#include "ui/rich_text.h"
#include "world/center_controller.h"
#include "world/center_offline.h"

// ---- the cash

void AboutTimePanel::OnShow(const Ref<BaseOfflineController>& controller) {
    offlineController = controller;
    // The question is put together when it is asked, not when the panel opens, so its amounts
    // follow an increase made in between. With nothing to gain in cash it asks about avoiding the
    // loss instead.
    gemsButton->question = [this] {
        double more = offlineController->IncomeForGems();
        GemsQuestion asked = more > 0 ? GemsQuestion::ForCash(more) : GemsQuestion::For(avoid.Localize());
        asked.details = instead.Localize({{"[amount]", offlineIncomeText->text}});
        return asked;
    };
    untilPurge += gemsButton->OnClick().Subscribe([this] {
        // A refused increase leaves the sound and the texts as they were.
        if (!offlineController->IncreaseForGems()) return;
        Audio::Instance()->PlaySound(SoundType::Income);
        SetValues();
    });
    SetValues();
}

void AboutTimePanel::OnHide(TransitionMode) {
    // OnFinish and OnFail take a null controller as the sign that the panel has been hidden, and
    // then do nothing.
    offlineController = nullptr;
    adsButton->Hide();
    gemsButton->Hide();
}

void AboutTimePanel::SetValues() {
    bool canIncrease = offlineController->CanIncrease();  // nobody pays for three times nothing
    adsButton->SetBlocked(!canIncrease);
    gemsButton->SetBlocked(!canIncrease);
    // The ad button is shown again only while an increase is possible; otherwise it just stays
    // blocked. The gems button gets its price either way.
    if (canIncrease) adsButton->Show(Ref<IAdAction>(this));
    gemsButton->Show(offlineController->X3IncomeCost());

    double income = offlineController->EffectiveOfflineIncome();
    bool isLoss = income < 0;
    Color color = isLoss ? negativeColor : positiveColor;
    std::string marked = "<b>" + TextFormat::ColorTag(color);
    // Only an income of exactly zero within the first minute counts as too short: 40 seconds with
    // no income do, while 40 seconds with a loss take the negative text.
    bool isShort = income == 0 && offlineController->EarningInterval() < std::chrono::minutes(1);
    const LocalizableText& balance = isShort ? tooShort : isLoss ? negativeBalance : positiveBalance;
    whileYouAwayText->text = TextFormat::FormatStyle(balance.Localize(), marked, "</color></b>");
    offlineIncomeText->text = (income > 0 ? "+" : "") + Grouped(income);
    offlineIncomeText->color = color;
    callToActionText->text = canIncrease ? (isLoss ? callToActionNegative : callToActionPositive).Localize() : "";
    adsButtonText->text = (isLoss ? avoid : duplicate).Localize();
    gemsButtonText->text = (isLoss ? avoid : triplicate).Localize();
}

void AboutTimePanel::OnFinish() {
    if (!offlineController) return;
    offlineController->IncreaseForAds();
    Audio::Instance()->PlaySound(SoundType::Income);
    SetValues();
}

void AboutTimePanel::OnFail() {
    if (offlineController) SetValues();  // an `AdsButton` that is shown anew says "Watch"
}

// ---- the managers

void WelcomeOfferPanel::OnShow(const UiContext&, TransitionMode) {
    bool isComplete = Game::IdleManagersController->HasAllManagers() && Game::MasterOfCoins->HasAllManagers();
    storeButton->SetActive(!isComplete);
    titleText->text = (isComplete ? finalTitle : offerTitle).Localize();
    offerText->text = (isComplete ? finalState : offerState).Localize();
}

// ---- the screen

void WelcomeBackScreen::OnShow(const UiContext&, TransitionMode) {
    // Reset on each showing, since Continue leaves it set and would otherwise ignore the button
    // the next time.
    isOver = false;
    moneyPanel->Show();
    gemsPanel->Show();
    untilPurge += continueButton->OnClick().Subscribe([this] { Continue(); });
    auto isStore = [](const Ref<UIElement>& element) { return element->UiElementType() == ::UiElementType::Store; };
    // Managers may have been bought in the store, which changes both the income and the offer, so
    // its closing refreshes the screen.
    untilPurge += UiManager::Instance()->OnAfterHide().Filter(isStore).Subscribe([this] { Refresh(); });
    untilPurge += Game::MessageBroker.Receive<WeGotTheWheelMessage>().Subscribe([this] { Refresh(); });
    if (Weak<BaseEventController> event = EventHelper::GetEventController(Game::CurrentCenter->CenterType())) {
        eventPanel->Show(EventScreenData(*event));
        welcomeOfferPanel->Hide();
    } else {
        eventPanel->Hide();
        welcomeOfferPanel->Show();
    }
    Refresh();
}

void WelcomeBackScreen::OnHide(TransitionMode) {
    aboutTimePanel->Hide();
    eventPanel->Hide();  // its countdown asks the event, which may go
    moneyPanel->Hide();
    gemsPanel->Hide();
}

void WelcomeBackScreen::Refresh() {
    const Ref<BaseOfflineController>& controller = Game::CurrentCenter->OfflineController();
    // Has to come first: the panel, the supplies and the points below all read what the controller
    // holds.
    controller->UpdateOfflineValues();
    aboutTimePanel->Show(controller);
    // Showing the offer again makes it recount the managers. The check keeps it hidden while the
    // event panel has its place.
    if (welcomeOfferPanel->IsShowing()) welcomeOfferPanel->Show();
    ShowSupplies();
    int points = controller->CuredTotalPoints();
    curedText->text = cured.Localize({{"[amount]", (points > 0 ? "+" : "") + Grouped(points)}});

    auto away = std::chrono::floor<std::chrono::minutes>(controller->EarningInterval());  // nobody asks for the seconds
    // Compares whole minutes with the limit in seconds. With a limit of 2 hours, or 7200 seconds,
    // an absence of 2:00:40 is floored to 2:00 and still counts as paid; 2:01:00 does not. Past
    // the limit the alarm appears and the limit is coloured as well.
    bool isPaid = away <= Seconds(controller->OfflineHoursLimit() * 3600);
    awayAlarm->SetActive(!isPaid);
    // An absence under one minute is floored to zero, and the whole row is hidden.
    awayTimeText->Owner().Parent()->SetActive(away > TimeSpan());
    auto marked = [this](const std::string& time) { return TextFormat::ColorTag(awayColor) + time + "</color>"; };
    std::string limit = controller->DisplayedOfflineLimit();
    awayTimeText->text =
        (isPaid ? awayInTimeDescription : awayDescription)
            .Localize({{"[awayTime]", marked(CommonLocalizationKeys::TwoSectionsTime(away, false, true))},
                       {"[timeLimit]", isPaid ? limit : marked(limit)}});
}

// Where patients have fetched energy and water meanwhile.
void WelcomeBackScreen::ShowSupplies() {
    // Null for any other kind of offline controller; both amounts are then 0 and their rows are
    // hidden.
    auto labor = As<RustyWastelandsOfflineController>(Game::CurrentCenter->OfflineController());
    auto show = [](Label& text, int amount) {
        text.Owner().Parent()->SetActive(amount > 0);
        text.text = "+" + Grouped(amount);
    };
    show(*energyText, labor ? labor->OfflineEnergy() : 0);
    show(*waterText, labor ? labor->OfflineWater() : 0);
}

void WelcomeBackScreen::Continue() {
    // The first call sets the flag and goes on; a second tap finds it set and returns, so the
    // income is not added twice.
    if (std::exchange(isOver, true)) return;
    double amount = Game::CurrentCenter->OfflineController()->AddIncomeAndCured();
    if (amount > 0) uiEffectInfo.Show(ToInt(amount));
    Audio::Instance()->PlaySound(amount > 0 ? SoundType::Income : SoundType::Loss);
    Game::GameInstanceController->SessionState() = SessionState::InGame;
    Hide();
    UiCommand::FromType(::UiElementType::GameView, GameViewMode::Default)->IgnorePreparing()->EnqueueCommand();
}
