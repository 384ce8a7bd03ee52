#include "worldmap/book/DragonBook.h"

#include "engine/platform/MotionSensors.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "objects/merge/BusyObjects.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "shop/ShopTicket.h"
#include "tests/base/save/PlayedGame.h"
#include "tests/game/objects/merge/Merging.h"
#include "worldmap/book/BreedHeads.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookPip.h"
#include "worldmap/book/DragonBookView.h"

/// Seeds are eggs of the breed "Obj/Chain/Seeds" here.
struct DragonBooks : Merging {
    void SetUp() override {
        Merging::SetUp();
        DragonBreedLoader::S().breeds = {{.id = "Chain/Sparks", .sortOrder = 1},
                                         {.id = "Obj/Chain/Seeds", .sortOrder = 2}};
        Kind("Seed").m_locKey_Chain = "Obj/Chain/Seeds";
        Kind("Seed").Categories.Add(CategoryID::Eggs);
        Kind("Seed").IsEgg = true;
        Play({"######", "######", "######"});
    }
    std::vector<Ref<DrawnObject>> Lay(int eggs) {
        std::vector<Ref<DrawnObject>> all;
        for (int i = 0; i < eggs; ++i) all.push_back(Put("Seed", 2 * (i % 3), i / 3));
        RunFrame();
        return all;
    }
};

TEST_F(DragonBooks, OffersAMergeOnceThereAreEnoughEggs) {
    struct {
        int eggs;
        bool prefersFive, withThrees;
        bool canMerge, isMarked;
    } cases[] = {{2, false, false, false, false},
                 {3, false, false, true, true},
                 {3, true, false, false, false},
                 {3, true, true, true, false},
                 {5, true, false, true, true}};
    for (const auto& each : cases) {
        Leave();
        Play({"######", "######", "######"});
        Lay(each.eggs);
        GameSettings::S().PreferDragonMerge5 = each.prefersFive;
        DragonBookView::S().ShowMerge3Btn = each.withThrees;
        DragonBook book({});
        book.UpdateMerges();
        ASSERT_EQ(book.GetBreeds()[0].items.Count(), each.eggs) << "the discovered breed comes first";
        EXPECT_EQ(book.GetBreeds()[0].items[0].CanMerge(), each.canMerge) << each.eggs;
        EXPECT_EQ(book.GetBreeds()[0].CanMerge(), each.isMarked) << each.eggs;
    }
}

/// One of two breeds can be chosen.
TEST(BreedHeads, ShowMissingBreedsAsConfigured) {
    Places::SetPackage("build/package");
    std::string chosen;
    Ref<Node> owner = Node::Create("owner");
    DragonBreedLoader::S().HeadList = {{.id = "Had", .img = "Crimson"}, {.id = "Missing", .img = "Crimson"}};
    struct {
        HeadIconDisplayConf conf;
        const char* seen;
    } cases[] = {{{}, "had missing(grey)"},
                 {{.HideLockedIcon = true}, "had"},
                 {{.ShowLockSprite = true}, "had missing(grey, lock)"},
                 {{.ButtonDisabledWhenLocked = false}, "had missing"}};
    for (const auto& each : cases) {
        auto choice = Make<BreedHeadsDefinition>(
            BreedHeadsDefinition::Test{owner, [](const std::string& id) { return id == "Had"; }},
            Callback<void(std::string)>{owner, [&](std::string id) { chosen = id; }});
        choice->Conf = each.conf;
        Ref<Node> screen = FindTemplate(choice->PrefabName)->Create();
        screen->GetComponent<BreedHeads>()->InitFromDefinition(choice);
        std::string seen;
        for (const auto& head : screen->GetComponentsInChildren<BreedHead>()) {
            bool isUsable = head->GetComponent<UiButton>()->IsUsable();
            bool hasLock = head->GetNode()->Find("Lock")->IsActiveSelf();
            seen += seen.empty() ? "had" : " missing";
            if (!isUsable) seen += hasLock ? "(grey, lock)" : "(grey)";
        }
        EXPECT_EQ(seen, each.seen);
        Destroy(screen);
        RunFrame();
    }
}

TEST_F(DragonBooks, EggsThatCantBeUsedAreNotOffered) {
    std::vector<Ref<DrawnObject>> eggs = Lay(5);
    DragonBook book({});
    auto isOffered = [&] {
        book.UpdateMerges();
        return book.GetBreed("Obj/Chain/Seeds")->CanMerge();
    };
    eggs[1]->SetInactivation();
    eggs[2]->SetLockMode(true, false);
    EXPECT_TRUE(isOffered());
    eggs[3]->SetLockMode(true, false);
    EXPECT_FALSE(isOffered());
    eggs[3]->SetLockMode(false, false);
    EXPECT_TRUE(isOffered());
    BusyObjects order({eggs[3]});
    EXPECT_FALSE(isOffered()) << "it may be on its way into the storage";
}

namespace {
/// Enough for one merge. Returns the last one.
Ref<DrawnObject> LayEnoughEggs() {
    const std::string kind = DragonBook::GetEggPrefab(DragonBreedLoader::S().breeds[0].id);
    for (int i = 0; i < 2; ++i) DrawnObject::CreateInFreeCell(kind, {});
    return DrawnObject::CreateInFreeCell(kind, {});
}
}  // namespace

TEST_F(PlayedGame, TheBooksButtonCountsOnlyFreeEggs) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Ref<DrawnObject> egg = LayEnoughEggs();
    Ref<Node> button = FindComponents<DragonBookPip>(true)[0]->GetNode();
    button->SetActive(true);
    auto counts = [&] {
        RunFrame();
        return button->Find("News")->IsActiveSelf();
    };
    EXPECT_TRUE(counts());
    for (bool isLocked : {true, false}) {
        egg->SetLockMode(isLocked, false);
        EXPECT_EQ(counts(), !isLocked);
    }
    BusyObjects order({egg});
    EXPECT_FALSE(counts());
    order.Release();
    EXPECT_TRUE(counts());
    egg->SetInactivation();
    EXPECT_FALSE(counts());
}

TEST_F(DragonBooks, FollowsTheBoardAndRemembersBreeds) {
    DragonBook book({{}, {"Chain/Gone"}});
    Ref<DrawnObject> egg = Lay(1)[0];
    EXPECT_TRUE(book.AddObj(egg));
    EXPECT_FALSE(book.AddObj(egg)) << "it is only added once";
    EXPECT_FALSE(book.AddObj(Put("Flower", 1, 1)));
    EXPECT_EQ(book.GetBreeds()[0].breed.id, "Obj/Chain/Seeds");
    egg->m_deathReason = DeathReasonID::ToHouse;
    book.RemoveObj(egg);
    EXPECT_TRUE(book.GetItem(egg->Guid())) << "it has only gone home";
    egg->m_deathReason = DeathReasonID::Sold;
    book.RemoveObj(egg);
    EXPECT_FALSE(book.GetItem(egg->Guid()));
    EXPECT_EQ(book.GetSaveObj().discoveredBreeds, (std::vector<std::string>{"Chain/Gone", "Chain/Seeds"}));

    book.SetSeen(*book.GetBreed("Obj/Chain/Seeds"));
    SaveData_DragonBook saved;
    records::Import(saved, records::Export(book.GetSaveObj()));
    DragonBook later(saved);
    EXPECT_TRUE(later.GetBreeds()[0].isDiscovered && later.GetBreeds()[0].isSeen);
    EXPECT_FALSE(later.GetBreeds()[1].isDiscovered || later.GetBreeds()[1].isSeen);
}

TEST_F(DragonBooks, CountsEggsPerTier) {
    Lay(2);
    for (auto [level, tier] : {std::pair(1, 0), {3, 2}, {0, -1}, {12, -1}}) {
        Kind("Seed").ItemLevel = level;
        std::vector<int> counts = DragonBook({}).GetBreeds()[0].GetCountPerLevel();
        std::vector<int> expected(11);
        if (tier >= 0) expected[size_t(tier)] = 2;
        EXPECT_EQ(counts, expected) << level;
    }
}

TEST_F(PlayedGame, APreciousCardShinesWhenTheDeviceIsTurned) {
    auto play = [](int frames) {
        while (frames-- > 0) RunFrame();
    };
    MotionSensors& sensors = MotionSensors::Get();
    sensors.hasGyroscope = true;
    sensors.rotationRate = {0, 1, 0};
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    DrawnObject::CreateInFreeCell("Dragon_Kite_2_Root", {});
    play(5);
    EXPECT_FALSE(sensors.isGyroscopeOn);
    PopupManager::Show("ModalDragonBook_v2");
    play(20);
    EXPECT_TRUE(sensors.isGyroscopeOn);
    Ref<Node> book = PopupManager::GetCurrentTransition()->GetNode();
    auto shine = book->GetComponentInChildren<UiPicture>();
    ASSERT_TRUE(shine);
    float before = shine->Area().x;
    play(10);
    EXPECT_GT(shine->Area().x, before + 0.1f);
    PopupManager::HideCurrent();
    play(20);
    EXPECT_FALSE(sensors.isGyroscopeOn);
}

TEST_F(PlayedGame, TheBuyButtonStaysWhileBuyingSeveralEggs) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    const std::string egg = DragonBook::GetEggPrefab(DragonBreedLoader::S().breeds[0].id);
    DrawnObject::CreateInFreeCell(egg, {});
    PopupManager::Show("ModalDragonBook_v2");
    for (int frame = 0; frame < 20; ++frame) RunFrame();
    Ref<Node> book = PopupManager::GetCurrentTransition()->GetNode();
    auto photos = [&] { return book->GetComponentsInChildren<DragonBookItemView>().Count(); };
    Ref<ShopTicket> ticket = book->GetComponentInChildren<ShopTicket>();
    ASSERT_TRUE(ticket);
    int before = photos();
    DrawnObject::CreateInFreeCell(egg, {});
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    EXPECT_EQ(photos(), before + 1);
    EXPECT_TRUE(ticket);
}

TEST_F(PlayedGame, AnOpenBookOffersAMergeAsSoonAsTheEggsAreFree) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    BusyObjects order({LayEnoughEggs()});
    PopupManager::Show("ModalDragonBook_v2");
    auto merges = [] {
        for (int frame = 0; frame < 20; ++frame) RunFrame();
        int count = 0;
        for (const auto& photo : FindComponents<DragonBookItemView>())
            count += photo->GetNode()->Find("Card/Merge")->IsActiveSelf();
        return count;
    };
    EXPECT_EQ(merges(), 0);
    order.Release();
    EXPECT_EQ(merges(), 3);
}

TEST_F(PlayedGame, TheChosenTabIsScrolledIntoView) {
    constexpr int k_atEdge = 8;
    auto play = [](int frames) {
        while (frames-- > 0) RunFrame();
    };
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    for (int i = 0; i <= k_atEdge; ++i)
        DrawnObject::CreateInFreeCell(DragonBook::GetEggPrefab(DragonBreedLoader::S().breeds[i].id), {});
    PopupManager::Show("ModalDragonBook_v2");
    play(20);
    Ref<Node> book = PopupManager::GetCurrentTransition()->GetNode();
    auto tab = [&] { return book->GetComponentsInChildren<DragonBookTabView>()[k_atEdge]; };
    auto wayToMiddle = [&] {
        return tab()->GetComponentInParent<UiScrollView>()->WayToMiddle(*tab()->GetNode());
    };
    EXPECT_LT(wayToMiddle(), -700);
    tab()->GetComponent<UiToggle>()->OnUiClick();
    play(90);
    EXPECT_NEAR(wayToMiddle(), 0, 1);
}
