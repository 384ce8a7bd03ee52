// A player who fills the bubble machine, and a game that is killed at random moments. Each child of this test
// is the whole game in the camp; it begins with what the last one left behind. By the server's own book, all
// that is in bubbles, in the machine, merged and in order must have been paid for, once.
#include <sqlite3.h>

#include "core/services/ServiceLocator.h"
#include "engine/platform/NativeDialog.h"
#include "engine/ui/UiButton.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/Component_LootDetailModel.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "foundation/TimerService.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"
#include "server/client/UserInfo.h"
#include "server/messages/player.pb.h"
#include "tests/KilledProcess.h"
#include "tests/localserver/ServerProcess.h"
#include "tests/save/PlayedGame.h"
#include "ui/popups/Component_NGUI_UITransition.h"
#include "ui/popups/PopupManager.h"

namespace {
constexpr const char* k_thing = "Flower_5";
// The player notes what he did with gems, which are saved with it: one for a thing that he made, and more for
// a bubble that came out, and for a machine that was filled for nothing.
constexpr int k_takenOut = 10'000, k_filled = 10'000'000;
constexpr int k_filling = 55;

OrbMachineMgr& Machine() {
    return OrbMachineMgr::GetInstance();
}

/// What the server has written down.
class Book {
public:
    Book() {
        std::string path = KilledProcess::Folder() + "/server/server.db";
        sqlite3_open_v2(path.c_str(), &m_database, SQLITE_OPEN_READWRITE, nullptr);
        sqlite3_busy_timeout(m_database, 5000);
    }
    ~Book() { sqlite3_close(m_database); }

    /// Of all orders that were paid so.
    int Paid(int asset, int feature) {
        sqlite3_stmt* query = Prepare("SELECT total(price) FROM orders WHERE asset = ? AND feature = ?");
        sqlite3_bind_int(query, 1, asset);
        sqlite3_bind_int(query, 2, feature);
        int sum = sqlite3_step(query) == SQLITE_ROW ? sqlite3_column_int(query, 0) : -1;
        sqlite3_finalize(query);
        return sum;
    }
    void MakeRich() {
        sqlite3_stmt* query = Prepare("SELECT info FROM players");
        pb::CLUserInfo info;
        if (sqlite3_step(query) == SQLITE_ROW)
            info.ParseFromArray(sqlite3_column_blob(query, 0), sqlite3_column_bytes(query, 0));
        sqlite3_finalize(query);
        for (auto asset : {pb::STEAMS, pb::MACHIN})
            (*info.mutable_player()->mutable_assets())[pb::AssetName_Name(asset)] = 100'000;
        std::string bytes = info.SerializeAsString();
        query = Prepare("UPDATE players SET info = ?");
        sqlite3_bind_blob(query, 1, bytes.data(), int(bytes.size()), SQLITE_STATIC);
        sqlite3_step(query);
        sqlite3_finalize(query);
    }

private:
    sqlite3_stmt* Prepare(const char* sql) {
        sqlite3_stmt* query = nullptr;
        sqlite3_prepare_v2(m_database, sql, -1, &query, nullptr);
        return query;
    }
    sqlite3* m_database = nullptr;
};

/// The game as the last kill left it, at the server.
void Begin(const std::string& folder) {
    Places::SetData(folder + "/player");
    Places::SetPackage("build/package");
    StartStore();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    Fen_Server& client = Fen_Server::GetInstance();
    RequestManager::Instance().Host = getenv("HALLOWFEN_KILL_SERVER");
    Await(client.Login3rd(R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
    if (!Files::TryRead(folder + "/gems")) Book().MakeRich();
    if (PlayedGame::PlayInCamp() != GameStateID::InLevel) KilledProcess::Fail("the camp doesn't open");
    Await(ServerOrderMgr::QueryUnConsumedOrder());
    Machine().MachineData.SetSettingFlags(int(OrbMachineSettingsEnum::AddOrb_ModeOne));  // asks nothing
}

List<Ref<DrawnObject>> Things() {
    return OrbMachineMgr::QuerySameChainObjects(MatchObjectDefinition::Find(k_thing), true);
}

void Check(const std::string& folder) {
    int gems = Currencies::GetCurrencyAmount(CurrencyID::Premium);
    std::string atStart = folder + "/gems";
    if (!Files::TryRead(atStart)) Files::Replace(atStart, std::to_string(gems));
    int noted = gems - std::stoi(Files::Read(atStart));
    int made = noted % k_takenOut, out = noted % k_filled / k_takenOut, gifts = noted / k_filled * k_filling;

    int inside = Machine().MachineData.OrbsCnt, wrapped = inside - gifts, merged = 0, points = 0;
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs()) {
        const LootBundle& loot = *orb->m_customLootBundle;
        wrapped += loot.Count();
        if (loot.Count() < 2) continue;
        merged += loot.Count();
        points += OrbMachineMgr::OrbMachineMax + (loot.Sorted ? 10 : 0);
    }
    Book book;
    auto expect = [](const char* what, int paid, int there) {
        if (paid != there)
            KilledProcess::Fail(std::string(what) + ": " + std::to_string(paid) + " paid, " +
                                std::to_string(there) + " there");
    };
    expect("things", made, Things().Count() + wrapped);
    expect("bubbles", book.Paid(pb::STEAMS, 0), wrapped);
    expect("points", book.Paid(pb::MACHIN, 0), points);
    expect("minutes", book.Paid(0, 5) / 60, 2 * (inside + out + merged - gifts));
    Files::Replace(folder + "/merged", std::to_string(merged));
}

void StartMagic() {
    MagicPoolMgr& pool = MagicPoolMgr::Instance();
    Await(pool.Query());
    if (pool.IsMagicEnabled()) Await(pool.StopActionByServer());
    for (int i = 0; i < 4; ++i) Await(pool.WatchAds());
    Await(pool.StartActionByServer(MagicPoolMgr::k_orbMachine, 4));
    if (!OrbMachineMgr::IsAddOrb2MachineMode()) KilledProcess::Fail("there is no magic");
}

/// So that it can soon be merged.
void FillMachine() {
    if (Machine().MachineData.OrbsCnt > 5) return;
    LootBundle thing;
    thing.AddLoot(k_thing);
    for (int i = 0; i < k_filling; ++i)
        Machine().MachineData.AddBundle2List(Make<LootBundle>(thing.GetSaveDataObject()));
    Machine().ShowOrbMachine();  // it is saved from now on
    Currencies::Credit(CurrencyID::Premium, k_filled);
}

/// Says yes to everything, and has merged bubbles put in order.
void Answer() {
    if (!NativeDialog::Shown().empty()) NativeDialog::Answer(true);
    auto transition = PopupManager::GetCurrentTransition();
    if (!transition || !transition->IsShowing()) return;
    Shared<ModalDialogDefinition> dialog = PopupManager::GetCurrentDefinition();
    if (dialog.As<LootDetailDefinition>()) {
        if (!dialog->TransientPersist)
            transition->GetNode()->Find("Tidy")->GetComponent<UiButton>()->Click();
        else
            dialog->TryClosePanel();
    } else {
        dialog->TryClosePanel();
        dialog->Confirm();
    }
}

void Play(unsigned seed) {
    std::mt19937 random(seed);
    auto chance = [&](unsigned of) { return random() % of == 0; };
    for (;;) {
        OrbMachineMgr& machine = Machine();
        List<Ref<DrawnObject>> things = Things(), orbs;
        Ref<DrawnObject> merged;
        for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs())
            if (OrbMachineMgr::CanBeAdd2OrbMachine(*orb))
                orbs.Add(orb);
            else if (!orb->m_customLootBundle->Sorted)
                merged = orb;
        const auto& inside = machine.MachineData.BundlesInOrbMachine();
        // The last bubble of a magic is cheaper.
        bool hasMagic = MagicPoolMgr::Instance().GetActiveRemindTime() > 1000;
        if (things.Count() < 15 && chance(2) &&
            DrawnObject::CreateInFreeCell(k_thing, {.allowLootOrb = false}))
            Currencies::Credit(CurrencyID::Premium, 1);
        if (!things.IsEmpty() && chance(4))
            machine.ToBubbleAction(things[int(random() % 1000) % things.Count()]).Forget();
        if (!things.IsEmpty() && chance(60)) machine.StartMakeOrbChain(things[0]).Forget();
        if (!orbs.IsEmpty() && hasMagic && chance(4)) machine.StartAddOrb2Machine(orbs[0]).Forget();
        if (orbs.Count() > 5 && OrbMachineMgr::GetMaxCountByTime() > orbs.Count() + 5 && chance(30))
            machine.ShowAddMachinePanel(orbs[0]).Forget();
        if (inside.Count() == OrbMachineMgr::OrbMachineMax && chance(10)) machine.MergeOrbs().Forget();
        if (!inside.IsEmpty() && chance(100)) {
            int before = inside.Count();
            machine.ExitOrbMachine(inside.First()).Forget();
            if (inside.Count() < before) Currencies::Credit(CurrencyID::Premium, k_takenOut);
        }
        if (merged && chance(8)) PopupManager::Show(Make<LootDetailDefinition>(merged));
        if (chance(3)) Answer();
        if (chance(10)) ZoSaveLoad::SavePlayerData();
        RunFrame();
    }
}
}  // namespace

/// Played by the next test, in a process of its own.
TEST(KilledMachine, DISABLED_Plays) {
    std::string folder = KilledProcess::Folder();
    Begin(folder);
    Check(folder);
    StartMagic();
    FillMachine();
    std::ofstream(folder + "/notes", std::ios::app) << "plays" << std::endl;
    Play(KilledProcess::Seed());
}

TEST(KilledMachine, NeitherLosesNorDoublesABubble) {
    int kills = KilledProcess::Count(30);
    std::string folder = Files::Join(Places::Data(), "killed");
    Files::MakeFolder(folder + "/player");
    ServerProcess server(folder + "/server", "build/package");
    setenv("HALLOWFEN_KILL_SERVER", server.Start().c_str(), true);
    std::mt19937 random{unsigned(kills)};
    for (int i = 0; i <= kills && !HasFatalFailure(); ++i)  // the last one only checks
        KilledProcess::PlayAndKill("KilledMachine.DISABLED_Plays", folder, "notes", random,
                                   i == kills ? 1 : 1'500'000);
    std::string merged = Files::TryRead(folder + "/merged").value_or("0");
    std::cout << kills << " kills, bubbles merged: " << merged << std::endl;
    if (kills >= 30) EXPECT_GT(std::stoi(merged), 0);
}
