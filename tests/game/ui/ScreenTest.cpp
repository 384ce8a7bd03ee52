#include <algorithm>

#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "engine/drawing/Camera.h"
#include "engine/platform/Device.h"
#include "engine/templates/TreeBuilder.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/GuiManager.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/ToastMgr.h"
#include "shop/ShopMenu.h"
#include "tests/game/ui/UiTesting.h"
#include "ui/Component_NGUI_AutoCenterChild.h"
#include "ui/Component_StaysInView.h"
#include "ui/HUD_HelpshiftMailPip.h"
#include "ui/LevelCurtain.h"
#include "ui/ToggleDisabledToast.h"

TEST_F(GameScreen, ToastsAreStackedUntilTheyHaveBeenRead) {
    Ref<Node> manager = FindTemplate("ToastManager")->Create(screen);
    auto shown = [&] { return manager->GetComponentsInChildren<PoolItem>(); };
    const std::string longText =
        "Nothing was saved, because the disk is full and nobody knows why. Please find out who has filled "
        "it.";
    for (int i = 0; i < 7; ++i) ToastMgr::Toast(i ? "saved " + std::to_string(i) : longText);
    Run(1);
    ASSERT_EQ(shown().Count(), 7) << "more than the prepared ones";
    List<float> places;
    for (Ref<PoolItem> item : shown()) places.Add(item->GetNode()->LocalPosition().y);
    places.Sort();
    for (int i = 1; i < places.Count(); ++i) EXPECT_GT(places[i], places[i - 1] + 70);
    EXPECT_LT(places[5], places[6] - 120) << "a long text takes two lines";
    Run(150);
    EXPECT_EQ(shown().Count(), 0);

    // It is used again, and is as wide as its text needs.
    for (int i = 0; i < 2; ++i) {
        ToastMgr::Toast(longText);
        ASSERT_EQ(shown().Count(), 1) << "the same text isn't shown twice";
        EXPECT_EQ(shown()[0]->GetNode()->LocalPosition().y, 0);
        EXPECT_GT(shown()[0]->Height(), 120);
        EXPECT_LE(shown()[0]->GetComponentInChildren<UiLabel>()->TextRect().width, 1300);
    }
    Run(60);
    ToastMgr::Toast("news");
    ASSERT_EQ(shown().Count(), 1) << "texts that were read make room for new ones";
    EXPECT_EQ(shown()[0]->GetNode()->LocalPosition().y, 0);
    EXPECT_EQ(manager->GetComponentsInChildren<PoolItem>(true).Count(), 7);

    Ref<Node> second = FindTemplate("ToastManager")->Create(screen);
    Run(1);
    EXPECT_FALSE(second) << "the first one is kept";
    EXPECT_TRUE(ToastMgr::Instance());
}

TEST_F(GameScreen, DisabledChoicesExplainWhy) {
    Ref<Node> manager = FindTemplate("ToastManager")->Create(screen);
    Ref<Node> choice = FindTemplate("Magic_Feature")->Create(screen);
    auto toggle = choice->GetComponent<UiToggle>();
    auto why = choice->GetComponent<ToggleDisabledToast>();
    why->ToastString = "Not before {0}.";
    why->ToastParams = {"noon"};
    toggle->SetEnabled(false);
    auto tap = [](const Ref<Node>& node) {
        for (auto part : node->GetComponents<IUiTouchable>()) part->OnUiPress(true);
        for (auto part : node->GetComponents<IUiTouchable>()) part->OnUiClick();
    };
    tap(choice);
    EXPECT_FALSE(toggle->IsChosen());
    auto toasts = manager->GetComponentsInChildren<PoolItem>();
    ASSERT_EQ(toasts.Count(), 1);
    EXPECT_EQ(toasts[0]->GetComponentInChildren<UiLabel>()->Text(), "Not before noon.");
    toggle->SetEnabled(true);
    toggle->Changed.Add({toggle.Get(), [&](bool) { toggle->SetEnabled(false); }});  // as for sold-out goods
    tap(choice);
    EXPECT_TRUE(toggle->IsChosen());
    EXPECT_EQ(manager->GetComponentsInChildren<PoolItem>().Count(), 1);

    Localization::Initialize();
    Ref<Node> ticket = FindTemplate("NGUI_ShopMenu_Scroll_Item")->Create(screen);
    ticket->GetComponent<UiButton>()->SetUsable(false);
    tap(ticket);
    auto isTold = [](const Ref<PoolItem>& toast) { return toast->Says("You don't have enough for that."); };
    EXPECT_TRUE(std::ranges::any_of(manager->GetComponentsInChildren<PoolItem>().Items(), isTold));

    // Players who have enough gems are told that the gems are locked.
    GameSettings::S().NoPurchaseModeOn = true;
    MatchObjectDefinition nest;
    ShopMenu_ItemDefinition row;
    row.ObjectDef = &nest;
    row.CurrencyType = CurrencyID::Premium;
    row.BaseCost = 1;
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 1);
    ticket->GetComponent<ShopTicket>()->SetInfo(&row);
    EXPECT_FALSE(ticket->GetComponent<UiButton>()->IsUsable());
    tap(ticket);
    Run();
    ASSERT_TRUE(View());
    EXPECT_EQ(PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()->BodyText,
              "Spending gems is switched off in the settings.");
}

TEST_F(GameScreen, ToastsAreToldWhenALoadBegins) {
    Ref<ToastMgr> manager = FindTemplate("ToastManager")->Create(screen)->GetComponent<ToastMgr>();
    int heard = 0;
    manager->OnResetCamera.Add({manager.Get(), [&] { ++heard; }});
    DestroyNow(screen);
    screen = FindTemplate("Level_HUD")->Create();
    LevelCurtain::Current()->Close("Level");
    EXPECT_EQ(heard, 1);
}

TEST_F(GameScreen, TheCurtainReopensIfThePlayerStaysAfterAll) {
    DestroyNow(screen);
    screen = FindTemplate("Level_HUD")->Create();
    Ref<LevelCurtain> curtain = LevelCurtain::Current();
    Game::S().GameState = GameStateID::WorldMap;
    curtain->Close("Leaving");
    curtain->SetText("Staying");
    EXPECT_EQ(curtain->GetComponentInChildren<UiLabel>()->Text(), "Staying");
    Run(150);
    EXPECT_TRUE(curtain->IsClosed());
    curtain->Open();
    Run(150);
    EXPECT_FALSE(curtain->GetNode()->IsActiveSelf());
}

TEST_F(GameScreen, PagesRotateFromWhereThePlayerLeftThem) {
    Ref<Node> view = FindTemplate("Hud_Events")->Create(screen)->Find("Pages");
    Ref<Node> grid = view->Find("Buttons");
    std::vector<Ref<Node>> pages;
    for (int i = 0; i < 5; ++i) pages.push_back(Node::Create("page", grid));
    pages[4]->SetActive(false);
    auto turns = view->GetComponent<Component_NGUI_AutoCenterChild>();
    constexpr int k_framesOfAPage = 60 * 60;
    Run(k_framesOfAPage + 60);
    EXPECT_EQ(turns->LastIndex.Get(), 0);
    grid->GetComponent<UiCenterOnChild>()->CenterOn(pages[2]);  // like the end of a drag
    Run(k_framesOfAPage / 2);
    EXPECT_EQ(turns->LastIndex.Get(), 2);
    Run(k_framesOfAPage);
    EXPECT_EQ(turns->LastIndex.Get(), 3);
    Run(k_framesOfAPage);
    EXPECT_EQ(turns->LastIndex.Get(), 0) << "the last page isn't available now";
}

TEST_F(GameScreen, PagesRotateAgainAfterAFilm) {
    Ref<Node> view = FindTemplate("Hud_Events")->Create(screen)->Find("Pages");
    Ref<Node> grid = view->Find("Buttons");
    for (int i = 0; i < 4; ++i) Node::Create("page", grid);
    auto turns = view->GetComponent<Component_NGUI_AutoCenterChild>();
    constexpr int k_framesOfAPage = 60 * 60;
    Run(k_framesOfAPage + 60);
    int before = turns->LastIndex.Get();
    Run(k_framesOfAPage + 60);
    EXPECT_NE(turns->LastIndex.Get(), before) << "without a film";
    before = turns->LastIndex.Get();
    screen->SetActive(false);  // as if a film hid the screen
    Run(60);
    screen->SetActive(true);
    Run(2 * k_framesOfAPage + 60);
    EXPECT_NE(turns->LastIndex.Get(), before) << "after a film";
}

TEST_F(GameScreen, NumbersCountUpInSteps) {
    Ref<UiLabel> label = Node::Create("label", screen)->AddComponent<UiLabel>();
    struct Case {
        const char *from, *to;
        uint64_t target;
        bool isCurrency;
    };
    for (Case each :
         {Case{"1,000", "1,004", 1100, false}, Case{"10", "11", 11, false}, Case{"1000", "960", 0, false},
          Case{"1000", "500", 0, true}, Case{"12", "12", 12, false}, Case{"many", "many", 5, false}}) {
        label->SetText(each.from);
        bool hasMoved = each.isCurrency ? GuiManager::UpdateCurrencyIncrementally(label, each.target)
                                        : GuiManager::UpdateUINumberIncrementally(label, each.target);
        EXPECT_EQ(label->Text(), each.to) << each.from;
        EXPECT_EQ(hasMoved, label->Text() != each.from) << each.from;
    }
}

TEST_F(GameScreen, SignsOnTheBoardKeepClearOfTheFrame) {
    Ref<Node> eye = Node::Create("camera");
    Ref<Camera> camera = eye->AddComponent<Camera>();
    camera->SetSize(7.2f);  // 100 of the screen's units each
    camera->SetMain(true);
    Ref<Node> sign = Node::Create("sign");
    sign->SetLocalPosition({0, 5.5f});
    MatchObjectDefinition kind;
    kind.RequiresCellPlacement = false;
    auto object = sign->AddComponent<DrawnObject>();
    object->Definition = &kind;
    sign->AddComponent<Component_KeepsOffFrame>();
    Run(1);
    EXPECT_NEAR(sign->Position().y, 4.75f, 1e-3f) << "below the tags on the thread";
    eye->SetLocalPosition({0, -1.5f});
    Run(30);
    EXPECT_GE(sign->Position().y, 5.7f - 1e-3f) << "outside the screen, not behind a tag";
    eye->SetLocalPosition({0, 3});
    Run(30);
    EXPECT_NEAR(sign->Position().y, 5.5f, 1e-3f);
    EXPECT_EQ(sign->LocalPosition(), Vector3()) << "only the node for animations moves";

    eye->SetLocalPosition({0, -30});
    Run(30);
    EXPECT_FALSE(camera->View().Contains(sign->Position()));
    sign->GetComponent<Component_KeepsOffFrame>()->SetAsksForTap(true);
    Run(30);
    EXPECT_TRUE(camera->View().Contains(sign->Position())) << "it waits at the edge";
    Ref<Node> nearer = Node::Create("nearer");
    nearer->SetLocalPosition({0, -15});
    nearer->AddComponent<Component_KeepsOffFrame>()->SetAsksForTap(true);
    Run(30);
    EXPECT_FALSE(camera->View().Contains(sign->Position())) << "only one at a time";
    EXPECT_TRUE(camera->View().Contains(nearer->Position()));
    DestroyNow(nearer);
    DestroyNow(object->m_root);
}

TEST_F(GameScreen, SignsOnTheBoardKeepClearOfEachOther) {
    Ref<Node> eye = Node::Create("camera");
    Ref<Camera> camera = eye->AddComponent<Camera>();
    camera->SetSize(7.2f);
    camera->SetMain(true);
    TreeBuilder builder("signs", [](std::string_view) { return Json(); });
    auto signAt = [&](Vector3 place) {
        Ref<Node> sign = builder.Build(
            Json::Parse(R"({"Component_KeepsOffFrame": {"sign": [-1, 0, 2, 1], "way": [4, 4]}})"), nullptr);
        sign->SetLocalPosition(place);
        sign->SetActive(true);
        return sign;
    };
    Ref<Node> inView = signAt({8.5f, 0}), aside = signAt({11, 0.5f});
    Run(30);
    EXPECT_EQ(inView->Position().x, 8.5f);
    EXPECT_GT(aside->Position().x, 12.8f) << "at the edge it would cover the other one";
    inView->SetActive(false);
    Run(30);
    EXPECT_LT(aside->Position().x, 10) << "there is room now";

    aside->GetComponent<Component_KeepsOffFrame>()->SetAsksForTap(true);
    eye->SetLocalPosition({0, -30});
    Run(30);
    EXPECT_TRUE(camera->View().Contains(aside->Position()));
    camera->SetSize(1.5f);
    Run(30);
    EXPECT_FALSE(camera->View().Contains(aside->Position())) << "it would cover the zoomed view";
}

TEST_F(GameScreen, PositionsOnTheScreenConvertToTheBoard) {
    Ref<Node> eye = Node::Create("camera");
    eye->SetLocalPosition({100, 50, -10});
    Ref<Camera> camera = eye->AddComponent<Camera>();
    camera->SetSize(3.6f);  // 100 pixels per unit
    camera->SetMain(true);
    Rect box = GuiManager::GetScreenSpaceRectOfSize(281, 1000);
    EXPECT_EQ(Vector2(box.x, box.y), Vector2(499, 0)) << "in whole pixels, and always inside";
    EXPECT_EQ(Vector2(box.width, box.height), Vector2(281, 1000));
    Rect region = GuiManager::GetScreenSpaceRectByRatio(0.25f, 0.5f, 0.7504f, 1);
    EXPECT_EQ(Vector2(region.x, region.y), Vector2(320, 360));
    EXPECT_EQ(Vector2(region.width, region.height), Vector2(640, 360)) << "in whole pixels, too";
    Rect upperHalf = GuiManager::GetWorldSpaceRectOfScreenByRatio(0, 0.5f, 1, 1);
    EXPECT_NEAR(upperHalf.x, 93.6f, 1e-3f);
    EXPECT_NEAR(upperHalf.y, 53.6f, 1e-3f) << "the upper edge";
    EXPECT_NEAR(upperHalf.height, -3.6f, 1e-3f);
    Ref<Node> part = Node::Create("part", screen->Find("Interface/HUD"));
    part->SetLocalPosition({200, -400});
    Vector3 behind = GuiManager::GetWorldPositionOfGUI(part);
    EXPECT_NEAR(behind.x, 101, 1e-3f);
    EXPECT_NEAR(behind.y, 48, 1e-3f);
    Ref<Node> toasts = FindTemplate("ToastManager")->Create();  // has its own root and camera
    const Ref<Node> root = GuiManager::UIRoot(), eyeOfUI = GuiManager::UICamera()->GetNode();
    for (bool isShown : {false, true}) {
        GuiManager::ToggleUI();
        EXPECT_EQ(root->IsActiveInTree(), isShown);
        EXPECT_EQ(GuiManager::UIRoot(), root);
        EXPECT_EQ(GuiManager::UICamera()->GetNode(), eyeOfUI);
    }
    DestroyNow(toasts);
    DestroyNow(screen);
    Ref<Node> next = FindTemplate("SceneInterface")->Create();
    EXPECT_EQ(GuiManager::UICamera()->GetNode(), next->Find("UiCamera")) << "each scene has its own";
}

TEST_F(GameScreen, WidgetsAroundTheBoardKeepClearOfANotch) {
    DestroyNow(screen);
    Screen::Resize(1920, 1080);
    Device::SetNotch(88, 60);
    screen = FindTemplate("Level_HUD")->Create();
    auto placeOf = [&](const char* part) {
        Run(2);
        return screen->Find("Interface/HUD/Frame/" + std::string(part))->LocalPosition().x;
    };
    float purse = placeOf("Purse"), record = placeOf("Record");
    ToastMgr::Instance()->SetNotchUI(true);
    EXPECT_EQ(placeOf("Purse"), purse + 117);
    EXPECT_EQ(placeOf("Record"), record - 80);
    ToastMgr::Instance()->SetNotchUI(false);
    EXPECT_EQ(placeOf("Purse"), purse) << "the player wants to use the whole screen";
}

TEST_F(GameScreen, AHeadlineStaysBelowTheTagsOfAnEvent) {
    DestroyNow(screen);
    screen = FindTemplate("Level_HUD")->Create();
    Ref<Node> headline = screen->Find("Interface/HUD/Headline"),
              row = screen->Find("Interface/HUD/Frame/EventRow");
    auto height = [&](bool hasTags) {
        for (Ref<Node> place : row->Children()) place->SetActive(false);
        if (hasTags) AddChild(row, FindTemplate("UI_Tag"));
        headline->SetActive(true);
        Run(40);
        return headline->LocalPosition().y;
    };
    float free = height(false);
    EXPECT_EQ(height(true), free - 132);
}

TEST_F(GameScreen, WidgetsFitTheScreenOfATablet) {
    struct Case {
        int width, height;
        float scale;
        Vector2 size, whole;
        bool isTablet;
    };
    for (const Case& each : {Case{1280, 720, 1, {300, 100}, {2560, 1440}, false},
                             Case{1024, 768, 0.5f, {200, 150}, {1920, 1440}, true}}) {
        Screen::Resize(each.width, each.height);
        RunFrame();
        TreeBuilder builder("tablet", [](std::string_view) { return Json(); });
        Ref<Node> top = builder.Build(Json::Parse(R"({"name": "Top", "children": [
            {"name": "Row", "UiWidget": {}, "NGUITabletSupport": {"scaleWithoutZ": 0.5,
                "phone": {"width": 300, "height": 100}, "tablet": {"width": 200, "height": 150}}},
            {"name": "Scaled", "UiWidget": {"size": [70, 70]}, "NGUITabletSupport": {"scaleWithoutZ": 0.5, "OnlyScale": true,
                "phone": {"width": 300, "height": 100}, "tablet": {"width": 200, "height": 150}}},
            {"name": "Pictures", "TabletSupport": {"mobileSprite": "Phone", "padSprite": "Tablet"},
                "children": [{"name": "Phone", "UiSprite": {}}, {"name": "Tablet", "UiSprite": {}}]},
            {"name": "Veil", "UiWidget": {}, "ApplyScreenSize": {}}]})"),
                                      screen);
        ASSERT_EQ(builder.Problems(), std::vector<std::string>());
        top->SetActive(true);
        RunFrame();
        auto widget = [&](const char* name) { return top->Find(name)->GetComponent<UiWidget>(); };
        EXPECT_EQ(top->Find("Row")->LocalScale().x, each.scale);
        EXPECT_EQ(widget("Row")->Size(), each.size);
        EXPECT_EQ(top->Find("Scaled")->LocalScale().x, each.scale);
        EXPECT_EQ(widget("Scaled")->Size(), Vector2(70, 70));
        EXPECT_EQ(widget("Pictures/Phone")->IsEnabled(), !each.isTablet);
        EXPECT_EQ(widget("Pictures/Tablet")->IsEnabled(), each.isTablet);
        EXPECT_EQ(widget("Veil")->Size(), each.whole);
    }
}

TEST_F(GameScreen, ABadgeShowsUnreadAnswers) {
    Ref<Node> badge = Node::Create("badge", screen);
    Ref<UiSprite> mark = Node::Create("mark", badge)->AddComponent<UiSprite>();
    auto pip = badge->AddComponent<HUD_HelpshiftMailPip>();
    RunFrame();
    for (int unread : {0, 2, 0, 1}) {
        if (unread || mark->IsEnabled()) pip->OnMessageCount(unread);
        EXPECT_EQ(mark->IsEnabled(), unread > 0) << unread;
    }
}
