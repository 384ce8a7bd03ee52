#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "save/engine/CheckDatabase.h"
#include "save/engine/SaveFileKind.h"
#include "save/store/PersistencyService.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/game/ui/UiTesting.h"

namespace {
struct Note {
    static constexpr int Format = 1;
    int value = 0;
    void Describe(auto& a) { a(value, {0}); }
};
/// Forgets to save its second field in the older form.
struct Leaky {
    static constexpr int Format = 1;
    int value = 0;
    void Describe(auto& a) {
        if (a.isTree) a(value, {0});
    }
};

struct SaveRestore : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        SaveFileKind::Register<Note>("Note_A");
        SaveFileKind::Register<Note>("Note_B");
        ServiceLocator::Instance().BootService(
            ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        StartStore();
    }
    int reloads = 0;
};
}  // namespace

TEST_F(SaveRestore, AnotherSaveReplacesAllOrNothing) {
    std::string other = SaveDataConvert::ConvertZoSyncObject2Bytes({{"Note_B", TreeOf(9)}}, {}).bytes;
    SaveFile("Note_A", 4);
    ZoSyncObject camp;
    camp.SetValue(2, TreeOf(1));
    ZoSyncAction more(SyncType::Asynchronous, SyncAction_ReplaceFile("Level_Home", camp));
    more.Add(SyncAction_ReplaceBin("ServerOrders", "of the old game"));
    ZoSyncManager::Instance()->ApplyActionToGameState(more);
    Game::S().reloadActions.Add({screen, [this] { ++reloads; }});

    Await(Utils::LoadBinaryDate(other.substr(0, other.size() / 2)));
    Task<> refused = Utils::LoadBinaryDate(other);
    Run();
    Press("No");
    EXPECT_TRUE(refused.IsDone());
    EXPECT_EQ(ZoSyncManager::Instance()->GetGameState("Note_A").GetInt(0), 4);
    EXPECT_EQ(reloads, 0);

    Task<> restored = Utils::LoadBinaryDate(other);
    Run();
    Press("Yes");
    while (!restored.IsDone()) RunFrame();
    restored.Result();
    ASSERT_TRUE(FlushSync());
    auto rows = RowsOf(DatabasePath());
    EXPECT_FALSE(rows.contains("Note_A") || rows.contains("Level_Home") || rows.contains("ServerOrders"));
    EXPECT_EQ(rows["Note_B"], R"({"0":9})");
    EXPECT_EQ(reloads, 1);
    EXPECT_EQ(RowsOf(DatabasePath() + ".replaced")["Note_A"], R"({"0":4})") << "the replaced save is kept";
}

TEST(CheckDatabase, NamesTheFormatThatLosesData) {
    LogCapture log;
    EXPECT_TRUE(CheckDatabase::IsEqual(Note{5}));
    EXPECT_FALSE(CheckDatabase::IsEqual(Leaky{5}));
    EXPECT_TRUE(log.Has("二进制比对失败"));
}
