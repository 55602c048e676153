/*
 * Draws a room's equipment as a grid of tiles, one of them selected. Show takes the list from the
 * module, makes sure there are enough tiles, places them and fills each one; the list is kept for
 * SetSelected and Tile. Tiles are reused between rooms, and a tile reports its click as a child
 * click, from which Index can find its place.
 */
#include "screens/facility_tiles.h"

#include "core/library/services_registry.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/controls/button.h"
#include "engine/scene/instantiate.h"
#include "modules/facilities_module.h"
#include "modules/facilities_view.h"
#include "ui/child_click.h"
#include "ui/control_looks.h"

// ---- one

void FacilityMiniPanel::OnStart() {
    // Subscribed once for the life of the tile, since Show runs many times on the same one.
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void FacilityMiniPanel::Show(IFacility& shown, int skin, bool selected, bool isBoundTarget) {
    facility = shown;
    // Equipment for gems has one look whatever the skin; for the rest, skin must be a key that
    // looks holds.
    const TileLook& look = FacilitiesExtensions::IsForGems(shown.FacilityType()) ? gemsLook : looks.at(skin);
    key->normal = key->target->sprite = look.normal;
    key->pressed = look.pressed;
    chosen->sprite = look.chosen;
    notBuilt->sprite = look.notBuilt;
    Owner().SetActive(true);
    bool isBuilt = shown.IsBuilt();
    icon->sprite = Utilities::ServicesRegistry::Get<FacilitiesViewConfig>()->PictureOf(shown);
    // A selected piece is in full colour even when it isn't built yet.
    iconEffect->mode = isBuilt || selected ? EffectMode::None : EffectMode::Grayscale;
    icon->color.a = isBuilt || selected ? 1 : 0.9f;
    tierText->text = isBuilt ? fmt::format("{}", shown.CurrentTier()) : "";
    tierText->color = selected ? selectedTextColor : textColor;
    chosen->Owner().SetActive(selected);
    notBuilt->Owner().SetActive(!isBuilt && !selected);
    boundTargetPicture->SetActive(isBoundTarget);
    UpdateIndicators();
}

void FacilityMiniPanel::UpdateIndicators() {
    // A tile that has not been shown yet has no piece to ask.
    if (!facility) return;
    bool isPossible = facility->IsUpgradePossible();
    finalTierImage->SetActive(facility->IsFinalTier());
    builtImage->SetActive(isPossible && facility->IsBuilt());
    notBuiltImage->SetActive(isPossible && !facility->IsBuilt());
}

// ---- all

void FacilityCollectionPanel::Show(FacilitiesModuleController& module, int selectedIndex) {
    facilities = module.Facilities();
    MakeTiles(facilities.size());
    PlaceTiles(int(facilities.size()));
    const IFacility& source = *facilities[selectedIndex];
    for (size_t index = 0; index < miniPanels.size(); index++) {
        // Tiles left over from a larger room are hidden and kept for later.
        if (index >= facilities.size()) {
            miniPanels[index]->Owner().SetActive(false);
            continue;
        }
        IFacility& facility = *facilities[index];
        bool isBoundTarget = source.IsBoundSource() && facility.IsBoundTargetFor(source);
        miniPanels[index]->Show(facility, skin, int(index) == selectedIndex, isBoundTarget);
    }
}

void FacilityCollectionPanel::SetSelected(int index, bool selected) {
    // Redraws this tile without the mark of a bound target. The others keep their selection and
    // refresh just their indicators, so moving the selection takes a call for the old tile and one
    // for the new.
    miniPanels[index]->Show(*facilities[index], skin, selected, false);
    for (size_t other = 0; other < facilities.size(); other++)
        if (int(other) != index) miniPanels[other]->UpdateIndicators();
}

int FacilityCollectionPanel::Index(const FacilityMiniPanel& of) const {
    for (size_t index = 0; index < miniPanels.size(); index++)
        if (miniPanels[index].Get() == &of) return int(index);
    return -1;
}

SceneObject& FacilityCollectionPanel::Tile(int index) const {
    // Measured against the pieces, not the tiles, so a hidden leftover isn't returned. Any other
    // index gives the template, which is also the first tile.
    bool isThere = index >= 0 && index < int(facilities.size());
    return (isThere ? miniPanels[index] : tile)->Owner();
}

void FacilityCollectionPanel::MakeTiles(size_t count) {
    if (miniPanels.empty()) miniPanels.push_back(tile);
    while (miniPanels.size() < count)
        miniPanels.push_back(Instantiate(tile->Owner(), {.parent = &Owner()})->Get<FacilityMiniPanel>());
}

void FacilityCollectionPanel::PlaceTiles(int count) {
    // Both divisions round up, which evens out the rows, and count must be at least 1. With 7
    // pieces and at most 5 in a row there are 2 rows of 4 and 3, not 5 and 2.
    int rows = (count + mostInRow - 1) / mostInRow;
    int inRow = std::max((count + rows - 1) / rows, fewestInRow);
    // The last tile of a row needs no gap, so one is added to the width. With width 390, gap 10
    // and 4 in a row the step is 100, tiles are 90 wide and the last ends at 390.
    float step = (width + gap) / float(inRow);
    for (int index = 0; index < count; index++) {
        Rect& rect = *Rect::Of(miniPanels[index]->Owner());
        rect.position = {step * float(index % inRow), -rowHeight * float(index / inRow)};
        rect.SetSize(Axis::X, step - gap);
    }
    Rect::Of(Owner())->SetSize(Axis::Y, float(rows) * rowHeight);
}
