#pragma once
#include "agents/agent_type.h"
#include "core/localization/localizable_text.h"
#include "engine/content/content.h"
#include "engine/draw/sprite.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"

// Every look of the staff, for saves and analytics. The hundreds say who wears it.
ENUM_OF(StaffSkin, uint16_t, Default = 0,  //
        Orderly_Regular = 100, Orderly_C5 = 101, Orderly_C6 = 102, Orderly_E1 = 103, Orderly_Bear = 110,
        Orderly_Stormtrooper = 111, Orderly_Smith = 112, Orderly_BritishGuardian = 113, Orderly_Squid = 114,  //
        Scientist_Regular = 200, Scientist_Bioengineer = 201, Scientist_FutureDoc = 210, Scientist_PlagueDoc = 211,
        Scientist_Wizard = 212, Scientist_NuttyProfessor = 213, Scientist_Huggy = 214,  //
        Janitor_Regular = 300, Janitor_C5 = 301, Janitor_C6 = 302, Janitor_E1 = 303, Janitor_Robot = 310,
        Janitor_Babka = 311, Janitor_Tanos = 312,                                         //
        Builder_Regular = 400, Builder_Steve = 410,                                       //
        Cook_Regular = 500, Cook_Fastfood = 510, Cook_Holbrast = 511, Cook_Hotdog = 512,  //
        Therapist_Regular = 600, Therapist_Pope = 610, Tharapist_Watson = 611,            //
        Psych_Regular = 700, Psych_Cat = 710, Psych_Joker = 711, Psych_Harley = 712,      //
        Mentor_Regular = 800, Mentor_Kestrow = 801, Mentor_Ammo = 802, Mentor_Philosopher = 810);

// `Regular`: everyday clothes. `Progress`: won by arriving in a center. The others are collected.
ENUM(StaffSkinRarity, Regular = 0, Progress = 10, Rare = 20, Epic = 30, Legendary = 40);
ENUM(StaffSkinStatus, Locked = 10, Unlocked = 20, Dressed = 30);

namespace StaffSkinExtensions {
AgentType GetAgentType(StaffSkin skin);  // throws for `Default`
constexpr bool IsObtainable(StaffSkinRarity rarity) { return rarity >= StaffSkinRarity::Rare; }
}  // namespace StaffSkinExtensions

// What a designer decides about a look.
class StaffSkinConfig : public Asset {
public:
    StaffSkin staffSkin{};
    StaffSkinRarity rarity{};
    CenterType restriction = CenterType::Center5;  // who reaches it wins a look of `Progress`
    std::vector<Address<Template>> sources;        // the same faces in each look, in the same order
    Address<Sprite> picture, offerPicture, offerPortrait, offerIcon;
    LocalizableText title, description;
    FIELDS(staffSkin, rarity, restriction, sources, picture, offerPicture, offerPortrait, offerIcon, title,
           description);
    ::AgentType AgentType() const { return StaffSkinExtensions::GetAgentType(staffSkin); }
};

// A look in the player's collection.
class StaffSkinInstance : public Object {
public:
    StaffSkinInstance(Ref<StaffSkinConfig> config, StaffSkinStatus status)
        : config(std::move(config)), status(status) {}
    const StaffSkinConfig& Config() const { return *config; }
    StaffSkin SkinId() const { return config->staffSkin; }
    StaffSkinRarity Rarity() const { return config->rarity; }

    const Reactive<StaffSkinStatus>& StatusProperty() const { return status; }
    StaffSkinStatus Status() const { return status.Value(); }
    bool IsLocked() const { return Status() == StaffSkinStatus::Locked; }
    bool IsDressed() const { return Status() == StaffSkinStatus::Dressed; }
    bool IsRestricted() const;  // its center has not been reached

private:
    friend class SkinsMechanicController;
    Ref<StaffSkinConfig> config;
    Reactive<StaffSkinStatus> status;
};
