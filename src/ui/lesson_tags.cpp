/*
 * Checks a lesson's tag as it is read: one that is not listed throws, while an empty one passes,
 * as does any without the list.
 */
#include "ui/lesson_tags.h"

#include <algorithm>

#include <fmt/ranges.h>

#include "engine/base/error.h"

void LessonTag::OnRead() const {
    Ref<TutorialObjectsTags> known = Content::Get<TutorialObjectsTags>("LessonTags");
    if (!known || empty() || std::ranges::count(known->tags, *this) > 0) return;
    throw Error("nothing is called '{}' in lessons. `LessonTags` knows {}", std::string(*this),
                fmt::join(known->tags, ", "));
}
