// Two data folders share a storage card. The player plays in one or the other, sometimes loses one, and
// chooses between saves, while the process is killed, the disk full or the card damaged.
#include "engine/platform/NativeDialog.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "save/store/StorageCard.h"
#include "save/store/SyncDataFromDB.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/game/save/slots/PlayersDevice.h"
#include "ui/settings/Modal_Settings.h"

namespace {
constexpr const char* k_account = "1000000001";

/// The progress of the card's copy; empty if there is no complete one.
std::string OnCard() {
    std::string fetched = Places::Data() + "/looked-at.db";
    auto copy = StorageCard::Fetch(k_account, fetched);
    SQLiteHelper::DeleteFile(fetched);
    return copy.result == CardResult::Taken ? ToText(SyncDataFromDB(copy.rows).Summary().DragonPower) : "";
}

struct Player : KilledDevice {
    const std::string name = Files::NameOf(folder);
    Promises owner{root + "/owner"};  // the owner of the card's copy

    void Begin() {
        StartSignedIn();
        if (AuthMgr::Instance().GetGameId() != k_account) KilledProcess::Fail("another account");
        std::string database = folder + "/" + k_account + "/fc_db.db", onCard = OnCard();
        if (Files::Exists(database)) Await(DatabaseCheck::TryCheckAndFixDB(database));
        bool isLost = DatabaseCheck::IsEmpty(database);
        if (onCard.empty()) Decide();
        auto asked = isLost ? Modal_Settings::CheckSdDb("fc_db") : Modal_Settings::DoMigrate("fc_db");
        bool isOffered = false;
        while (!asked.IsDone()) {
            isOffered |= AnswerQuestion(onCard);
            RunFrame();
        }
        if (m_hasDecided && !AuthMgr::InMigrate()) owner.Keep();
        if (isLost && !onCard.empty() && !isOffered) KilledProcess::Fail("nobody offers " + onCard);
        OpenSaves();
        DatabaseCheck::StartCheckDBWatchDog();
    }
    void Decide() {
        owner.Becomes(name);
        m_hasDecided = true;
    }
    /// Notes the possible outcomes first. True if the card's save was offered.
    bool AnswerQuestion(const std::string& onCard) {
        if (!NativeDialog::Shown().empty()) {
            NativeDialog::Answer(random() % 4 > 0);
            return false;
        }
        Ref<Node> view = GameScreen::View();
        auto question = PopupManager::GetCurrentDefinition();
        if (!view || !question || question->Result) return false;
        if (question->PrefabName == "CardSaveChoice") {
            int choice = int(random() % 3);
            if (choice == 0) here.Becomes(onCard);
            if (choice < 2) Decide();
            GameScreen::Press(choice == 0 ? "There/Button" : choice == 1 ? "Here/Button" : "Close");
        } else if (question->PrefabName == "CardSaveFound") {
            here.Becomes(onCard);
            Decide();
            GameScreen::Press("Yes");
            return true;
        } else {
            onCard.empty() ? question->Cancel() : question->Confirm();  // doesn't quit
            PopupManager::HideCurrent();
        }
        return false;
    }

    [[noreturn]] void Run() {
        Begin();
        CheckWhatWasPromised();
        for (int newest = atoi(Files::TryRead(root + "/newest").value_or("10").c_str());;) {
            FaultyDisk disk(random() % 8 ? FaultyDisk::None : FaultyDisk::Full);
            Files::Replace(root + "/newest", ToText(++newest));
            here.Becomes(ToText(newest));
            Play(newest);
            if (FlushSync()) here.Keep();
            GameScreen::Run(int(random() % 20));
        }
    }
    bool m_hasDecided = false;  // whether the card is to belong to this folder
};
}  // namespace

/// Run by the next test, in a separate process.
TEST(ASharedCard, DISABLED_Play) {
    PlayersDevice::UseServer(getenv("HALLOWFEN_SERVER"));
    Places::SetCard(Files::FolderOf(KilledProcess::Folder()) + "/card");
    Player().Run();
}

TEST(ASharedCard, LosesNobodysSave) {
    std::string root = Places::Data(), onCard;
    Places::SetCard(root + "/card");
    LocalServer server({.data = root + "/server", .package = "build/package"});
    setenv("HALLOWFEN_SERVER", server.Address().c_str(), true);
    int kills = KilledProcess::Count(30), changes = 0, losses = 0;
    std::mt19937 random{unsigned(kills)};
    for (int i = 0; i < kills; ++i) {
        std::string name = random() % 2 ? "A" : "B", device = root + "/" + name;
        SCOPED_TRACE(std::to_string(i) + name);
        if (random() % 6 == 0) {
            Files::Delete(device);
            ++losses;
        }
        std::string copy = Places::Card() + "/" + k_account + "/fc_db.db";
        if (random() % 8 == 0 && Files::Exists(copy)) {
            Files::Write(copy, Files::Read(copy).substr(0, 5000));
            onCard.clear();
        }
        Files::MakeFolder(device);
        KilledProcess::PlayAndKill("ASharedCard.DISABLED_Play", device, "notes", random, 60);
        if (HasFatalFailure()) return;
        std::string now = OnCard();
        if (now == onCard) continue;
        ++changes;
        EXPECT_NE(now, "") << "there was a complete save before";
        EXPECT_TRUE(Promises(root + "/owner").Allow(name))
            << "the player never chose to replace " << onCard << " with " << now;
        onCard = now;
    }
    Places::SetCard("");
    std::cout << kills << " kills, " << losses << " lost folders, " << changes << " times another copy\n";
    EXPECT_GT(changes, 0);
}
