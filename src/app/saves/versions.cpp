/*
 * Checks the release number and packs it into the component that saves carry.
 */
#include "app/saves/versions.h"

void ProjectVersion::OnLoaded() {
    auto fits = [](int32_t part, int32_t max) { return part >= 0 && part <= max; };
    // A part above 99 would run into the next: 2.1.100 and 2.2.0 would both be 20200.
    if (!fits(major, 10) || !fits(minor, 99) || !fits(build, 99))
        throw Error("Version {}.{}.{} has no number of its own: the last two parts go up to 99, the first to 10.",
                    major, minor, build);
}

VersionsController::VersionsController() {
    Ref<ProjectVersion> project = Content::Only<ProjectVersion>();
    versionComponent =
        Make<::VersionComponent>(uint8_t(project->major), uint8_t(project->minor), uint8_t(project->build));
}
