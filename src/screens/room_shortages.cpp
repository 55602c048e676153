/*
 * Three panels that tell what holds a room up and send the player to where it can be changed: a
 * missing supply or builders, another room to be built first, or absent staff. `NotEnoughGroup` is
 * told by its caller what is missing; the other two take their room from the `UiContext`. The
 * button of each closes `screen` first and only then opens the next one.
 */
#include "screens/room_shortages.h"

#include "agents/staff_controller.h"
#include "app/game.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "modules/modules_extensions.h"
#include "modules/resource_modules.h"
#include "modules/ui_helper.h"
#include "modules/workshop.h"
#include "progression/tutorial_helper.h"
#include "screens/module_built.h"
#include "ui/ui_manager.h"
#include "world/center_controller.h"

// ---- missing energy, water or builders

void NotEnoughGroup::OnStart() {
    untilDestroyed += awayButton->OnClick().Subscribe([this] { OnAwayButton(); });
}

void NotEnoughGroup::Show(Stat missing, int needed) {
    // Kept for `OnAwayButton`, which chooses by it where to lead.
    statInfo = missing;
    statIcon->sprite = UiHelper::StatIcon(missing);
    // Whatever is neither builders nor water reads as energy.
    const LocalizableText& title = missing == Stat::Attention          ? notEnoughBuilders
                                   : missing == Stat::WaterConsumption ? notEnoughWater
                                                                       : notEnoughEnergy;
    statTitle->text = title.Localize();
    Owner().SetActive(true);
    // Only energy and water have an amount to compare. For builders the line of needs is hidden,
    // and no message is published.
    bool isSupply = missing == Stat::EnergyConsumption || missing == Stat::WaterConsumption;
    TutorialMode = isSupply && TutorialHelper::IsTutorialRunning(AuxiliaryTutorialType::new_game_resources);
    needs->Owner().SetActive(isSupply);
    if (!isSupply) return;
    const CenterController& center = *Game::CurrentCenter;
    int left = missing == Stat::EnergyConsumption ? center.Energy()->EnergyLeft() : center.Water()->WaterLeft();
    needs->text = needsText.Localize({{"[needed]", std::to_string(needed)}, {"[left]", std::to_string(left)}});
    // Comes last, so that listeners find the group with its texts and `TutorialMode` already set.
    Game::MessageBroker.Publish(NotEnoughGroupMessage{*this});
}

void NotEnoughGroup::OnAwayButton() {
    screen->Hide();
    if (TutorialMode) return;
    const CenterController& center = *Game::CurrentCenter;
    if (statInfo == Stat::Attention) UiManager::Instance()->ShowUiElement(UiElementType::Staff);
    if (statInfo == Stat::EnergyConsumption) center.Energy()->OpenModuleScreen();
    if (statInfo == Stat::WaterConsumption) center.Water()->OpenModuleScreen();
}

// ---- another room first

void BlockedPanel::OnShow(const UiContext& context, TransitionMode) {
    // Cleared first, so that a context without a room cannot leave the one from the last show.
    module = nullptr;
    context.Get(module);
    text->text = module ? module->ModuleName() : "";
    Owner().SetActive(true);
    untilPurge += button->OnClick().Subscribe([this] { GoThere(); });
}

void BlockedPanel::OnHide(TransitionMode) {
    module = nullptr;
    Owner().SetActive(false);
}

void BlockedPanel::GoThere() {
    // Found before the screen is hidden, because `OnHide` clears `module`. With no target the
    // button only closes the screen.
    Ref<ModuleController> target = module ? ModulesExtensions::FirstToBuild(module) : nullptr;
    screen->Hide();
    if (target) target->OpenModuleScreen();
}

// ---- nobody works here

void NotEnoughEmployeesPanel::OnStart() {
    untilDestroyed += toStaffButton->OnClick().Subscribe([this] {
        screen->Hide();
        UiManager::Instance()->ShowUiElement(UiElementType::Staff);
    });
}

void NotEnoughEmployeesPanel::OnShow(const UiContext& context, TransitionMode) {
    // Stays hidden unless a guild without workers is found below, so each early way out leaves
    // nothing on screen.
    Owner().SetActive(false);
    Ref<ModuleController> room;
    context.Get(room);
    auto line = rooms.find(room->ModuleType());
    if (line == rooms.end()) return;
    Ref<WorkshopController> workshop = As<WorkshopController>(room);  // its teachers may be in another one
    for (const Ref<GuildController>& guild : Game::CurrentCenter->StaffController()->ActiveGuilds()) {
        // For a workshop the guild of mentors is taken whatever its module, and the mentors of
        // this very room are counted. For other rooms the guild must belong to the room, and its
        // own total counts.
        bool isItsGuild = workshop ? guild->AgentType() == AgentType::Mentor : guild->Module() == room.Get();
        if (!isItsGuild || (workshop ? workshop->MentorsAmount() : guild->CurrentTotal())) continue;
        picture.LoadImmediate(guild->Settings().picture);
        text->text = line->second.Localize();
        Owner().SetActive(true);
    }
}
