// A player with two devices, who plays on both, sends saves to the other one, fetches them and goes back to
// copies, while the process is killed, the connection lost, the disk full or the clock wrong.
#include <atomic>

#include "engine/core/Time.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/game/save/slots/PlayersDevice.h"

namespace {
std::atomic<int64_t> g_now = 1'700'000'000;

void SetWrongClock(std::mt19937& random) {
    constexpr int64_t k_hour = 3600 * DateTime::k_ticksPerSecond;
    int64_t hours = int64_t(random() % 2000) - 1000;
    frameclock::SetFixedStep(1 / 60.0,
                             Time::k_unixEpochTicks + g_now * DateTime::k_ticksPerSecond + hours * k_hour);
}

struct Player : KilledDevice {
    Promises moving{root + "/moving"};  // the save under way

    int Number(const char* name) { return atoi(Files::TryRead(root + "/" + name).value_or("10").c_str()); }
    void SetNumber(const char* name, int number) { Files::Replace(root + "/" + name, ToText(number)); }

    void PlayOn() {
        SetNumber("newest", Number("newest") + 1);
        here.Becomes(ToText(Number("newest")));
        // Little land is healed, so only `Copy` sends copies.
        Play(Number("newest"), random() % 2 ? SyncType::Synchronous : SyncType::Asynchronous, 5);
        if (Await(ZoSyncManager::Instance()->FlushAsync())) here.Keep();
    }

    void Send() {
        moving.Becomes(ToText(Power()));
        if (SendToOtherDevice()) moving.Keep();
    }
    void Fetch() {
        std::string offered = FetchFromOtherDevice(), before = ToText(Power());
        if (offered.empty()) return;
        if (!Promises(root + "/moving").Allow(offered)) KilledProcess::Fail("what moves is " + offered);
        bool isWanted = random() % 4 > 0;
        if (isWanted) here.Becomes(offered);
        Answer(isWanted ? "Yes" : "No");
        std::string now = ToText(Power());
        if (now != before && (!isWanted || now != offered)) KilledProcess::Fail("nobody wanted " + now);
        if (now != before) here.Keep();  // otherwise there was no room for it
    }

    void Copy() {
        if (Await(AutoSaveDataMgr::Ins().Upload(ZoSaveLoad::GetMetaInfoSaveData())))
            SetNumber("copied", std::max(Number("copied"), Power()));
    }
    /// Done at the login.
    void GoBackToACopy() {
        PopupManager::Show(Make<AutoSaveData_Definition>());
        GameScreen::Run(30);
        Ref<Node> best = GameScreen::View()->Find("Known/Slots/Cells/Best");
        if (!best->IsActiveInTree()) return GameScreen::Press("Close");
        best->GetComponent<UiButton>()->Click();
        GameScreen::Run(30);
        std::string offered = Asked();
        if (offered.empty() || std::stoi(offered) < Number("copied"))
            KilledProcess::Fail("copied is " + offered);
        here.Becomes(offered);
        Answer("Yes");
        here.Keep();
    }

    [[noreturn]] void Run() {
        SetWrongClock(random);
        Start(folder);
        if (random() % 4 == 0) GoBackToACopy();
        OpenSaves();
        CheckWhatWasPromised();
        std::string server = RequestManager::Instance().Host;
        for (;;) {
            RequestManager::Instance().Host = random() % 4 ? server : GameServer::k_nowhere;
            FaultyDisk disk(random() % 8 ? FaultyDisk::None : FaultyDisk::Full);
            switch (random() % 8) {
                case 0: Send(); break;
                case 1: Fetch(); break;
                case 2: Copy(); break;
                case 3: SetWrongClock(random); break;
                default: PlayOn();
            }
        }
    }
};
}  // namespace

/// Run by the next test, in a separate process.
TEST(TwoDevices, DISABLED_Play) {
    PlayersDevice::UseServer(getenv("HALLOWFEN_SERVER"));
    Player().Run();
}

TEST(TwoDevices, LoseNothingThatWasReportedAsSaved) {
    std::string root = Places::Data();
    LocalServer server(
        {.data = root + "/server", .package = "build/package", .now = [] { return g_now.load(); }});
    setenv("HALLOWFEN_SERVER", server.Address().c_str(), true);
    int kills = KilledProcess::Count(30);
    std::mt19937 random{unsigned(kills)};
    for (int i = 0; i < kills; ++i) {
        SCOPED_TRACE(i);
        std::string device = root + (random() % 2 ? "/A" : "/B");
        Files::MakeFolder(device);
        g_now += 400;  // the server accepts another copy
        KilledProcess::PlayAndKill("TwoDevices.DISABLED_Play", device, "notes", random, 150);
        if (HasFatalFailure()) return;
    }
    int moved = Promises::Count(root + "/moving");
    std::cout << kills << " kills, "
              << Promises::Count(root + "/A/notes") + Promises::Count(root + "/B/notes") << " saves, "
              << moved << " moves\n";
    EXPECT_GT(moved, 0);
}
