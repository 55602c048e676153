#pragma once
#include "agents/schedule.h"
#include "screens/tabbed_screen.h"

class Image;
class Label;
class ProgressBar;

// What the patients of the current center do in the course of a day, and its staff.
std::vector<SchedulePhaseInfo> PatientsPhases();
std::vector<SchedulePhaseInfo> StaffPhases();

// A phase of the day, with its hours.
class PhasePanel : public ElementOf<SchedulePhaseInfo> {
public:
    Weak<Image> plate;
    SpriteLoader picture;
    Weak<Label> phaseName, phaseDescription, intervalStart, intervalFinish;
    MORE_FIELDS(UIElement, plate, picture, phaseName, phaseDescription, intervalStart, intervalFinish);

private:
    void OnShow(const SchedulePhaseInfo& phase) override;
    void OnHide(TransitionMode) override;
};

// Phases by the hour at which they begin. Its rows are kept for the next time.
class PhasesPanel : public UIElement {
public:
    TemplateOf<PhasePanel> phasePanelTemplate;
    Weak<SceneObject> panelsRoot;
    std::vector<SchedulePhaseInfo> fakePhases;  // only shown
    MORE_FIELDS(UIElement, phasePanelTemplate, panelsRoot, fakePhases);

protected:
    std::vector<SchedulePhaseInfo> AndFake(std::vector<SchedulePhaseInfo> phases) const;
    void ShowPhases(std::vector<SchedulePhaseInfo> phases);
    void OnHide(TransitionMode mode) override;

private:
    std::vector<Weak<PhasePanel>> panels;
};

// The day of the patients, and the phase that runs.
class PatientsSchedulePanel : public PhasesPanel {
public:
    Weak<PhasePanel> activePhase;
    Weak<ProgressBar> activePhaseProgress;
    Weak<Label> timeText;
    MORE_FIELDS(PhasesPanel, activePhase, activePhaseProgress, timeText);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode mode) override;
    void ShowTime();
    std::optional<SchedulePhaseInfo> running;
};

class StaffSchedulePanel : public PhasesPanel {
    void OnShow(const UiContext&, TransitionMode) override;
};

// What patients and staff do at which hour.
class ScheduleScreen : public TabbedScreen {
public:
    Weak<Label> titleText;
    LocalizableText patientsTitle, staffTitle;
    Weak<Image> agentPicture;
    Ref<Sprite> patientPicture;
    std::vector<Ref<Sprite>> staffPictures;  // any of them
    MORE_FIELDS(TabbedScreen, titleText, patientsTitle, staffTitle, agentPicture, patientPicture, staffPictures);
    ::UiElementType UiElementType() const override { return ::UiElementType::Schedule; }

private:
    void OnTab(int index) override;
};
