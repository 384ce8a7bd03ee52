#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/DiscoveryChain.h"
#include "tests/game/objects/merge/Merging.h"
#include "ui/HUDButtonSpotManager.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"
#include "worldmap/discoveries/ScrollItem_ItemDiscovered.h"

using enum DiscoveryItemStateID;

/// Seeds, sprouts and flowers are one family.
struct Discoveries : Merging {
    void SetUp() override {
        Merging::SetUp();
        int position = 0;
        for (const char* name : {"Seed", "Sprout", "Flower"}) Join(name, ++position);
    }
    static void Join(const std::string& name, int position) {
        MatchObjectDefinition& kind = Kind(name);
        kind.HasChain = true;
        kind.EnglishChainName = "Plants";
        kind.ChainPosition = kind.VisibleLevel = position;
        kind.ChainObj = DiscoveryChain::AddToChain(&kind);
    }
    static std::string Found() {
        std::string names;
        for (const auto& kind : Menu_ItemsDiscovered::S().NewDiscoveryList) names += kind->PrefabName + " ";
        return names;
    }
};

TEST_F(Discoveries, TheFirstOfAKindIsDiscoveredOnlyDuringPlay) {
    Play({"####", "####"});
    level->m_state = LevelStateID::Complete;
    Put("Seed", 0, 0);
    RunFrame();
    EXPECT_EQ(Found(), "");
    level->m_state = LevelStateID::Playing;
    Put("Sprout", 1, 0);
    Put("Seed", 2, 0);
    Put("Sprout", 3, 0);
    Put("Spark", 0, 1);  // has no family
    RunFrame();
    EXPECT_EQ(Found(), "Sprout Seed ");
    EXPECT_EQ(HUDButtonSpotManager::GetButtonThatShouldBeShowing(), HUDButtonSharedSpotIDs::Discovery);

    Menu_ItemsDiscovered::MarkDiscovered(&Kind("Sprout"));
    Put("Sprout", 1, 1);
    RunFrame();
    EXPECT_EQ(Found(), "Seed ");
    level->m_state = LevelStateID::Defeat;
    EXPECT_EQ(HUDButtonSpotManager::GetButtonThatShouldBeShowing(), HUDButtonSharedSpotIDs::NONE);
}

TEST_F(Discoveries, CardsDescribeOnlyTheNextObjectsToDiscover) {
    Places::SetPackage("build/package");
    int position = 3;
    for (const char* name : {"Mushroom_2", "Mushroom_3", "Mushroom_4", "Mushroom_5", "Mushroom_6"}) {
        auto kind = std::make_unique<MatchObjectDefinition>();
        kind->PrefabName = name;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        Join(name, ++position);
    }
    const DiscoveryChain& family = *Kind("Seed").ChainObj;
    for (int i = 0; i < 5; ++i) family.Chain[size_t(i)]->m_discoveryState = Discovered;
    std::string told;
    for (int i = 5; i < 8; ++i) {
        Ref<Node> card = FindTemplate("NGUI_ItemDiscovered_Scroll_Item")->Create();
        card->GetComponent<ScrollItem_ItemDiscovered>()->SetInfo(family.Chain[size_t(i)], i == 7);
        told += card->Find("About")->IsActiveSelf() ? "+" : "-";
    }
    EXPECT_EQ(told, "++-");
}
