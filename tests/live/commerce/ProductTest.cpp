#include "commerce/PremiumCurrencyPackDefinition.h"
#include "data/BinaryTable.h"
#include "engine/text/Localization.h"
#include "tests/game/objects/merge/Merging.h"

using Pack = PremiumCurrencyPackDefinition;

TEST(Products, GetTheirKindFromTheirIds) {
    struct Kind {
        const char* name;
        bool (Pack::*is)() const;
    };
    constexpr Kind kinds[] = {
        {"Land1", &Pack::IsPremiumLand},
        {"Land2", &Pack::IsPremiumLand2},
        {"Land3", &Pack::IsPremiumLand3},
        {"Land", &Pack::IsPremiumLandAdd},
        {"Starter", &Pack::IsStarterPack},
        {"Gift", &Pack::IsGiftPack},
        {"Dragons1", &Pack::IsBabyDragonPack},
        {"Dragons2", &Pack::IsBabyDragonPack2},
        {"Alarm", &Pack::IsAlarmBonus},
        {"EventOffer", &Pack::IsEventOffer},
        {"Chest", &Pack::IsTimedBundle},
        {"Bundle", &Pack::IsServerTimedBundle},
        {"Limited", &Pack::IsServerLimitShop},
        {"Offer", &Pack::IsCRMOffer},
        {"LandOffer", &Pack::IsCRMPremiumLandOffer},
        {"Magic", &Pack::IsMagicPoolBundle},
    };
    constexpr std::pair<const char*, const char*> products[] = {
        {"premium_land", "Land1"},
        {"premium_land_2b", "Land2 Land"},
        {"premium_land_3", "Land3 Land"},
        {"premium_land_7", "Land"},
        {"starter_pack", "Starter"},
        {"ItemLimit_Parcel_1", "Gift"},
        {"baby_dragons_1", "Dragons1"},
        {"baby_dragons_2", "Dragons2"},
        {"alarm_bonus_3", "Alarm"},
        {"event_offer", "EventOffer"},
        {"timedbundlechest_1", "Chest"},
        {"timelimit_offer_1", "Bundle"},
        {"SL_ZQCopper_128C", "Limited"},
        {"crm_offer_1", "Offer"},
        {"crm_premium_land_offer_1", "LandOffer"},
        {"MP_Refill", "Magic"},
        {"Gold_6_A", ""},
    };
    for (auto [id, expected] : products) {
        const Pack pack{.CindleID = id};
        std::string found;
        for (const Kind& kind : kinds)
            if ((pack.*kind.is)()) found += (found.empty() ? "" : " ") + std::string(kind.name);
        EXPECT_EQ(found, expected) << id;
    }
}

/// The question names something that the player knows: the object that they get, or the product.
TEST_F(Merging, ProductsAlwaysHaveAName) {
    Put("_Data_Catalog - Dragon Gems.bytes",
        ExcelTable{{"Cindle ID", "Name", "Icon Prefab", "Cost"},
                   {{2, {"seeds", "Seeds for sale", "Seed", "6.9"}}, {3, {"nameless", "", "", ""}}}}
            .ToBytes());
    Pack::LoadDefinitions();
    Localization::Import("Thing", "Term,en\nSeed,A seed\n");
    Kind("Seed").m_locKey_Name = "Thing/Seed";
    EXPECT_EQ(Pack::Find("seeds")->NameInQuestion(), "A seed");
    EXPECT_EQ(Pack::Find("seeds")->Name(), "Seeds for sale");
    EXPECT_EQ(Pack::Find("seeds")->Price_CN, 6);
    EXPECT_EQ(Pack::Find("nameless")->NameInQuestion(), "未定义商品nameless");
}
