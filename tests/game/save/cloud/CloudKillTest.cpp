// A player with two devices, who plays on both, saves to the cloud and loads from there, while the process is
// killed, the connection lost, the disk full or the clock wrong.
#include <atomic>

#include "core/app/Context.h"
#include "engine/core/Time.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "popups/ModalGenericDefinition.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/records/PlayerRecord.h"
#include "save/store/SyncDataFromDB.h"
#include "server/client/RequestManager.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/game/save/slots/PlayersDevice.h"
#include "ui/settings/Modal_Settings.h"

namespace {
struct Player : KilledDevice {
    Promises cloud{root + "/cloud"};
    Promises seen{folder + "/seen"};  // what this device has sent or fetched

    static bool IsIn(const std::string& file, const std::string& line) {
        std::ifstream lines(file);
        for (std::string each; std::getline(lines, each);)
            if (each == line) return true;
        return false;
    }
    void SetWrongClock() {
        int64_t seconds = int64_t(random() % 7'000'000) - 3'500'000;
        frameclock::SetFixedStep(
            1 / 60.0, Time::k_unixEpochTicks + (1'700'000'000 + seconds) * DateTime::k_ticksPerSecond);
    }
    void Begin() {
        SetWrongClock();
        StartSignedIn();
        Context::PutData("ctx/coreapp", "bundleversion", "1.0");
        OpenSaves();
        if (auto player = ZoSaveLoad::Load<SaveData_PlayerData>(ZoSaveLoad::PLAYER)) {
            ZoCloudSaveManager::Instance().cloudDBWriteTime = player->cloudDBSaveTime.m_timestamp;
            ZoCloudSaveManager::Instance().cloudDBReadTime = player->cloudDBReadTime.m_timestamp;
        }
    }

    void PlayOn() {
        int newest = atoi(Files::TryRead(root + "/newest").value_or("10").c_str()) + 1;
        Files::Replace(root + "/newest", ToText(newest));
        here.Becomes(ToText(newest));
        Play(newest);
        if (FlushSync()) here.Keep();
    }

    /// The save in the cloud; empty if it can't be determined.
    static std::string InTheCloud() {
        CloudAnswer answer = Await(CloudDBMgr::getInstance().ReadSaveFile());
        return answer.isDone ? ToText(SyncDataFromDB(answer.files).Summary().DragonPower) : "";
    }
    static std::string Said() {
        auto notice = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        return GameScreen::View() && notice ? notice->BodyText : "";
    }
    static void Finish(bool (*isOver)()) {
        while (!isOver()) RunFrame();
        GameScreen::Run(20);
    }
    void CloseAll() {
        for (int i = 0; i < 4 && GameScreen::View(); ++i) {
            PopupManager::HideCurrent();
            GameScreen::Run(20);
        }
    }

    void Send() {
        std::string old = InTheCloud(), own = ToText(Power());
        if (!old.empty() && !Promises(root + "/cloud").Allow(old))
            KilledProcess::Fail("the cloud has " + old);
        cloud.Becomes(own);
        seen.Becomes(own);
        Await(Modal_Settings::SaveAllFile());
        GameScreen::Run(20);
        if (Said().ends_with("is in the cloud.")) {
            if (!old.empty() && !IsIn(folder + "/seen", old)) KilledProcess::Fail("nobody gave up " + old);
            cloud.Keep();
        } else if (PopupManager::GetCurrentDefinition() && GameScreen::View() && Said().empty()) {
            if (random() % 2) {
                GameScreen::Press("There/Button");
                GameScreen::Press("Yes");
                Finish([] { return Modal_Settings::S().canLoadFile; });
                Take();
            } else {
                GameScreen::Press("Here/Button");
                GameScreen::Press("Upload/Button");
                GameScreen::Press("Yes");
                Finish([] { return Modal_Settings::S().canSaveFile; });
                if (Said().find("now in the cloud") != std::string::npos) cloud.Keep();
            }
        }
        CloseAll();
    }
    void Fetch() {
        Modal_Settings::LoadCloudFile().Forget();
        Finish([] { return Modal_Settings::S().canLoadFile; });
        Take();
        CloseAll();
    }
    /// Answers the questions about an incoming save, if there is one.
    void Take() {
        if (!Said().starts_with("Your progress is here")) return;
        GameScreen::Press("Buttons/Plain");
        GameScreen::Run(20);
        std::string text = Said(), offered = text.substr(text.find("power: ") + 7);
        offered = offered.substr(0, offered.find('\n'));
        if (!Promises(root + "/cloud").Allow(offered)) KilledProcess::Fail("the cloud gave " + offered);
        std::string before = ToText(Power());
        here.Becomes(offered);
        seen.Becomes(offered);
        Answer("Yes");
        std::string now = ToText(Power());
        if (now != before && now != offered) KilledProcess::Fail("nobody wanted " + now);
        if (now == offered) here.Keep();  // otherwise there was no room for it
    }

    [[noreturn]] void Run() {
        Begin();
        CheckWhatWasPromised();
        for (;;) {
            FaultyDisk disk(random() % 8 ? FaultyDisk::None : FaultyDisk::Full);
            switch (random() % 6) {
                case 0: Fetch(); break;
                case 1:
                case 2: Send(); break;
                case 3: SetWrongClock(); break;
                default: PlayOn();
            }
        }
    }
};
}  // namespace

/// Run by the next test, in a separate process.
TEST(TwoDevicesAndACloud, DISABLED_Play) {
    PlayersDevice::UseServer(getenv("HALLOWFEN_SERVER"));
    Player().Run();
}

TEST(TwoDevicesAndACloud, LoseNothingThatWasReportedAsSaved) {
    std::string root = Places::Data();
    LocalServer server({.data = root + "/server", .package = "build/package"});
    setenv("HALLOWFEN_SERVER", server.Address().c_str(), true);
    int kills = KilledProcess::Count(30);
    std::mt19937 random{unsigned(kills)};
    for (int i = 0; i < kills; ++i) {
        SCOPED_TRACE(i);
        std::string device = root + (random() % 2 ? "/A" : "/B");
        Files::MakeFolder(device);
        server.EndFaults();
        if (random() % 4 == 0)
            server.AddFault({.route = "/storage/", .drop = random() % 2 == 0, .lose = true});
        KilledProcess::PlayAndKill("TwoDevicesAndACloud.DISABLED_Play", device, "notes", random, 60);
        if (HasFatalFailure()) return;
    }
    int sent = Promises::Count(root + "/cloud");
    std::cout << kills << " kills, " << sent << " saves in the cloud\n";
    EXPECT_GT(sent, 0);
}
