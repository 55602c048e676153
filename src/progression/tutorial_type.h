#pragma once
#include "engine/base/enum.h"

// Every lesson of the game, for saves and analytics: the names are sent as they stand here.
ENUM_OF(AuxiliaryTutorialType, uint8_t, None = 0,  //
        event_1_labor = 1, event_1_garage = 2, event_1_repeated = 3, event_1_welcome = 4,
        event_1_welcome_xmas_for_new_players = 5, event_1_welcome_xmas_for_old_players = 6,  //
        new_game_welcome = 10, new_game_information = 11, new_game_patron = 12, new_game_construction = 13,
        new_game_resources = 14, new_game_special_patients = 15, new_game_store_collection = 16,
        new_game_vip_campaign = 17, new_game_outbreak = 18, new_game_cured = 19, new_game_final = 30,  //
        relocation_center_2 = 50, relocation_center_3 = 51, relocation_center_4 = 52, relocation_center_5 = 53,
        relocation_center_6 = 54,                                            //
        event_2_welcome = 70, event_2_repeated = 71, event_2_shuttles = 72,  //
        headquarters = 100, periodic_quests = 101, interstitial = 102);
