#pragma once
#include "modules/facility.h"
#include "ui/skin_switcher.h"
#include "ui/ui_element.h"

class Button;
class FacilitiesModuleController;
class Image;
class Label;
class SpriteSwapTransition;
class UiEffect;

struct TileLook {
    Ref<Sprite> normal, pressed, chosen, notBuilt;
    FIELDS(normal, pressed, chosen, notBuilt);
};

// One piece of equipment in the strip: its picture and level, and what can be done with it.
class FacilityMiniPanel : public Behaviour {
public:
    Weak<::Button> button;
    Weak<Image> icon;
    Weak<UiEffect> iconEffect;  // takes the colour from what is not built
    Weak<Label> tierText;
    Weak<SpriteSwapTransition> key;
    Weak<Image> chosen, notBuilt;                                 // its ground, over the key
    Weak<SceneObject> builtImage, notBuiltImage, finalTierImage;  // can be raised, can be bought, is at its highest
    Weak<SceneObject> boundTargetPicture;                         // is strengthened by the chosen one
    Color textColor = White, selectedTextColor = White;
    std::vector<TileLook> looks;  // by the skin of the sheet
    TileLook gemsLook;            // of what is paid with gems, on every sheet
    FIELDS(button, icon, iconEffect, tierText, key, chosen, notBuilt, builtImage, notBuiltImage, finalTierImage,
           boundTargetPicture, textColor, selectedTextColor, looks, gemsLook);

    void Show(IFacility& facility, int skin, bool selected, bool isBoundTarget);
    void UpdateIndicators();

private:
    void OnStart() override;
    Weak<IFacility> facility;
};

// All equipment of a room. Its tiles get narrower before a second row takes the sight of the room.
class FacilityCollectionPanel : public UiSkinReactor {
public:
    Weak<FacilityMiniPanel> tile;  // the first; more are made after it
    int fewestInRow = 6, mostInRow = 8;
    float width = 1000, gap = 13, rowHeight = 180;
    FIELDS(tile, fewestInRow, mostInRow, width, gap, rowHeight);

    void ActivateSkin(int index) override { skin = index; }  // for those shown from now on
    void Show(FacilitiesModuleController& module, int selectedIndex);
    void SetSelected(int index, bool selected);  // one tile; the others only look at what has become possible
    int Index(const FacilityMiniPanel& of) const;
    SceneObject& Tile(int index) const;  // the first one if there are not so many

private:
    void MakeTiles(size_t count);
    void PlaceTiles(int count);
    std::vector<Weak<FacilityMiniPanel>> miniPanels;
    std::vector<Weak<IFacility>> facilities;
    int skin = 0;
};
