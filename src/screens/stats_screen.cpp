/*
 * Fills the balance sheet of the center, with one page for the whole center and one split by
 * security level. `StatsScreen` shows one page at a time: a click on a page's button goes through
 * `ChildClick` to the screen, which then switches to the other page. While a page is shown it
 * listens to the balance and to newly built modules, and rereads its figures from the current
 * center instead of keeping them. Those subscriptions are held in `untilPurge`, the ones of the
 * buttons in `untilDestroyed`.
 */
#include "screens/stats_screen.h"

#include <cmath>

#include "agents/staff_controller.h"
#include "app/game.h"
#include "economy/income.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "modules/resource_modules.h"
#include "modules/ui_helper.h"
#include "patients/patients_fellowship.h"
#include "screens/hud_panels.h"
#include "screens/security_look.h"
#include "ui/counting_number.h"
#include "ui/progress_bars.h"
#include "world/center_controller.h"

// Only the first amount is put up at once; later ones go through `SetValue`. Hiding the page does
// not reset the flag, so this also holds when the page is opened again.
void MoneyFigure::Show(float amount) {
    if (text) text->color = UiHelper::AsMoneyInteger(amount).color;
    // Rounds to the nearest whole, halves away from zero: 12.5 gives 13 and -12.5 gives -13.
    int whole = ToInt(std::round(amount));  // as the texts beside it
    if (std::exchange(isShown, true)) number->SetValue(whole);
    else number->ShowValue(whole);
}

static std::string AnHour(float amount) {
    return LocalizableText("{screen.each_hour}").Localize({{"[amount]", UiHelper::AsMoneyInteger(amount, true).text}});
}

// ---- the whole center

void StatsMainPanel::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void StatsMainPanel::OnShow(const UiContext&, TransitionMode) {
    const CenterController& center = *Game::CurrentCenter;
    // Only the row is switched off; `ShowMoney` fills it all the same.
    contracts->Owner().SetActive(CenterExtensions::IsRegular(center.CenterType()));  // events have none
    FollowSupply(untilPurge, center.Energy(), energyText, enoughColor, shortColor);
    FollowSupply(untilPurge, center.Water(), waterText, enoughColor, shortColor);

    untilPurge += center.StaffController()->TotalStaff().Subscribe([this] { ShowPeople(); });
    untilPurge += center.PatientsFellowship()->PatientsAmount().Subscribe([this] { ShowPeople(); });
    untilPurge += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe([this] {
        // The delayed call is held in `untilPurge` like the rest, so it ends together with them.
        untilPurge += AfterFrames(1, [this] { ShowPeople(); });  // with the places there
    });
    untilPurge += center.IncomeAndExpensesController()->EffectiveBalance().Subscribe([this] { ShowMoney(); });
}

// The caps are plain values that nobody can subscribe to, which is why a built module also leads
// here: it may raise a cap while both head counts stand still.
void StatsMainPanel::ShowPeople() {
    const StaffController& staff = *Game::CurrentCenter->StaffController();
    staffText->text = std::to_string(staff.TotalStaff().Value());
    staffCapText->text = fmt::format("/{}", staff.TotalCap());
    const PatientsFellowship& patients = *Game::CurrentCenter->PatientsFellowship();
    patientsText->text = std::to_string(patients.PatientsAmount().Value());
    patientsCapText->text = fmt::format("/{}", patients.PatientsCap());
}

// The balance is the one trigger. Wages, subsidies and the income of cells are read at that
// moment, and a change in one of them alone redraws nothing.
void StatsMainPanel::ShowMoney() {
    const CenterController& center = *Game::CurrentCenter;
    const IncomeAndExpensesController& income = *center.IncomeAndExpensesController();
    float total = income.EffectiveBalance().Value(), paid = center.StaffController()->Wages().Value();
    float cells = income.CellsIncome();
    balance->Show(total);
    // A balance of exactly zero still has the positive colour.
    balanceBg->color = total >= 0 ? positiveColor : negativeColor;
    centerSubsidy->Show(income.CenterSubsidy());
    cellsIncome->Show(cells);
    patientsSubsidy->Show(income.PatientsSubsidies());
    contracts->Show(income.ContractsIncome());
    // Negated to stand among the incomes as an expense: wages of 120 are passed on as -120.
    wages->Show(-paid);
    staffWagesText->text = AnHour(-paid);
    staffWagesText->color = UiHelper::AsMoneyInteger(-paid).color;
    patientsCellsText->text = AnHour(cells);
    patientsCellsText->color = UiHelper::AsMoneyInteger(cells).color;
}

// ---- by level of security

void StatsSectorsPanel::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void StatsSectorsPanel::OnShow(const UiContext&, TransitionMode) {
    untilPurge +=
        Game::CurrentCenter->IncomeAndExpensesController()->EffectiveBalance().Subscribe([this] { ShowSectors(); });
    untilPurge += Game::MessageBroker.Receive<ModuleBuiltMessage>().Subscribe(
        [this] { untilPurge += AfterFrames(1, [this] { ShowSectors(); }); });
}

void StatsSectorsPanel::ShowSectors() {
    // The index is cast to the level, so `sectorPanels` must follow the values of `SecurityLevel`
    // from 0 upwards.
    for (size_t level = 0; level < sectorPanels.size(); level++) {
        std::vector<Ref<SectorController>> built = SectorsUnder(SecurityLevel(level));
        std::erase_if(built, [](const Ref<SectorController>& sector) { return !sector->IsBuilt(); });
        // A panel is never shown with an empty list, since it reads its level from the first
        // sector.
        if (built.empty()) sectorPanels[level]->Hide();
        else sectorPanels[level]->Show(built);
    }
}

// The panels are shown by this page and not by the screen, so the page has to hide them as well.
void StatsSectorsPanel::OnHide(TransitionMode mode) {
    for (const Weak<SectorIncomePanel>& panel : sectorPanels) panel->Hide(mode);
}

void SectorIncomePanel::OnShow(const std::vector<Ref<SectorController>>& sectors) {
    // `OnHide` switches the object off, so each showing has to switch it on again.
    Owner().SetActive(true);
    const SecurityLook& look = SecurityUiConfig::Of(sectors.front()->PatientsCommunity()->Settings().securityLevel);
    title->text = look.title.Localize();
    securityIcon->sprite = look.picture;
    plate->color = look.plate;

    int amount = 0, cap = 0;
    float paid = 0, subsidies = 0;
    for (const Ref<SectorController>& sector : sectors) {
        const PatientsCommunity& community = *sector->PatientsCommunity();
        amount += int(community.Patients().size());
        cap += community.PatientsCap();
        subsidies += community.Subsidies();
        // Incomes of cells are added up raw here, and `IncomeFromCells` is applied once to the
        // whole sum.
        for (const Ref<BlockController>& block : sector->Blocks())
            for (const Ref<CellController>& cell : block->Cells()) paid += cell->EffectiveIncome();
    }
    patientsAmountText->text = fmt::format("{}/{}", amount, cap);
    // A level without places would divide by zero, so its bar stays empty. With 3 patients in 12
    // places it stands at 0.25.
    taken->SetValue(cap > 0 ? float(amount) / float(cap) : 0);
    const IncomeAndExpensesController& income = *Game::CurrentCenter->IncomeAndExpensesController();
    cellsIncomeText->text = UiHelper::AsMoneyInteger(income.IncomeFromCells(paid), true).text;
    // The factor of the center is applied to the sum: subsidies of 200 at a factor of 1.5 are
    // shown as 300.
    subsidyIncomeText->text = UiHelper::AsMoneyInteger(subsidies * income.TotalFactor().Value(), true).text;
}

// ---- the screen

void StatsScreen::ShowPage(UIElement& page, TransitionMode mode) {
    // The page is told by its address, and whatever is not the main panel counts as the sectors.
    bool isMain = &page == mainPanel.Get();
    if (isMain) sectorsPanel->Hide(mode);
    else mainPanel->Hide(mode);
    subtitle->text = isMain ? Game::CurrentCenter->Settings().title.Localize()
                            : LocalizableText("{numbers.by_security.subtitle}").Localize();
    page.Owner().SetActive(true);
    page.Show({}, mode);
}

void StatsScreen::OnBackButton() {
    if (sectorsPanel->IsShowing()) ShowPage(*mainPanel, TransitionMode::OpenOrClose);
    else Hide();
}

// Either page may be the open one, so both are told to hide.
void StatsScreen::HideSelf(TransitionMode mode) {
    mainPanel->Hide(mode);
    sectorsPanel->Hide(mode);
}
