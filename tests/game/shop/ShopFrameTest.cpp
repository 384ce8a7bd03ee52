#include "core/game/GameSettings.h"
#include "data/CurrencyID.h"
#include "engine/files/Files.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "shop/CRMOfferMenu.h"
#include "shop/UberShop.h"
#include "tests/game/level/LevelLife.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"

using Shop = Component_NGUI_UberShop;
using enum ShopButtonID;

namespace {
struct ShopFrame : LevelLife {
    void SetUp() override {
        LevelLife::SetUp();
        std::string folder = Places::Data() + "/operator";
        Files::MakeFolder(folder);
        Files::Write(folder + "/Frame.node", k_frame);
        Files::Write(folder + "/Offered.node", k_offered);
        Places::AddOverlay(folder);
        Play();
    }
    /// Used instead of the game's own.
    static Ref<Node> OpenFrame() {
        DestroyNow(Shop::Instance()->GetNode());
        Ref<Node> frame = FindTemplate("Frame")->Create();
        RunFrame();
        Shop::Instance()->ShowUberShop();
        RunFrame();
        return frame;
    }
    static bool IsChosen(const Ref<Node>& frame, const char* tab) {
        return frame->Find("Inside")->Find(tab)->Find("On")->IsActiveSelf();
    }
    /// The header of the open dialog.
    static std::string Told() {
        auto dialog = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        return dialog ? dialog->HeaderText : "";
    }

    /// Its tabs are gems, offers and homes.
    static constexpr const char* k_frame = R"({
        "name": "Frame",
        "Component_NGUI_UberShop": {"Frame": "Inside", "HudButton": "Way", "TabButtons": ["Inside/Gems", "Inside/Offers", "Inside/Homes"]},
        "children": [
            {"name": "Way", "Component_NGUI_ShopButton": {"Button_Pip": "Pip", "Button_PipCount": "Pip"}, "children": [{"name": "Pip", "UiLabel": {}}]},
            {"name": "Inside", "active": false, "children": [
                {"name": "Gems", "UiTouchBox": {}, "UiButton": {}, "Component_NGUI_UberShop_Tab": {"Tab": "IapShop", "m_button": ".", "SelectedSprite": "On"}, "children": [{"name": "On"}]},
                {"name": "Offers", "UiTouchBox": {}, "UiButton": {}, "Component_NGUI_UberShop_Tab": {"Tab": "CrmShop", "m_button": ".", "SelectedSprite": "On"}, "children": [{"name": "On"}]},
                {"name": "Homes", "UiTouchBox": {}, "UiButton": {}, "Component_NGUI_UberShop_Tab": {"Tab": "BuildingShop", "m_button": ".", "SelectedSprite": "On"}, "children": [{"name": "On"}]}
            ]}
        ]})";
    static constexpr const char* k_offered = R"({
        "name": "Offered", "Component_NGUI_CRMOfferMenu_Item": {"itemIcon": "Icon", "m_itemDesc": "Text"},
        "children": [{"name": "Icon", "UiSprite": {"sprite": ""}}, {"name": "Text", "UiLabel": {}}]})";
};
}  // namespace

TEST_F(ShopFrame, GemAndOfferTabsAreNeitherMarkedNorRemembered) {
    Ref<Node> frame = OpenFrame();
    Shop::Instance()->OnTabClicked(BuildingShop);
    EXPECT_TRUE(IsChosen(frame, "Homes"));

    GameSettings::S().NoPurchaseModeOn = true;
    Shop::Instance()->OnTabClicked(IapShop);
    RunFrame();
    EXPECT_EQ(Told(), ScriptLocalization::Script::Dialog_PurchaseFail_NoPurchaseMode_Title());
    EXPECT_TRUE(IsChosen(frame, "Homes")) << "nothing has opened above them";
    GameSettings::S().NoPurchaseModeOn = false;

    for (ShopButtonID tab : {IapShop, CrmShop}) {
        Shop::Instance()->OnTabClicked(tab);
        for (const char* each : {"Gems", "Offers", "Homes"}) EXPECT_FALSE(IsChosen(frame, each)) << each;
        Shop::Instance()->CloseShopClicked();
        Shop::Instance()->ShowUberShop();
        EXPECT_TRUE(IsChosen(frame, "Homes"));
    }
}

TEST_F(ShopFrame, AnOfferedObjectIsShownWithItsCount) {
    Ref<Node> row = FindTemplate("Offered")->Create();
    auto text = [&](const char* item, int count) {
        row->GetComponent<Component_NGUI_CRMOfferMenu_Item>()->SetInfo(item, count);
        return row->Find("Text")->GetComponent<UiLabel>()->Text();
    };
    EXPECT_EQ(text("Chest_3", 2), MatchObjectDefinition::Find("Chest_3")->Name() + " x2");
    EXPECT_EQ(text("Unknown", 1), "Unknown x1");
}

TEST_F(ShopFrame, OpeningTheRightTabHidesTheInvitationToSpend) {
    auto hud = InLevel_UIEventHandler::Instance();
    const struct {
        CurrencyID currency;
        ShopButtonID tab;
        Ref<Component_NGUI_UITransition> banner;
    } cases[] = {{CurrencyID::Emblems, EggShop, hud->Obj_EggButtonSpendBannerTransitioner},
                 {CurrencyID::Stone, BuildingShop, hud->Obj_BuildButtonSpendBannerTransitioner}};
    Shop::Instance()->ShowUberShop();
    Shop::Instance()->OnTabClicked(ChestShop);
    for (const auto& each : cases) {
        InLevel_UIEventHandler::ShowSpendBanner(each.currency);
        for (int frame = 0; frame < 30; ++frame) RunFrame();
        ASSERT_EQ(each.banner->State(), UIStateTransitionID::DelayBeforeTransitionOut);
        Shop::Instance()->OnTabClicked(each.tab);
        EXPECT_EQ(each.banner->State(), UIStateTransitionID::TransitionOut);
    }
}
