#include "loot/views/RewardViews.h"

#include "engine/input/Input.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "tests/game/ui/UiTesting.h"

struct RewardViews : GameScreen {
    Ref<Node> Add(const char* name) { return AddChild(screen->Find("Interface/HUD"), FindTemplate(name)); }
    static std::string Shown(const Ref<Node>& row) {
        std::string shown;
        for (const char* part : {"Yes", "No", "Star", "Stars", "Elite", "Exalted"})
            if (row->Find(part)->IsActiveSelf()) shown += std::string(part) + " ";
        return shown;
    }
};

TEST_F(RewardViews, ARowShowsWhichTierItBelongsTo) {
    auto owned = std::make_unique<MatchObjectDefinition>();
    MatchObjectDefinition& chest = *owned;
    chest.PrefabName = "Chest_3";
    chest.Rarity = Rarity::Of(RarityID::Rare);
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(owned));
    struct Case {
        RewardTierID tier;
        bool enabled;
        const char* shown;
    };
    for (const Case& each : {Case{RewardTierID::Free, true, "Yes "},
                             {RewardTierID::Elite, false, "No Star Elite "},
                             {RewardTierID::Exalted, true, "Yes Stars "}}) {
        Ref<Node> row = Add("NGUI_RewardMenu_Scroll_Item");
        row->GetComponent<Component_NGUI_RewardScrollItem>()->SetInfo(chest, each.tier, each.enabled);
        EXPECT_EQ(Shown(row), each.shown);
        Color name = row->Find("Name")->GetComponent<UiLabel>()->Style().color;
        EXPECT_EQ(name.b > name.r + 0.2f, each.enabled) << "rare rewards are blue, unavailable ones grey";
        EXPECT_EQ(
            row->Find("Icon")->GetComponent<Component_NGUI_DrawnObjectIcon>()->PrefabNameOfDrawnObject(),
            "Chest_3");
    }
}

TEST_F(RewardViews, AHintShowsUnderThePointer) {
    Ref<Node> hint = Add("RewardObject")->Find("Hint");
    Run();
    inject::Mouse({640, 360}, false);
    Run();
    EXPECT_TRUE(hint->IsActiveSelf());
    inject::Mouse({20, 360}, false);
    Run();
    EXPECT_FALSE(hint->IsActiveSelf());
}
