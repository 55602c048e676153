#pragma once
#include "engine/content/content.h"

// By these names lessons find what they light up, wait for or show. `LessonTags` lists them.
class TutorialObjectsTags : public Asset {
public:
    std::vector<std::string> tags;
    FIELDS(tags);
};

// One of them. A slip in a lesson or on a screen is told when it is read.
struct LessonTag : std::string {
    using AuthoredAs = std::string;
    using std::string::string;
    void OnRead() const;
};
