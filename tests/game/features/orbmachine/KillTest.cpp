// A player who fills the bubble machine, in a game that is killed at random moments. Each child process of
// this test runs the whole game in the camp, starting with what the last one left behind. By the server's
// records, everything in bubbles or in the machine, merged or sorted, must have been paid for once.

#include "engine/platform/NativeDialog.h"
#include "engine/ui/UiButton.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/Component_LootDetailModel.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"
#include "server/messages/player.pb.h"
#include "tests/KilledGame.h"

namespace {
constexpr const char* k_thing = "Flower_5";
// The test counts its actions in gems, which are saved with them: one for each thing that it created, and
// more for a bubble that came out, or for a machine that was filled for free.
constexpr int k_takenOut = 10'000, k_filled = 10'000'000;
constexpr int k_filling = 55;

OrbMachineMgr& Machine() {
    return OrbMachineMgr::GetInstance();
}

/// The total of all orders that were paid in this way, according to the server's records.
int Paid(int asset, int feature) {
    localserver::Database book = KilledGame::Book(KilledProcess::Folder());
    localserver::Rows sum =
        book.Query("SELECT total(price) FROM orders WHERE asset = ? AND feature = ?", asset, feature);
    return sum.Next() ? int(sum.Int(0)) : -1;
}
void MakeRich() {
    localserver::Database book = KilledGame::Book(KilledProcess::Folder());
    pb::CLUserInfo info;
    if (localserver::Rows player = book.Query("SELECT info FROM players"); player.Next())
        info.ParseFromString(player.Text(0));
    for (auto asset : {pb::STEAMS, pb::MACHIN})
        (*info.mutable_player()->mutable_assets())[pb::AssetName_Name(asset)] = 100'000;
    book.Run("UPDATE players SET info = ?", localserver::Blob{info.SerializeAsString()});
}

/// The game as the last kill left it, signed in to the server.
void Begin(const std::string& folder) {
    Await(KilledGame::Begin().Login3rd(KilledGame::k_player, "Halyard"));
    if (!Files::TryRead(folder + "/gems")) MakeRich();
    if (PlayedGame::PlayInCamp() != GameStateID::InLevel) KilledProcess::Fail("the camp doesn't open");
    Await(ServerOrderMgr::QueryUnConsumedOrder());
    Machine().MachineData.SetSettingFlags(int(OrbMachineSettingsEnum::AddOrb_ModeOne));  // asks no questions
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
    auto expect = [](const char* what, int paid, int there) {
        if (paid != there)
            KilledProcess::Fail(std::string(what) + ": " + std::to_string(paid) + " paid, " +
                                std::to_string(there) + " there");
    };
    expect("things", made, Things().Count() + wrapped);
    expect("bubbles", Paid(pb::STEAMS, 0), wrapped);
    expect("points", Paid(pb::MACHIN, 0), points);
    expect("minutes", Paid(0, 5) / 60, 2 * (inside + out + merged - gifts));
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
    Machine().ShowOrbMachine();  // from now on it is saved
    Currencies::Credit(CurrencyID::Premium, k_filled);
}

/// Answers yes to everything, and has merged bubbles sorted.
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
        // The last bubble that the magic stores is cheaper.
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
        KilledGame::PlayFrame();
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledMachine, DISABLED_Plays) {
    std::string folder = KilledProcess::Folder();
    Begin(folder);
    Check(folder);
    StartMagic();
    FillMachine();
    Play(KilledProcess::Seed());
}

TEST(KilledMachine, NeitherLosesNorDuplicatesABubble) {
    int kills = KilledGame::PlayAndKill("KilledMachine.DISABLED_Plays", 200);
    std::string merged = Files::TryRead(KilledGame::Folder() + "/merged").value_or("0");
    std::cout << kills << " kills, bubbles merged: " << merged << std::endl;
    if (kills >= 30) EXPECT_GT(std::stoi(merged), 0);
}
