#pragma once
#include <exception>
#include <string>

#include "engine/base/enum.h"

// Grouped by hundreds: saves, logic, versions.
ENUM(ProjectErrors, Unknown = 0, NoConnection = 20, GAUnavailable = 21, DeliveryParseError = 22,
     DeliveryUnavailable = 23, ServerTimeFetchingFailed = 24, Saves = 100, NoSaveAtPath = 101, IncompatibleSave = 102,
     SaveDeserializationException = 103, BackupSaveFail = 104, CloudSaveFail = 105,                 //
     Logic = 200, NoEntityWithType = 201, Relocation = 202, Versions = 300, ObsoleteVersion = 301,  //
     InEditorOnly = 550);

// Why a sequence failed. Its owner decides what that means.
struct ProjectError {
    ProjectErrors code{};
    std::string message;
    std::exception_ptr innerException{};

    static ProjectError Message(std::string message) { return {ProjectErrors::Unknown, std::move(message)}; }
};
