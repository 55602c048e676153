#pragma once
#include "core/core_test.h"
#include "economy/money.h"
#include "modules/resource_modules.h"
#include "screens/game_view.h"
#include "ui/ui_test.h"
#include "world/center_controller.h"

class CellController;
class GameInstanceController;
class PatientController;
class TimeSystem;

// A hospital with its rooms and screens, as a new player finds it.
class HospitalTest : public UiTest {
protected:
    explicit HospitalTest(ivec2 window = {270, 480}, CenterType type = CenterType::Center1);
    ~HospitalTest() override;

    ModuleController& Room(const std::string& blueprint);
    void Reload(const std::string& savedRooms, TimeSpan away = {});           // leaves, and comes back to this
    PatientController& Settle(CellController& cell);                          // somebody lives there from now on
    void Open(const std::string& blueprint);                                  // its screen, by a tap in the world
    static Ref<ModuleController> ShownRoom();                                 // whose screen is open
    void Wait(double seconds) { RunSeconds(seconds, 0.1); }                   // drawing the world takes its time
    void KeepSightOf(const ModuleController& room, const std::string& name);  // a picture, where they are wanted

    Ref<Dimension> general = Make<Dimension>(DimensionName::General);
    Ref<Dimension> rooms;
    Ref<CenterController> center;
    Ref<GemsController> gems;

private:
    void LoadRooms(TimeSpan away = {});
    void UnloadRooms();
    Ref<TimeSystem> timeSystem;
    Ref<GameInstanceController> game;
    std::vector<Ref<Template>> clothes;
};

// For suites that go through all six: INSTANTIATE_TEST_SUITE_P(, MyTest, eachHospital, NameOfHospital);
inline const auto eachHospital = testing::Values(CenterType::Center1, CenterType::Center2, CenterType::Center3,
                                                 CenterType::Center4, CenterType::Center5, CenterType::Center6);
inline std::string NameOfHospital(const testing::TestParamInfo<CenterType>& hospital) {
    return std::string(NameOf(hospital.param));
}
