#include <chrono>
#include <random>

#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "engine/text/Codecs.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"
#include "features/eggstorage/Component_NGUI_EggStorage.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "foundation/TimerService.h"
#include "loot/LootBundle.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "tests/base/save/PlayedGame.h"
#include "worldmap/book/DragonBook.h"

namespace {
using Kind = Ptr<MatchObjectDefinition>;

struct EggStorage : PlayedGame {
    static EggStorageMgr& Storage() { return EggStorageMgr::GetInstance(); }
    static void OpenAllCells(EggStorageData& data) {
        data.UnlockCellWithServer(EggStorageData::MaxSize());
        data.UnlockCellByAds(EggStorageData::MaxSize());
    }
};

/// Each cell is bought at the table's price. The player's eggs must be there after every restart.
TEST_F(EggStorage, KeepsEachBoughtCell) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    EggStorageData data;
    EggStorageData::Names none;
    int server = 20;
    data.Init(none, server, EggStorageData::GetDefaultClientData());
    EXPECT_EQ(data.TotalSize, 13);
    while (data.TotalSize < EggStorageData::MaxSize()) {
        int before = data.TotalSize, next = before + 1;
        switch (EggStorageCellDef::TypeOf(next)) {
            case EggStorageCellDef::Points: data.UnlockCellWithServer(server = std::max(server, next)); break;
            case EggStorageCellDef::Gold: data.UnlockCellByGold(next); break;
            default: data.UnlockCellByAds(next);
        }
        ASSERT_GT(data.TotalSize, before);
        EggStorageData again;
        again.Init(none, server, data.GetClientData());
        ASSERT_EQ(again.TotalSize, data.TotalSize);
        ASSERT_EQ(again.LockedSize(), data.LockedSize()) << "of " << data.TotalSize;
        ASSERT_GE(data.EggsInStorage.Count(), data.TotalSize + data.LockedSize());
    }
    EXPECT_EQ(data.LockedSize(), 0);
}

TEST_F(EggStorage, SavesABoughtCell) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Storage().StorageData.UnlockCellByGold(14);
    Await(ZoSaveLoad::SavePlayedLevel());
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    EXPECT_EQ(Storage().StorageData.TotalSize, 14);
}

TEST_F(EggStorage, AlwaysUsesTheFirstFreeCell) {
    ASSERT_EQ(Play(), GameStateID::WorldMap);
    EggStorageData data;
    EggStorageData::Names none;
    data.Init(none, 20, {20});
    std::vector<Kind> kinds;
    for (const char* name : {"Dragon_Grass_0", "Dragon_Rock_0", "Dragon_Star_0"})
        kinds.push_back(MatchObjectDefinition::Find(name));
    std::vector<Kind> cells(20);
    std::mt19937 random(7);
    for (int i = 0; i < 3000; ++i) {
        int cell = int(random() % 20);
        if (random() % 50 == 0) {
            data.Arrange(false);
            size_t used = size_t(data.StorageUsedCnt.Get());
            for (size_t k = 0; k < cells.size(); ++k) {
                cells[k] = data.EggsInStorage[int(k)];
                ASSERT_EQ(bool(cells[k]), k < used);
                if (k > 0 && k < used && cells[k] != cells[k - 1])
                    ASSERT_EQ(std::count(cells.begin(), cells.begin() + long(k), cells[k]), 0);
            }
        } else if (random() % 2) {
            ASSERT_EQ(data.RemoveEgg(cell), cells[size_t(cell)]);
            cells[size_t(cell)] = nullptr;
        } else {
            auto free = std::ranges::find(cells, Kind());
            int expected = free == cells.end() ? -1 : int(free - cells.begin());
            Kind egg = kinds[random() % 3];
            ASSERT_EQ(data.AddEgg(egg), expected);
            if (expected >= 0) *free = egg;
        }
        ASSERT_EQ(data.GetEmptyCnt(), std::count(cells.begin(), cells.end(), Kind()));
    }
}

/// An older save has plain texts. Eggs without a cell come in a bubble, and only there.
TEST_F(EggStorage, ReturnsEggsWithoutACellInABubble) {
    Write("EggStorageData",
          SaveData_EggStorageData{.m_storageData =
                                      R"({"2": "Dragon_Rock_0", "3": "Nobody", "90": "Dragon_Star_0"})"});
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    EXPECT_EQ(Storage().StorageData.StorageUsedCnt, 1);
    ASSERT_TRUE(Storage().StorageData.EggsInStorage[2]);
    EXPECT_EQ(Storage().StorageData.EggsInStorage[2]->PrefabName, "Dragon_Rock_0");
    auto bubbles = [] {
        int count = 0;
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            count += object->PrefabName.starts_with("Loot_Orb_") && object->HasCustomLoot();
        return count;
    };
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(bubbles(), 1);
    ASSERT_TRUE(Await(ZoSaveLoad::SavePlayedLevel()));
    PlayAgain();
    Game::LoadLevel("Level_Home");
    for (int frame = 0; frame < 300 && Game::S().GameState != GameStateID::InLevel; ++frame) RunFrame();
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(bubbles(), 1);
    EXPECT_EQ(Storage().StorageData.StorageUsedCnt, 1);
}

TEST_F(EggStorage, ReportsEggsGoingInAndOut) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    static std::string heard;
    heard.clear();
    GameEvent_EnterEggStorage::Listen(
        +[](int cell, Kind egg) { heard += "in " + std::to_string(cell) + egg->PrefabName + ", "; });
    GameEvent_ExitEggStorage::Listen(
        +[](int cell, Kind egg) { heard += "out " + std::to_string(cell) + egg->PrefabName + ", "; });
    GameEvent_EggStorageArrangeStart::Listen(
        +[](std::vector<std::string> breeds) { heard += "sorts " + std::to_string(breeds.size()) + ", "; });
    GameEvent_EggStorageArrange::Listen(+[](Kind egg, int first, int end) {
        heard += egg->PrefabName + std::to_string(first) + "-" + std::to_string(end) + ", ";
    });
    GameEvent_EggStorageArrangeEnd::Listen(+[] { heard += "sorted, "; });
    Kind rock = MatchObjectDefinition::Find("Dragon_Rock_0"),
         star = MatchObjectDefinition::Find("Dragon_Star_0");
    for (Kind egg : {rock, star, rock}) Storage().EnterEgg(egg);
    EXPECT_EQ(heard, "in 0Dragon_Rock_0, in 1Dragon_Star_0, in 2Dragon_Rock_0, ");
    heard.clear();
    Storage().StorageData.Arrange(false);
    bool isRockFirst = Storage().StorageData.EggsInStorage[0] == rock;
    EXPECT_EQ(heard, isRockFirst ? "sorts 2, Dragon_Rock_00-2, Dragon_Star_02-3, sorted, "
                                 : "sorts 2, Dragon_Star_00-1, Dragon_Rock_01-3, sorted, ");
    heard.clear();
    EXPECT_FALSE(Storage().ExitEgg(isRockFirst ? 2 : 0, rock));
    EXPECT_TRUE(Storage().ExitEgg(isRockFirst ? 2 : 0, star));
    EXPECT_EQ(heard, isRockFirst ? "out 2Dragon_Star_0, " : "out 0Dragon_Star_0, ");
}

TEST_F(EggStorage, ReservesACellOnlyWhileItsEggIsOnTheWay) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    Ref<DrawnObject> egg = DrawnObject::CreateInFreeCell("Dragon_Rock_0", {});
    RunFrame();
    const int free = Storage().StorageData.GetEmptyCnt(), eggs = Storage().GetEggsCountOnGround();
    for (bool isTapped : {true, false}) {
        Task<> storing = isTapped ? Storage().QuickEnterDrawnObjectWithServer(egg)
                                  : Storage().QuickEnterEggWithServer(eggs + 1);
        EXPECT_EQ(Storage().StorageData.GetEmptyCnt(), free - 1);
        EXPECT_EQ(Storage().GetEggsCountOnGround(), eggs - 1) << "it could be paid for twice";
        Await(std::move(storing));
        EXPECT_EQ(Storage().StorageData.GetEmptyCnt(), free) << "the server refused";
        EXPECT_EQ(Storage().GetEggsCountOnGround(), eggs);
    }
}

/// Also for a player who never opened the book, and has a breed only here.
TEST_F(EggStorage, CountsInTheDragonBook) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Kind egg = MatchObjectDefinition::Find("Dragon_Rain_0");
    Storage().StorageData.AddEgg(egg);
    DragonBook book(DragonBook::FirstRecord());
    Ptr<DragonBookTab> tab = book.GetBreed(egg->m_locKey_Chain);
    ASSERT_TRUE(tab && tab->isDiscovered);
    EXPECT_TRUE(book.GetBreeds().First().isDiscovered) << "discovered breeds come first";
    book.UpdateStored();
    EXPECT_EQ(tab->items.Count(), 1);

    const std::string unknown = book.GetBreeds().Last().breed.id;
    book.TakeIsChanged();
    Storage().StorageData.AddEgg(MatchObjectDefinition::Find(DragonBook::GetEggPrefab(unknown)));
    book.UpdateStored();
    EXPECT_TRUE(book.TakeIsChanged()) << "the breed is remembered even if the egg disappears";
    EXPECT_NE(book.GetBreeds().Last().breed.id, unknown);
}

TEST(EggStorageSettings, AreStoredAsBits) {
    using enum EggStorageSettingEnum;
    EggStorageSetting setting;
    setting.SetConfig(ExitConfirm, false);
    EXPECT_FALSE(setting.ExitConfirm);
    EXPECT_TRUE(setting.GetConfig(MergeInbox));
    EXPECT_FALSE(setting.GetConfig(EggStorageSettingEnum(int(MergeInbox) | int(ExitConfirm))));
    setting.SetConfig(ExitConfirm, true);
    EXPECT_TRUE(setting.ExitConfirm);
}

TEST_F(EggStorage, SavesAnOptionAsSoonAsItIsTapped) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    PopupManager::Show("EggStorage_Options");
    RunFrame();
    SetChosen(FindNode("Exit")->GetComponentInChildren<UiToggle>(), false, true);
    ASSERT_TRUE(FlushSync());
    EXPECT_EQ(Read<SaveData_EggStorage>("EggStorage")->m_settings, Storage().eggStorageSetting.Settings());
    EXPECT_FALSE(Storage().eggStorageSetting.ExitConfirm);
}

/// The count at the top is that of the eggs in the camp.
TEST_F(EggStorage, CountsAnEggThatWasLetOut) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    Storage().StorageData.IsUnlocked = true;
    Storage().eggStorageSetting.SetConfig(EggStorageSettingEnum::ExitConfirm, false);
    Storage().StorageData.AddEgg(MatchObjectDefinition::Find("Dragon_Rock_0"));
    EggStorageMgr::OnTap();
    for (int i = 0; i < 3; ++i) RunFrame();
    Ref<Node> window = PopupManager::GetCurrentTransition()->GetNode();
    auto count = window->Find("Open/OnBoard/Amount")->GetComponent<UiLabel>();
    EXPECT_EQ(count->Text(), "0");
    window->GetComponentInChildren<Component_EggStorageCell>()->OnTap();
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_EQ(count->Text(), "1");
}

/// However many cells there are, only the visible ones cost time.
TEST_F(EggStorage, ScrollsThroughAllCellsAtFullSpeed) {
    ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
    EggStorageData& data = Storage().StorageData;
    OpenAllCells(data);
    ASSERT_EQ(data.TotalSize, 1500);
    while (data.AddEgg(MatchObjectDefinition::Find("Dragon_Rock_0")) >= 0) continue;
    data.IsUnlocked = true;
    auto time = [](int frames) {
        double start = Computed();
        for (int i = 0; i < frames; ++i) RunFrame();
        return (Computed() - start) * 1000 / frames;
    };
    double before = time(60);
    EggStorageMgr::OnTap();
    double opening = time(2);
    time(60);
    Ref<Node> screen = PopupManager::GetCurrentTransition()->GetNode();
    Ref<UiScrollView> list = screen->GetComponentInChildren<UiScrollView>();
    EXPECT_LT(screen->GetComponentsInChildren<Component_EggStorageCell>(true).Count(), 100);
    double scrolling = 0;
    for (int i = 0; i < 200; ++i) {
        list->MoveBy(110);
        scrolling += time(1) / 200;
    }
    std::cout << "ms a frame: " << before << " before, " << opening << " opening, " << scrolling
              << " scrolling\n";
    EXPECT_LT(scrolling, 10 * before);
}
}  // namespace
