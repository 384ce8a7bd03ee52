#pragma once
#include "data/CurrencyID.h"

/// The names of templates that more than one folder uses, each written only once.
struct TemplateNames {
    static constexpr const char* kPrefabName_Root = "Root";  // an empty node for things created by code
    static constexpr const char* kPrefabName_GroundGrid = "SkewedGrid";
    static constexpr const char* kPrefabName_Currency_Premium = "Premium_1_Root";
    static constexpr const char* kPrefabName_Currency_Energy = "Energy_1";
    static constexpr const char* kPrefabName_Enemy_Zomblin_1_Root = "Zomblin_1_Root";
    static constexpr const char* kPrefabName_Zozi_Ship = "Zozi_Ship";
    static constexpr const char* kPrefabName_TextInfoNormal_Base = "FloatingTextPro_InfoNormal_";  // + style
    static constexpr const char* kPrefabName_ProgressBar_InWorld_HealLand =
        "NGUI_InWorld_ProgressMeter_HealLand";
    static constexpr const char* kPrefabName_Leaderboard_PlayerItem = "ZoLeaderboard_PlayerItem";

    /// By rarity, starting with the common one.
    static constexpr const char* kPrefabNames_LootOrbs[] = {"Loot_Orb_1_Root", "Loot_Orb_2_Root",
                                                            "Loot_Orb_3_Root", "Loot_Orb_4_Root",
                                                            "Loot_Orb_5_Root", "Loot_Orb_6_Root"};
    static constexpr const char* kPrefabName_LootOrb1 = kPrefabNames_LootOrbs[0];
    static constexpr const char* kPrefabNames_Gems[] = {"Premium_1_Root", "Premium_2_Root", "Premium_3_Root"};
    /// What may appear on healed land.
    static constexpr const char* kPrefabNames_DeathToLife[] = {
        "Loot_DeathToLife_Flowers1_1x1", "Loot_DeathToLife_Trees1_1x1", "Loot_DeathToLife_Stones1_1x1",
        "Loot_DeathToLife_Misc1_1x1"};
    /// A goal's reward, by its star index minus one.
    static constexpr const char* kPrefabNames_FallenStars[] = {"Fallen_Star_1",
                                                               "Fallen_Star_2",
                                                               "Fallen_Star_3",
                                                               "Fallen_Star_4",
                                                               "Fallen_Star_5",
                                                               "Fallen_Star_0",
                                                               "Stone_Steam_Zomblin_5_Root"};
    /// Of the usual family and of the year beast's, by rising strength; dynamic ones can have any strength.
    static constexpr const char* kPrefabNames_LifeParticles[2][5] = {
        {"Life_Particle_1_Root", "Life_Particle_2_Root", "Life_Particle_3_Root", "Life_Particle_4_Root",
         "Life_Particle_5_Root"},
        {"Life_CNNY_1_Root", "Life_CNNY_2_Root", "Life_CNNY_3_Root", "Life_CNNY_4_Root", "Life_CNNY_5_Root"}};
    static constexpr const char* kPrefabName_DynamicLifeParticles[] = {"Life_Particle_Dynamic_Root",
                                                                       "Life_CNNY_Dynamic_Root"};

    /// The sparks when a currency reaches its counter; null for a currency without any.
    static constexpr const char* CurrencyHitUIParticles(CurrencyID currency) {
        switch (currency) {
            case CurrencyID::Emblems: return "ParticleRoot_EmblemHitUI";
            case CurrencyID::Stone: return "ParticleRoot_StoneHitUI";
            case CurrencyID::Premium: return "ParticleRoot_PremiumHitUI";
            case CurrencyID::Energy: return "ParticleRoot_EnergyHitUI";
            default: return nullptr;
        }
    }
};
