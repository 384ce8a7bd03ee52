// A player whose eggs hop into the storage by magic, in a game that is killed at random moments. Each child
// process of this test runs the whole game in the camp, starting with what the last one left behind. No egg
// may be lost or doubled, and the server must have taken a minute for each stored one.

#include "engine/core/Time.h"
#include "engine/text/DateTime.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"
#include "tests/KilledGame.h"

namespace {
constexpr const char* k_egg = "Dragon_Star_0";
constexpr int k_takenOut = 1000;  // gems that count an egg that was taken out; a new egg counts one

/// The last egg stored by the magic may have cost less than its minute.
int PaidMinutes(const std::string& folder) {
    localserver::Database book = KilledGame::Book(folder);
    localserver::Rows sum = book.Query("SELECT total((price + 59) / 60) FROM orders WHERE feature = 4");
    return sum.Next() ? int(sum.Int(0)) : -1;
}

EggStorageMgr& Storage() {
    return EggStorageMgr::GetInstance();
}
List<Ref<DrawnObject>> EggsOnBoard() {
    List<Ref<DrawnObject>> eggs;
    const auto* all = DrawnObject::Here().DrawnObjectLists.TryGetValue(MatchObjectDefinition::Find(k_egg));
    if (all)
        for (const Ref<DrawnObject>& egg : *all)
            if (egg && egg->ShouldSave()) eggs.Add(egg);
    return eggs;
}

/// The game as the last kill left it, signed in to the server, with active magic.
void Begin(const std::string& folder) {
    // Orders are identified by their time, which runs faster here.
    int runs = atoi(Files::TryRead(folder + "/runs").value_or("0").c_str());
    Files::Replace(folder + "/runs", std::to_string(runs + 1));
    frameclock::SetUtcStart(DateTime::FromUnixSeconds(time(nullptr) + 600 * runs).Ticks());
    Await(KilledGame::Begin().Login3rd(KilledGame::k_player, "Halyard"));
    if (PlayedGame::PlayInCamp() != GameStateID::InLevel) KilledProcess::Fail("the camp doesn't open");
    Await(ServerOrderMgr::QueryUnConsumedOrder());
    if (Storage().StorageData.TotalSize < EggStorageData::MaxSize()) {
        Storage().StorageData.UnlockCellWithServer(EggStorageData::MaxSize());
        Storage().StorageData.UnlockCellByAds(EggStorageData::MaxSize());
        Storage().SaveSetting();
        Await(ZoSaveLoad::SavePlayedLevel());
    }
}

/// Sometimes the magic ends while eggs are being stored.
void StartMagic() {
    MagicPoolMgr& pool = MagicPoolMgr::Instance();
    Await(pool.Query());
    if (pool.IsMagicEnabled() && pool.GetActiveRemindTime() > 100) return;
    if (pool.IsMagicEnabled()) Await(pool.StopActionByServer());
    for (int i = 0; i < 4; ++i) Await(pool.WatchAds());
    Await(pool.StartActionByServer(MagicPoolMgr::k_quickEgg, 1));
    if (!pool.IsMagicEnabled()) KilledProcess::Fail("there is no magic");
}

void Check(const std::string& folder) {
    int gems = Currencies::GetCurrencyAmount(CurrencyID::Premium);
    std::string atStart = folder + "/gems";
    if (!Files::TryRead(atStart)) Files::Replace(atStart, std::to_string(gems));
    int noted = gems - std::stoi(Files::Read(atStart));
    int made = noted % k_takenOut, out = noted / k_takenOut;
    int onBoard = EggsOnBoard().Count(), stored = Storage().StorageData.StorageUsedCnt;
    int paid = PaidMinutes(folder);
    if (onBoard + stored != made || stored + out != paid)
        KilledProcess::Fail(std::to_string(made) + " eggs, of which " + std::to_string(onBoard) +
                            " are on the board and " + std::to_string(stored) + " stored; " +
                            std::to_string(out) + " came out, " + std::to_string(paid) + " were paid for");
}

void Play(unsigned seed) {
    std::mt19937 random(seed);
    Task<> many;
    for (;;) {
        List<Ref<DrawnObject>> eggs = EggsOnBoard();
        bool isStoringMany = many && !many.IsDone();
        if (eggs.Count() < 6 && random() % 4 == 0 &&
            DrawnObject::CreateInFreeCell(k_egg, {.allowLootOrb = false}))
            Currencies::Credit(CurrencyID::Premium, 1);
        if (!eggs.IsEmpty() && !isStoringMany && random() % 4 == 0)
            Storage().QuickEnterDrawnObjectWithServer(eggs[int(random() % unsigned(eggs.Count()))]).Forget();
        if (Storage().StorageData._tempIndex == 0 && !isStoringMany && random() % 8 == 0)
            many = Storage().QuickEnterEggWithServer(std::min(EggStorageMgr::GetEggsCountOnGround(), 3));
        if (random() % 12 == 0 && eggs.Count() < 6 && Storage().StorageData.StorageUsedCnt > 0 &&
            Storage().ExitEgg(0, Storage().StorageData.EggsInStorage[0]))
            Currencies::Credit(CurrencyID::Premium, k_takenOut);
        if (random() % 10 == 0) ZoSaveLoad::SavePlayerData();
        KilledGame::PlayFrame();
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledStorage, DISABLED_Plays) {
    std::string folder = KilledProcess::Folder();
    Begin(folder);
    Check(folder);
    StartMagic();
    Play(KilledProcess::Seed());
}

TEST(KilledStorage, NeitherLosesNorDuplicatesAnEgg) {
    int kills = KilledGame::PlayAndKill("KilledStorage.DISABLED_Plays", 100);
    int paid = PaidMinutes(KilledGame::Folder());
    std::cout << kills << " kills, eggs stored: " << paid << std::endl;
    EXPECT_GT(paid, kills / 2);
}
