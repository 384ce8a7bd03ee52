#include <fmt/format.h>

#include "core/app/Context.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "loot/Currencies.h"
#include "loot/eggbank/Modal_EggBank.h"
#include "loot/eggbank/ZoDecisionEggManager.h"
#include "objects/behaviours/CustomCalls.h"
#include "save/engine/ZoSaveLoad.h"
#include "shop/PurchaseHistoryManager.h"
#include "tests/game/objects/merge/Merging.h"

/// Jewelled eggs contain seeds, or offer a choice. Sprouts and flowers are in the category Plants.
struct EggBank : Merging {
    using Bank = ZoEggBankManager;
    using Decision = ZoDecisionEggManager;
    using Drops = ZoEggBankItemDropManager;
    using Names = std::vector<std::string>;

    void SetUp() override {
        Merging::SetUp();
        for (const char* name : {"JeweledEggNormal", "JeweledEggDecision", "EggBank", "EggBankMystery",
                                 "Magic_Coin_4_Root", "Magic_Coin_5_Root"}) {
            Put(std::string(name) + ".node",
                R"({"name": ")" + std::string(name) + R"(", "DrawnObject": {}})");
            auto kind = std::make_unique<MatchObjectDefinition>();
            kind->PrefabName = name;
            kind->Saves = true;
            MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        }
        Kind("JeweledEggNormal").m_baseSellValue = 20;
        Localization::Import("Thing", "Term,en\nSprout,Sprout\nFlower,Flower\n");
        for (const char* name : {"Sprout", "Flower"}) {
            Kind(name).m_locKey_Name = std::string("Thing/") + name;
            MatchObjectDefinition::S().CategoryObjects.GetOrAdd("Plants").Add(&Kind(name));
        }
        Drops::S().EggContent.Set(EggContentSlot::Unopened, {{"", {"Seed"}, "", 1}});
        Drops::S().MysteryEggLoots = {{"Gift", "Flower", 1, 3, 3}};
        SetPrice(R"({"isFlat": true, "value": 15})");
        Currencies::SetCurrencyAmount(CurrencyID::Premium, 20);
        Currencies::S().CurrencyCaps.Set(CurrencyID::Emblems, 100);
        Node::Create("camera")->AddComponent<Camera>()->SetMain(true);
    }
    using Merging::Put;

    static void SetPrice(const std::string& pricing) {
        Context::PutData("fcsettingsctx", "egg_bank",
                         Json::Parse(R"({"isEnabled": true, "pricing": )" + pricing + "}"), true);
    }
    static int Gems() { return Currencies::GetCurrencyAmount(CurrencyID::Premium); }
    void TapAnEgg() {
        Ref<DrawnObject> egg = Put("JeweledEggNormal", 0, 0);
        RunFrame();
        EXPECT_TRUE(CustomCalls::Run("CustomCall_JeweledEggTapped", egg));
        for (int i = 0; i < 3; ++i) RunFrame();
        EXPECT_FALSE(egg);
    }
};

TEST_F(EggBank, CollectsTappedEggsUntilItIsFull) {
    Play({"####"});
    Bank::LoadEggsFromSaveData(Names(5, "Seed"));
    int coins = Currencies::GetCurrencyAmount(CurrencyID::Emblems);
    TapAnEgg();
    EXPECT_TRUE(Bank::IsFull());
    EXPECT_TRUE(Bank::HasUnopenedEggs());
    EXPECT_EQ(Count("Magic_Coin_4_Root") + Count("Magic_Coin_5_Root"), 1);

    TapAnEgg();
    EXPECT_EQ(Bank::GetCollectedEggsCount(), 6);
    EXPECT_EQ(Count("Magic_Coin_4_Root") + Count("Magic_Coin_5_Root"), 1);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), coins + 20);

    int saves = ZoSaveLoad::S().saveCount;
    Bank::Reveal(Bank::GetEggAt(5));
    EXPECT_EQ(Bank::GetEggNames(), Names(6, "Seed"));
    RunFrame();
    EXPECT_GT(ZoSaveLoad::S().saveCount, saves) << "otherwise players could restart the game to draw again";
}

TEST_F(EggBank, ASaveRestoresAtMostSixKnownObjects) {
    LogCapture log;
    Bank::LoadEggsFromSaveData({"Seed", "Gone", "Flower", "Seed", "Seed", "Seed", "Sprout", "Sprout"});
    EXPECT_EQ(Bank::GetEggNames(), (Names{"Seed", "Flower", "Seed", "Seed", "Seed"}));
    EXPECT_TRUE(log.Has("[EggBank] Tried to load more than MaxEggs from save data, count=8"));
}

TEST_F(EggBank, EggsDropAsOftenAsTheirTableSays) {
    using Event = ZoEggBankItemDropEvent;
    auto shares = [](Event event) {
        std::map<int, int> counts;
        for (int i = 0; i < 4000; ++i) ++counts[Drops::TrySpawnEggBankItems(event).Count()];
        std::string text;
        for (auto [count, times] : counts) text += fmt::format("{}: {}, ", count, (times + 200) / 400);
        return text;
    };
    Drops::S().DropChances = {{Event::DailyChest, {{"", 0.3f, 1}, {"", 0.1f, 2}}},
                              {Event::Zozi, {{"", 1, 1}, {"", 1, 2}}}};
    EXPECT_EQ(shares(Event::DailyChest), "0: 6, 1: 3, 2: 1, ");
    EXPECT_EQ(shares(Event::None), "0: 10, ");
    LogCapture log;
    EXPECT_EQ(shares(Event::Zozi), "1: 5, 2: 5, ");
    EXPECT_TRUE(log.Has("It appears to be more then 100% in total"));
}

TEST_F(EggBank, AChoiceOffersThreeObjectsAndStaysUntilItIsMade) {
    Bank::LoadEggsFromSaveData({"JeweledEggDecision", "Seed"});
    auto& content = Drops::S().EggContent;
    GlobalHelpers::SeedRandom(1);  // one seed in 500 draws the same thing until the game gives up
    // Copies, of which only the seed will do; then the plant that was bought, and finally the other one.
    content.Set(EggContentSlot::Decision1, {{"", {"Flower"}, "Dupe", 1}});
    content.Set(EggContentSlot::Decision2, {{"", {"Plants", "Stones"}, "Weighted", 1}});
    content.Set(EggContentSlot::Decision3, {{"", {"Plants"}, "", 1}});
    PurchaseHistoryManager::IncPurchaseCount(Kind("Flower").Name());
    auto offers = [] {
        return Names{Decision::GetEgg(EggContentSlot::Decision1), Decision::GetEgg(EggContentSlot::Decision2),
                     Decision::GetEgg(EggContentSlot::Decision3)};
    };
    EXPECT_EQ(offers(), (Names{"Seed", "Flower", "Sprout"}));
    EXPECT_FALSE(Decision::Submit()) << "nothing is selected";
    Decision::S().ProcessedEgg = Bank::GetEggAt(0);
    Decision::Select(EggContentSlot::Decision3);
    content.Clear();
    EXPECT_EQ(offers(), (Names{"Seed", "Flower", "Sprout"})) << "the offers don't change any more";
    EXPECT_TRUE(Decision::Submit());
    EXPECT_EQ(Bank::GetEggNames(), (Names{"Sprout", "Seed"}));
    EXPECT_FALSE(Decision::Submit());
    EXPECT_EQ(offers(), Names(3, "")) << "the next egg has new offers";
}

TEST_F(EggBank, ItsContentsComeInOneChest) {
    Play({"####", "####"});
    struct Case {
        std::string pricing;
        int eggs, gemsLeft, inChest;
    };
    for (const Case& each : {Case{R"({"isFlat": true, "value": 15})", 6, 5, 7},
                             {R"({"isFlat": false, "value": 3})", 5, 5, 5},
                             {R"({"isFlat": true, "value": 0})", 1, 20, 1}}) {
        SetPrice(each.pricing);
        Currencies::SetCurrencyAmount(CurrencyID::Premium, 20);
        Bank::LoadEggsFromSaveData(Names(size_t(each.eggs), "Sprout"));
        Modal_EggBank::CompletePurchase();
        EXPECT_EQ(Gems(), each.gemsLeft);
        EXPECT_EQ(Bank::GetCollectedEggsCount(), 0);
        RunFrame();
        ASSERT_EQ(Count("EggBank"), 1);
        Ref<DrawnObject> chest = DrawnObject::GetAllDrawnObjects().First();
        const LootBundle& loot = *chest->CustomLootBundle();
        ASSERT_EQ(loot.InstanceLoot.Count(), each.inChest);
        EXPECT_EQ(loot.InstanceLoot[0].m_prefabName, "Sprout");
        const SaveData_DrawnObject& last = loot.InstanceLoot[each.inChest - 1];
        EXPECT_EQ(last.m_prefabName, each.eggs == 6 ? "EggBankMystery" : "Sprout");
        if (each.eggs == 6) EXPECT_EQ(LootBundle(last.m_customLootData).PrefabLoot.Count(), 3);
        chest->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
    }
}

TEST_F(EggBank, NothingIsLostWithoutEnoughGemsOrRoom) {
    Play({"#"});
    Bank::LoadEggsFromSaveData({"Sprout"});
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 14);
    Modal_EggBank::CompletePurchase();
    EXPECT_EQ(Gems(), 14);
    EXPECT_EQ(Bank::GetCollectedEggsCount(), 1);

    Put("Seed", 0, 0);
    RunFrame();
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 15);
    Modal_EggBank::CompletePurchase();
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_EQ(Gems(), 0);
    EXPECT_EQ(Count("EggBank"), 0);
    EXPECT_EQ(Count("Loot_Orb_1_Root"), 1) << "it contains the chest";
}
