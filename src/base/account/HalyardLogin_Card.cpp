// The player's save on the storage card.
#include "account/AuthMgr.h"
#include "core/game/PlayCalls.h"
#include "core/game/PlayState.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/App.h"
#include "engine/text/Hashes.h"
#include "platform/NativeMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/StorageCard.h"
#include "save/store/SyncDataFromDB.h"

namespace {
/// The save of the signed-in player, here and on the card.
struct Save {
    explicit Save(const std::string& database)
        : account(AuthMgr::Instance().GetGameId()),
          path(Files::Join(Files::Join(Places::Data(), account), database + ".db")),
          fetched(path + ".card"),
          owner(AuthMgr::Instance().GetSaveOwner()) {}
    const std::string account, path, fetched;
    const SaveOwner owner;
};

void LogOnce(const std::string& problem) {
    struct State {
        bool isLogged = false;
    };
    if (!std::exchange(Static<State>().isLogged, true)) LogError("the card can't be written: " + problem);
}

/// The player has agreed to replace what is there.
Task<> ReplaceOnCard(std::string database, std::string account) {
    try {
        co_await RunOnWorker([=] {
            if (std::string fault = DatabaseCheck::CheckDB(database); !fault.empty())
                throw FormatError(fault);  // the card's copy is better
            RowChanges id;
            SaveId::Renew(id);
            if (SaveId::Of(database).empty()) SQLiteHelper(database, false).Write(id);
            StorageCard::Write(database, account, true);
        });
    } catch (...) {
        LogOnce(CurrentErrorText());  // the next start asks the player again
    }
}

/// For when the save on this device isn't open.
Task<CardResult> TakeAtLogin(Save save) {
    CardResult result = co_await RunOnWorker([=] {
        CardResult fetched = StorageCard::Fetch(save.account, save.fetched).result;
        if (fetched != CardResult::Taken) return fetched;
        RowChanges mark;
        save.owner.AddTo(mark);
        SaveId::Renew(mark);  // another data folder may continue the one on the card
        SQLiteHelper(save.fetched, false).Write(mark);
        return fetched;
    });
    if (result != CardResult::Taken) co_return result;
    SaveSyncDataToDBFile::DropCopies(save.path, save.owner);
    co_await RunOnWorker([=] { SaveSyncDataToDBFile::Install(save.fetched, save.path); });
    co_await ReplaceOnCard(save.path, save.account);
    co_return result;
}

Task<CardResult> TakeIntoGame(Save save) {
    StorageCard::Copy copy = co_await RunOnWorker([=] {
        StorageCard::Copy fetched = StorageCard::Fetch(save.account, save.fetched);
        SQLiteHelper::DeleteFile(save.fetched);
        return fetched;
    });
    if (copy.result != CardResult::Taken) co_return copy.result;
    std::erase_if(copy.rows, [](const ZoKeyValuePair& row) { return DatabaseCheck::IsReserved(row.key); });
    co_await PlayCalls::Get().SaveCurrentSceneAndPlayerData(true);
    auto store = ZoSyncManager::Instance().As<ZoSyncManagerSQLite>();
    if (!store) co_return CardResult::Unreadable;
    // Must come first, so that this older save is never mistaken for the newer one on the card.
    std::string old = co_await store->SetSaveId(NewGuid());
    if (!co_await ZoSaveLoad::LoadDataFromZoKeyValueParis(std::move(copy.rows))) {
        co_await store->SetSaveId(old);
        co_return CardResult::Unreadable;
    }
    co_await RunOnWorker([=] { SQLiteHelper(save.path, false).CopyTo(save.fetched); });
    co_await ReplaceOnCard(save.fetched, save.account);
    SQLiteHelper::DeleteFile(save.fetched);
    co_return copy.result;
}

Task<> Take(Save save, Callback<void(int)> callback) {
    CardResult result = CardResult::Unreadable;
    try {
        if (PlayState::S().IsDataLoaded)
            result = co_await TakeIntoGame(save);
        else
            result = co_await TakeAtLogin(save);
    } catch (...) {
        LogError("the card's save can't be loaded: " + CurrentErrorText());
    }
    if (result == CardResult::Taken) AuthMgr::StopMigrate();
    callback(int(result));
}

Task<> Delete(Save save, Callback<void(bool)> callback) {
    bool isDeleted = false;
    try {
        co_await RunOnWorker([=] { StorageCard::Delete(save.account, save.owner); });
        isDeleted = true;
    } catch (...) {
        LogError("the card's save can't be deleted: " + CurrentErrorText());
    }
    callback(isDeleted);
}

Task<> Ask(Callback<void(bool)> callback, std::string title, std::string content, std::string ok,
           std::string cancel) {
    callback(co_await NativeMgr::Ins().ShowDialog(title, content, ok, cancel));
}
}  // namespace

void HalyardLogin::BackupDatabase(const std::string& database) {
    m_hasNews = true;
    if (!m_isWriting && !Places::Card().empty()) WriteToCard(database).Forget();
}

Task<> HalyardLogin::WriteToCard(std::string database) {
    m_isWriting = true;
    while (std::exchange(m_hasNews, false)) {
        UnfinishedWork writing("the card's copy of the save");
        try {
            co_await RunOnWorker(
                [save = Save(database)] { StorageCard::Write(save.path + ".ok", save.account, false); });
        } catch (...) {
            LogOnce(CurrentErrorText());
        }
    }
    m_isWriting = false;
}

Task<> HalyardLogin::MigrateFromLocal(std::string database) {
    Save save(database);
    return ReplaceOnCard(save.path, save.account);
}

void HalyardLogin::MigrateFromSdCard(const std::string& database, Callback<void(int)> callback) {
    Take(Save(database), std::move(callback)).Forget();
}

void HalyardLogin::DeleteSdCardDb(Callback<void(bool)> callback) {
    Delete(Save(ZoSyncManagerSQLite::DB_NAME), std::move(callback)).Forget();
}

void HalyardLogin::ShowNativeDialog(Callback<void(bool)> callback, const std::string& title,
                                    const std::string& content, const std::string& ok,
                                    const std::string& cancel) {
    Ask(std::move(callback), title, content, ok, cancel).Forget();
}
