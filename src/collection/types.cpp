/*
 * Makes the classes of the card collection known to the type registry: cards, chests, skins, the
 * free card and the reward for cured patients. Entities and controllers are made from a type
 * alias, and the code that does so throws or logs an error when no class stands behind the alias.
 * The function therefore has to run before a save is loaded or an entity with these classes is set
 * up. It holds no state and calls nothing but the registration templates.
 */
#include "collection/types.h"

#include "collection/card_collection.h"
#include "collection/chest_mechanic.h"
#include "collection/free_card.h"
#include "collection/skins.h"
#include "collection/special_worker_cards.h"
#include "collection/zero_cured.h"
#include "core/register_type.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/timer_text.h"
#include "world/center_controller.h"

void RegisterCollectionTypes() {
    RegisterType<CardData>();
    RegisterType<CardCollectionSettings>();
    RegisterType<CardCollectionsStatus>();
    RegisterType<CardCollectionController>();
    RegisterType<ChestsSettings>();
    RegisterType<RegularChestsStatusComponent>();
    RegisterType<ChestMechanicController>();
    Register<ChestConfig>();
    Register<StaffSkinConfig>();
    RegisterType<GuildDefaultSkinComponent>();
    RegisterType<SkinsCollectionSettingsComponent>();
    RegisterType<SkinsMechanicSettingsComponent>();
    RegisterType<ActiveSkinsStatusComponent>();
    RegisterType<UnlockedSkinsComponent>();
    RegisterType<SkinsMechanicStatusComponent>();
    RegisterType<SkinOfferData>();
    RegisterType<SkinsShowcaseData>();
    RegisterType<SkinShowcaseData>();
    RegisterType<SkinChestData>();
    RegisterType<SkinsMechanicController>();
    Register<GrantRestrictedSkins>();
    RegisterType<FreeCardSettings>();
    RegisterType<FreeCardStatus>();
    RegisterType<FreeCardMechanic>();
    // These three belong together: when the mechanic is given its entity, it demands the settings
    // from the blueprint and adds the status if the entity has none.
    RegisterType<ZeroCuredSettings>();
    RegisterType<ZeroCuredStatus>();
    RegisterType<ZeroCuredMechanic>();

    // The configs from value_cards.h, among them the two cards with a pair of terms. Concrete
    // classes are listed, since their base ValueCardConfig is abstract. A new card needs its
    // config here as well as its class there.
    RegisterAll<RegularSubsidiesCardConfig, SpecialCareCardConfig, GovernmentSupportCardConfig,
                SponsorSupportCardConfig, TipsCardConfig, TemperedWorkersCardConfig, OutbreakCardConfig,
                PersonalMedicinesSupplyCardConfig, OrderliesHpCardConfig, OrderliesDamageCardConfig,
                OrderliesPerceptionCardConfig, TeamWorkCardConfig, QuickResponseCardConfig, SearchPartyCardConfig,
                RapidScanningCardConfig, ProfitableContractsCardConfig, ScientificConferencesCardConfig,
                StrongMixtureCardConfig, EffectiveManagersCardConfig, RecycledMaterialsCardConfig,
                AdvancedTechnologyCardConfig, HelicopterDeliveryCardConfig, ExperiencedMentorsCardConfig,
                ReliableSellerCardConfig, EqualityCardConfig, ResocializationCardConfig>();
    RegisterAll<SpecialOrderlyCardConfig, SpecialScientistCardConfig, TrevaneScientistCardConfig,
                DoctorStrangeCardConfig, XavierCardConfig, FastJanitorCardConfig, EngineerCardConfig, BuilderElfConfig,
                DunmerrowConfig, SpecialTherapistCardConfig, FastCookCardConfig>();
}
