/*
 * Pictures a piece by the model it names, or by the sprite of its type if it names none.
 */
#include "modules/facilities_view.h"

#include "engine/draw/sprite.h"
#include "modules/facility.h"

Ref<Sprite> FacilitiesViewConfig::PictureOf(const IFacility& piece) const {
    std::string model = piece.ModelName();
    if (model.empty()) return Of(piece.FacilityType()).picture;
    Ref<Sprite> picture = Make<Sprite>();
    picture->model.name = model;
    return picture;
}
