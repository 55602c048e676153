#pragma once
#include <map>

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

// `Dirty`: fresh from the truck. `Ill`: scanned and washed.
ENUM(PatientState, Dirty, Ill, Cured);

// How a patient looks. His body has the parts of each state below it, by its name, and they wait unseen.
class PatientLook : public Behaviour {
public:
    std::map<std::string, Color> dirty, ill;  // colours that differ meanwhile
    FIELDS(dirty, ill);
    void Show(PatientState state);

private:
    std::map<std::string, Color> own;
};
