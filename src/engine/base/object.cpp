/*
 * Manages the Life record that tells each Weak whether its object still lives. The record is made
 * when first needed and counted by the object and its watchers; the last to let go deletes it.
 */
#include "engine/base/object.h"

#include "engine/base/null_reference.h"
#include "engine/base/type_name.h"

namespace detail {

Life* Watch(const Object* object) {
    if (!object->life) object->life = new Life{true, 1};  // the object itself is the first watcher
    object->life->watchers++;
    return object->life;
}

void Unwatch(Life* life) {
    if (--life->watchers == 0) delete life;
}

void ThrowNullReference(const std::type_info& type) {
    throw NullReference("There is no {} here: it was never set, or is gone. Ask before using it.", TypeName(type));
}

}  // namespace detail

void Object::EndLife() {
    // Makes a record if there is none, then gives back the extra watch, leaving only the object's
    // own. A Weak made later thus also reads as none.
    if (!life) detail::Unwatch(detail::Watch(this));
    life->alive = false;
}

Object::~Object() {
    if (!life) return;
    life->alive = false;
    detail::Unwatch(life);
}
