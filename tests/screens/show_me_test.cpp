/*
 * Presses the keys that offer to lead to a room, and waits for the screen of a room to come up.
 * After closes everything once a room has shown, so the loops open their list or plot again in
 * each turn and fetch its elements anew; those of the turn before must not be used. The test
 * visits wards and plots twice, with more rooms built the second time, and the list of rooms last.
 */
#include <set>

#include "engine/controls/button.h"
#include "screens/hospital_test.h"
#include "screens/module_available.h"
#include "screens/module_built.h"
#include "screens/modules_list.h"
#include "screens/patients_screen.h"
#include "screens/room_shortages.h"

// Lists and plots that offer to lead the player somewhere do so, in every hospital and whatever stands there. Quests
// have tests of their own.
struct ShowMeTest : HospitalTest, testing::WithParamInterface<CenterType> {
    ShowMeTest() : HospitalTest({54, 96}, GetParam()) {}  // quickly drawn

    // The room whose screen comes up after a tap. It is closed again.
    Ref<ModuleController> After(Button& button) {
        // The button gets its events directly, so it need not be within the window or free of
        // other elements. That is why a tiny window is enough.
        button.OnPointerDown({});
        button.OnPointerClick({});
        Ref<ModuleController> room;
        // The assignment is meant: the wait ends with the first room found, which is then
        // returned. It stays null if none comes up in time, and the callers count that as a
        // failure.
        RunUntil([&] { return bool(room = ShownRoom()); });
        Manager().HideAllElements();
        return room;
    }

    template <class Screen>
    Screen& Opened() {
        RunUntil([] { return bool(Manager().GetActiveUiElement<Screen>()); });
        RunFrames(1);  // now its buttons are awake
        return *Manager().GetActiveUiElement<Screen>();
    }

    void TryWards() {
        for (int level = 0; level < 3; level++) {
            Manager().ShowUiElement(UiElementType::Patients);
            auto panels = Opened<PatientsScreen>().Owner().Below<SecurityPanel>(false);
            // There may be fewer than three panels, and one whose ward is already built has
            // nothing to lead to.
            if (level >= int(panels.size()) || !panels[level]->notBuilt->Active()) continue;
            EXPECT_TRUE(After(*panels[level]->showButton)) << "security " << level;
        }
        Manager().HideAllElements();
    }

    void TryRooms() {
        // Being in the set from the start, this type fails the insertion below and is skipped like
        // one already seen.
        std::set<ModuleType> seen{ModuleType::Headquarters};  // that wants the first hospital beside this one
        // How many rows there are is only known while the list is open, so the end is found
        // inside: with three rows, the turn with i = 3 opens the list and leaves.
        for (size_t i = 0;; i++) {
            Manager().ShowUiElement(UiElementType::ModulesList);
            auto rows = Opened<ModulesListScreen>().Owner().Below<ModulesListElement>(false);
            if (i >= rows.size()) break;
            Ref<ModuleController> room = rows[i]->Module();
            if (!seen.insert(room->ModuleType()).second) continue;
            Ref<ModuleController> shown = After(*rows[i]->button);
            // The row must lead to exactly its own room. For blocks, any outcome is accepted.
            EXPECT_TRUE(shown == room || room->ModuleType() == ModuleType::Block) << room->ModuleName();
        }
        Manager().HideAllElements();
    }

    // What comes first, and what gives energy and water.
    void TryPlots() {
        // Goes through a copy, so the loop stays valid if the hospital's own list changes while
        // frames run.
        for (const Ref<ModuleController>& room : std::vector(center->InnerModules())) {
            if (room->CurrentState() != ModuleState::Available) continue;
            room->OpenModuleScreen();
            ModuleAvailableScreen& screen = Opened<ModuleAvailableScreen>();
            bool isBlocked = screen.blockedPanel->Owner().Active(), isShort = screen.notEnoughGroup->Owner().Active();
            if (isBlocked || isShort) {
                // If both panels show, the key of the blocked one is pressed.
                Ref<ModuleController> shown =
                    After(isBlocked ? *screen.blockedPanel->button : *screen.notEnoughGroup->awayButton);
                // Leading back to the same plot would help nobody, so the room has to be another
                // one.
                EXPECT_TRUE(shown && shown != room) << room->ModuleName();
            }
            Manager().HideAllElements();
            RunFrames(1);
        }
    }
};

INSTANTIATE_TEST_SUITE_P(, ShowMeTest, eachHospital, NameOfHospital);

TEST_P(ShowMeTest, LeadsToARoom) {
    for (bool isNew : {true, false}) {
        SCOPED_TRACE(isNew ? "new" : "half built");
        TryWards();
        TryPlots();
        int number = 0;
        for (const Ref<ModuleController>& room : std::vector(center->InnerModules()))
            if (room->CurrentState() == ModuleState::Available && number++ % 2) room->ForceBuild();
        RunFrames(2);
    }
    TryRooms();
}
