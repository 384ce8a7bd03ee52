// What others know about an object: its guid, its place in a family, its order, and what is attached to it.
#include "Merging.h"
#include "board/camera/CameraManager.h"
#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/drawing/TextMesh.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_ObjectLabel.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObjectEventBus.h"
#include "tests/game/level/LevelLife.h"
#include "text/LanguageManager.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoCinematicController.h"

TEST_F(Merging, ListenersCanFollowAnObjectByItsGuid) {
    Play({"##"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    RunFrame();
    EXPECT_FALSE(DrawnObjectEventBus::GetEventBus(seed->Guid() + 1));
    int heard = 0;
    DrawnObjectEventBus::NormalFunction listen{listener.Get(), [&] { ++heard; }};
    auto bus = [&] { return DrawnObjectEventBus::GetEventBus(seed->Guid()); };
    for (int i = 0; i < 2; ++i) bus()->AddNormalEvent("Ripe", listen);
    bus()->TriggerEvent("Ripe");
    bus()->TriggerEvent(DrawnObjectEventBus::EVENT_TIMER_EXPIRED);
    EXPECT_EQ(heard, 1);
    bus()->RemoveNormalEvent("Ripe", listen);
    bus()->TriggerEvent("Ripe");
    EXPECT_EQ(heard, 1);
    bus()->AddNormalEvent("Ripe", listen);
    DrawnObjectEventBus::RemoveEventBus(seed->Guid());
    bus()->TriggerEvent("Ripe");
    EXPECT_EQ(heard, 1);
}

TEST_F(Merging, ObjectsKnowTheHigherOnesOfTheirChainAndSortByBookOrder) {
    int place = 0, order = 30;
    for (const char* name : {"Seed", "Sprout", "Flower"}) {
        Kind(name).HasChain = true;
        Kind(name).m_locKey_Chain = TermName("Garden");
        Kind(name).EnglishChainName = LanguageManager::GetEnglish("Garden");
        Kind(name).ChainPosition = ++place;
        Kind(name).CollectionBookSortOrder = order -= 10;
        Kind(name).ChainObj = DiscoveryChain::AddToChain(&Kind(name));
    }
    using Kinds = List<Ptr<MatchObjectDefinition>>;
    EXPECT_EQ(DiscoveryChain::GetHigherDefinition(&Kind("Sprout")),
              (Kinds{&Kind("Sprout"), &Kind("Flower")}));
    EXPECT_EQ(DiscoveryChain::GetHigherDefinition(&Kind("Spark")), Kinds{&Kind("Spark")});

    Play({"####"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0), flower = Put("Flower", 1, 0), other = Put("Flower", 3, 0);
    EXPECT_EQ(flower->CompareTo(*seed), -1);
    EXPECT_EQ(seed->CompareTo(*flower), 1);
    EXPECT_EQ(flower->CompareTo(*other), 0);
}

TEST_F(Merging, AnObjectCanShowAndHideItsExtraPart) {
    Put("Seed.node", R"({"name": "Seed", "DrawnObject": {}, "children": [{"name": "Sign",
        "Component_ObjectContainer": {"m_object": "Arrow"}, "children": [{"name": "Arrow"}]}]})");
    Play({"##"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    ASSERT_TRUE(seed->ObjContainer);
    for (bool isShown : {false, true}) {
        seed->ObjContainer->SetActive(isShown);
        EXPECT_EQ(seed->GetNode()->Find("Sign/Arrow")->IsActiveInTree(), isShown);
    }
}

TEST_F(Merging, ALabelThatIsATermFollowsTheLanguage) {
    Put("FloatingTextPro_ObjectLabel1.node", R"({"name": "Label", "TextMesh": {}})");
    Localization::Import("Script", "Term,en,de\nComboBonus,Combo bonus,Kettenbonus\n");
    Play({"##"});
    for (auto [label, german] : {std::pair("Script/ComboBonus", "Kettenbonus"), {"Pip", "Pip"}}) {
        Localization::SetLanguageCode("en");
        Ref<DrawnObject> seed = Put("Seed", 0, 0);
        seed->SetLabel(label);
        Reopen({"##"}, Save());
        Localization::SetLanguageCode("de");
        LanguageManager::RefreshTexts();
        EXPECT_EQ(FindComponent<TextMesh>()->Text(), german);
        Leave();
        Play({"##"});
    }
}

TEST_F(Merging, GainingARareObjectIsReportedToTheLogServer) {
    constexpr const char* bag = "DovazuzBloomBag";
    Put(std::string(bag) + ".node", R"({"name": "Bag", "DrawnObject": {}})");
    auto kind = std::make_unique<MatchObjectDefinition>();
    kind->PrefabName = bag;
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    Play({"##"});
    for (auto [reason, isTold, isTraced] : {std::tuple(CreateReason::Default, true, true),
                                            {CreateReason::BuyFromShop, true, false},
                                            {CreateReason::FromSave, false, false}}) {
        LogCapture log;
        DrawnObject::Create(bag, reason);
        EXPECT_EQ(log.Has("生成特殊物品DovazuzBloomBag"), isTold) << EnumText(reason);
        EXPECT_EQ(log.Has("DrawnObject::Create"), isTraced) << EnumText(reason);
    }
}

TEST_F(LevelLife, TheStripDescribesAKindUntilSomethingIsSelected) {
    PlayInCamp();
    Localization::Import("Sea", "Term,en\nConch,Conch\n");
    MatchObjectDefinition& conch = *MatchObjectDefinition::Find("Shell_4");
    conch.m_locKey_Name = TermName("Sea/Conch");
    auto strip = Component_ObjectInfoBar::Instance();
    strip->GetNode()->Parent()->SetActive(true);  // a new player sees it later
    auto shown = [&] {
        for (int i = 0; i < 30; ++i) RunFrame(false);
        std::string texts;
        for (const auto& label : strip->GetComponentsInChildren<UiLabel>(false)) texts += label->Text() + "|";
        return texts;
    };
    EXPECT_TRUE(shown().find("Conch") == std::string::npos);
    strip->ShowForDefinition(conch);
    EXPECT_TRUE(shown().find("Conch") != std::string::npos);
    Component_ObjectInfoBar::ClearInfo();
    EXPECT_TRUE(shown().find("Conch") == std::string::npos);

    Localization::Import("Sea", "Term,en,de\nConch,Conch,Muschelhorn\n");
    GameSettings::S().TutorialOn = false;  // a tip would be in the way
    Component_ObjectInfoBar::ShowFor(Put("Shell_4"));
    Localization::SetLanguageCode("de");
    LanguageManager::RefreshTexts();
    EXPECT_TRUE(shown().find("Muschelhorn") != std::string::npos) << shown();
    Localization::SetLanguageCode("en");
}

TEST_F(LevelLife, ACinematicRestoresThePlayersView) {
    PlayInCamp();
    frameclock::SetFixedStep(1 / 60.0);
    auto run = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame(false);
    };
    Ref<ZoCinematicController> films = ZoCinematicController::Instance();
    Ref<CameraManager> camera = CameraManager::Instance();
    const float zoom = camera->Zoom();
    for (int film = 0; film < 2; ++film) {
        ASSERT_TRUE(films->TryStartCinematic({.zoom = 2}));
        run(120);
        EXPECT_EQ(camera->Zoom(), 2);
        EXPECT_EQ(camera->GetSaveDataObject().m_orthographicSize, zoom)
            << "the saved zoom doesn't change during a film";
        films->EndCinematic(0);
        run(40);  // the next one starts on the way back
    }
    run(80);
    EXPECT_EQ(camera->Zoom(), zoom);
}

TEST_F(LevelLife, TheStripStaysHiddenUntilBothTipAndCinematicAreOver) {
    PlayInCamp();
    Ref<Node> strip = Component_ObjectInfoBar::Instance()->GetNode();
    Ref<ZoCinematicController> films = ZoCinematicController::Instance();
    ASSERT_TRUE(films->TryStartCinematic({.zoom = 2}));
    ASSERT_TRUE(TomeTip::ShowGameTip(GameTipTypeID::Tip_CoinsFull));
    NGUI_TomeTipDialog::Instance()->Close();
    EXPECT_FALSE(strip->IsActiveSelf());
    films->EndCinematic(0);
    frameclock::SetFixedStep(1 / 60.0);
    for (int i = 0; i < 60; ++i) RunFrame(false);
    EXPECT_TRUE(strip->IsActiveSelf());
}
