#pragma once
#include "core/ecs/component.h"
#include "engine/content/content.h"

// The release that this program is, as `content/` says.
class ProjectVersion : public Asset {
public:
    // Since when saves hold more than before: SAVED(money, Since(ProjectVersion::Event, gems)).
    static constexpr int32_t Matreshka = 2000, Event = 5000, Vacation = 10200, BalancyFix = 10703, Delivery = 10800,
                             Camel = 10900, Event2 = 20000, Closed = 20100, Chain = 21400, ReStore = 21500,
                             DailyWeekly = 21600, Inter = 21700, People = 21800, Patients = 21900, Contracts = 22000,
                             Tomorrow = 22100, Whole = 22200, Plain = 22300;
    int32_t major = 0, minor = 0, build = 0;
    FIELDS(major, minor, build);
    void OnLoaded() override;
};

// Which release wrote a save.
class VersionComponent : public Component {
public:
    TYPE_ALIAS(VersionComponent);
    SAVED(major, minor, build);
    explicit VersionComponent(uint8_t major = 0, uint8_t minor = 0, uint8_t build = 0)
        : major(major), minor(minor), build(build) {}
    int32_t AppVersion() const { return major * 10000 + minor * 100 + build; }
    std::string ToString() const { return fmt::format("{}-{}-{}", major, minor, build); }

    uint8_t major, minor, build;
};

// Knows the running release and which saves it can read.
class VersionsController : public Object {
public:
    VersionsController();
    const Ref<::VersionComponent>& VersionComponent() const { return versionComponent; }
    int32_t Version() const { return versionComponent->AppVersion(); }
    bool IsCompatibleSaveVersion(int32_t save) const { return Version() >= save; }  // none from a newer release

private:
    Ref<::VersionComponent> versionComponent;
};
