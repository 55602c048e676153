#pragma once
#include "ui/child_click.h"
#include "ui/ui_element.h"

class Button;
class CountingNumber;
class Image;
class Label;
class ProgressBar;
class SectorController;

// An amount of cash in the colour of a gain or a loss. It counts to each new value.
class MoneyFigure : public Behaviour {
public:
    Weak<CountingNumber> number;
    Weak<Label> text;
    FIELDS(number, text);
    void Show(float amount);

private:
    bool isShown = false;
};

// What the center earns and pays each hour, and what it has.
class StatsMainPanel : public UIElement {
public:
    Weak<MoneyFigure> balance, centerSubsidy, cellsIncome, patientsSubsidy, contracts, wages;
    Weak<Image> balanceBg;
    Color positiveColor = White, negativeColor = White;
    Weak<Label> energyText, waterText, staffText, staffCapText, staffWagesText, patientsText, patientsCapText,
        patientsCellsText;
    Color enoughColor = White, shortColor = White;  // of energy and water
    Weak<::Button> button;                          // to the sectors
    MORE_FIELDS(UIElement, balance, centerSubsidy, cellsIncome, patientsSubsidy, contracts, wages, balanceBg,
                positiveColor, negativeColor, energyText, waterText, staffText, staffCapText, staffWagesText,
                patientsText, patientsCapText, patientsCellsText, enoughColor, shortColor, button);

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override;
    void ShowMoney();
    void ShowPeople();
};

// What the sectors under one level of security bring each hour.
class SectorIncomePanel : public ElementOf<std::vector<Ref<SectorController>>> {
public:
    Weak<Image> plate, securityIcon;
    Weak<Label> title, patientsAmountText, cellsIncomeText, subsidyIncomeText;
    Weak<ProgressBar> taken;  // of its beds
    MORE_FIELDS(UIElement, plate, securityIcon, title, patientsAmountText, cellsIncomeText, subsidyIncomeText, taken);

private:
    void OnShow(const std::vector<Ref<SectorController>>& sectors) override;
    void OnHide(TransitionMode) override { Owner().SetActive(false); }
};

// One for each level that has patients.
class StatsSectorsPanel : public UIElement {
public:
    std::vector<Weak<SectorIncomePanel>> sectorPanels;  // for each level
    Weak<::Button> button;                              // back
    MORE_FIELDS(UIElement, sectorPanels, button);

private:
    void OnStart() override;
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode mode) override;
    void ShowSectors();
};

// The balance sheet of the center.
class StatsScreen : public GenericUIScreen,
                    public IBackButtonHandler,
                    public IChildClickHandler<StatsMainPanel>,
                    public IChildClickHandler<StatsSectorsPanel> {
public:
    Weak<StatsMainPanel> mainPanel;
    Weak<StatsSectorsPanel> sectorsPanel;
    Weak<Label> subtitle;
    MORE_FIELDS(GenericUIScreen, mainPanel, sectorsPanel, subtitle);
    ::UiElementType UiElementType() const override { return ::UiElementType::Stats; }
    void OnBackButton() override;  // from the sectors to the whole center first
    void OnChildClick(StatsMainPanel&) override { ShowPage(*sectorsPanel, TransitionMode::OpenOrClose); }
    void OnChildClick(StatsSectorsPanel&) override { ShowPage(*mainPanel, TransitionMode::OpenOrClose); }

private:
    void ShowSelf(const UiContext&, TransitionMode) override { ShowPage(*mainPanel, TransitionMode::Force); }
    void HideSelf(TransitionMode mode) override;
    void ShowPage(UIElement& page, TransitionMode mode);
};
