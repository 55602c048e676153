#include "screens/stats_screen.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "collection/card_collection.h"
#include "collection/value_cards.h"
#include "economy/income.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "modules/cell.h"
#include "modules/resource_modules.h"
#include "patients/patients_fellowship.h"
#include "screens/security_look.h"
#include "ui/counting_number.h"
#include "ui/progress_bars.h"
#include "ui/ui_helper.h"
#include "world/center_controller.h"

void MoneyFigure::Show(float amount) {
    if (text) text->color = UiHelper::AsMoneyInteger(amount).color;
    if (std::exchange(isShown, true)) number->SetValue(ToInt(amount));
    else number->ShowValue(ToInt(amount));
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
    auto follow = [this](const Ref<ResourceModuleController>& source, const Weak<Label>& label) {
        if (!source) return;
        auto show = [this, source, label] {
            label->text = std::to_string(source->ResourceLeft());
            label->color = source->IsShort() ? shortColor : enoughColor;
        };
        untilPurge += source->Cap().Subscribe(show);
        untilPurge += source->Current().Subscribe(show);
    };
    follow(center.Energy(), energyText);
    follow(center.Water(), waterText);

    const Ref<StaffController>& staff = center.StaffController();
    untilPurge += staff->TotalStaff().Subscribe([this, staff](int total) {
        staffText->text = std::to_string(total);
        staffCapText->text = fmt::format("/{}", staff->TotalCap());
    });
    const Ref<PatientsFellowship>& patients = center.PatientsFellowship();
    untilPurge += patients->PatientsAmount().Subscribe([this, patients](int amount) {
        patientsText->text = std::to_string(amount);
        patientsCapText->text = fmt::format("/{}", patients->PatientsCap());
    });
    untilPurge += center.IncomeAndExpensesController()->EffectiveBalance().Subscribe([this] { ShowMoney(); });
}

void StatsMainPanel::ShowMoney() {
    const CenterController& center = *Game::CurrentCenter;
    const IncomeAndExpensesController& income = *center.IncomeAndExpensesController();
    float total = income.EffectiveBalance().Value(), paid = center.StaffController()->Wages().Value();
    float cells = income.CellsIncome();
    balance->Show(total);
    balanceBg->color = total >= 0 ? positiveColor : negativeColor;
    centerSubsidy->Show(income.CenterSubsidy());
    cellsIncome->Show(cells);
    patientsSubsidy->Show(income.PatientsSubsidies());
    contracts->Show(income.ContractsIncome());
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
}

void StatsSectorsPanel::ShowSectors() {
    for (size_t level = 0; level < sectorPanels.size(); level++) {
        Ref<SectorController> shown;
        for (const Ref<SectorController>& sector : Game::CurrentCenter->Sectors())
            if (!shown && sector->IsBuilt() &&
                sector->PatientsCommunity()->Settings().securityLevel == SecurityLevel(level))
                shown = sector;
        if (shown) sectorPanels[level]->Show(shown);
        else sectorPanels[level]->Hide();
    }
}

void StatsSectorsPanel::OnHide(TransitionMode mode) {
    for (const Weak<SectorIncomePanel>& panel : sectorPanels) panel->Hide(mode);
}

void SectorIncomePanel::OnShow(const Ref<SectorController>& sector) {
    Owner().SetActive(true);
    const PatientsCommunity& community = *sector->PatientsCommunity();
    const SecurityLook& look = SecurityUiConfig::Of(community.Settings().securityLevel);
    title->text = look.title.Localize();
    securityIcon->sprite = look.picture;
    plate->color = look.plate;

    int amount = int(community.Patients().size()), cap = community.PatientsCap();
    patientsAmountText->text = fmt::format("{}/{}", amount, cap);
    taken->SetValue(cap > 0 ? float(amount) / float(cap) : 0);
    float factor = Game::CurrentCenter->IncomeAndExpensesController()->TotalFactor().Value();
    float cells = 0, tips = Game::Cards->GetCard<ValueCard>(CardId::Tips)->Factor();
    for (const Ref<BlockController>& block : sector->Blocks())
        for (const Ref<CellController>& cell : block->Cells()) cells += cell->EffectiveIncome();
    cellsIncomeText->text = UiHelper::AsMoneyInteger(cells * tips * factor, true).text;
    subsidyIncomeText->text = UiHelper::AsMoneyInteger(community.Subsidies() * factor, true).text;
}

// ---- the screen

void StatsScreen::ShowPage(UIElement& page, TransitionMode mode) {
    bool isMain = &page == mainPanel.Get();
    if (isMain) sectorsPanel->Hide(mode);
    else mainPanel->Hide(mode);
    subtitle->text = isMain ? Game::CurrentCenter->Settings().title.Localize()
                            : LocalizableText("{numbers.by_security.subtitle}").Localize();
    page.Owner().SetActive(true);
    page.Show({}, mode);
}

void StatsScreen::HideSelf(TransitionMode mode) {
    mainPanel->Hide(mode);
    sectorsPanel->Hide(mode);
}
