#include "save/store/StorageCard.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/Hashes.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/SaveOwner.h"

namespace {
constexpr int k_private = 0600;  // like the player's data
constexpr const char* k_database = "fc_db.db";

/// Path of the account's copy; empty without a card. A name from the server must not lead out of the card.
std::string PlaceOf(const std::string& account) {
    bool isName = !account.empty() && account.find('/') == account.npos && !account.starts_with('.');
    return isName && !Places::Card().empty() ? Files::Join(Files::Join(Places::Card(), account), k_database)
                                             : "";
}

/// Locks the whole card. A card that can't be locked is used all the same.
class CardLock {
public:
    CardLock() : m_folder(open(Places::Card().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        const auto end = Clock::now() + std::chrono::milliseconds(StorageCard::S().patience);
        while (m_folder >= 0 && flock(m_folder, LOCK_EX | LOCK_NB) < 0 &&
               (errno == EINTR || errno == EWOULDBLOCK)) {
            if (Clock::now() > end) {
                close(m_folder);
                throw FileError("another program holds", Places::Card(), EBUSY);
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    CardLock(const CardLock&) = delete;
    ~CardLock() {
        if (m_folder >= 0) close(m_folder);
    }

private:
    using Clock = std::chrono::steady_clock;
    const int m_folder;
};

/// Also keeps the copy under its name with this ending, until another one replaces it.
void Keep(const std::string& copy, const char* ending) {
    Files::Delete(copy + ending);
    if (link(copy.c_str(), (copy + ending).c_str()) < 0) Files::Copy(copy, copy + ending);
}

bool IsDatabase(const std::string& path) {
    return SQLiteHelper(path, false).Status() == SQLiteDBStatus::Opened;
}

/// A note next to a data folder's save lists what that folder last wrote to the card, as a folder copied by
/// hand has the same save id. The card's previous copy follows, in case the game ends between the note and
/// the copy; then the copies on other cards, as players may swap cards.
std::string NoteBeside(const std::string& database) {
    return Files::Join(Files::FolderOf(database), "on-card");
}
bool IsNoted(const std::string& database, const std::string& copy) {
    std::optional<std::string> note = Files::TryRead(NoteBeside(database));
    return !note || note->find(Sha256Text(copy)) != note->npos;  // older games wrote no note
}
/// A mounted disk is a different folder from the one that it covers.
std::string CardName() {
    struct stat folder {};
    if (stat(Places::Card().c_str(), &folder) < 0) return "";
    return std::to_string(folder.st_dev) + "-" + std::to_string(folder.st_ino);
}
void WriteNote(const std::string& database, std::string_view fresh, std::string_view old) {
    constexpr int k_mostOthers = 4;
    const std::string card = " " + CardName(), path = NoteBeside(database),
                      before = Files::TryRead(path).value_or("");
    std::string note = Sha256Text(fresh) + card;
    if (!old.empty()) note += "\n" + Sha256Text(old) + card;
    int others = 0;
    for (std::string_view line : Split(before, '\n'))
        if (line.find(' ') != line.npos && !line.ends_with(card) && ++others <= k_mostOthers)
            note += "\n" + std::string(line);
    Files::Replace(path, note, k_private);
}

void PutAsideNow(const std::string& copy) {
    Files::Delete(copy + ".damaged");
    Files::Move(copy, copy + ".damaged");
}
}  // namespace

std::string StorageCard::Copy::Id() const {
    auto row = std::ranges::find(rows, SaveId::k_row, &ZoKeyValuePair::key);
    return row == rows.end() ? "" : row->value;
}

void StorageCard::Arrange(const std::string& account, const SaveOwner& player) {
    if (PlaceOf(account).empty()) return;
    CardLock lock;
    SaveFolders(player, account, Places::Card()).ArrangeCopiesOf({player, account});
}

StorageCard::Copy StorageCard::Fetch(const std::string& account, const std::string& path) {
    const std::string place = PlaceOf(account);
    if (place.empty()) return {};
    SQLiteHelper::DeleteFile(path);
    Copy copy;
    try {
        std::string bytes;
        {
            CardLock lock;
            bytes = Files::Read(place);
        }
        Files::MakeFolder(Files::FolderOf(path));
        Files::Write(path, bytes);
        copy.isFromHere = IsNoted(path, bytes);
        copy.result = DatabaseCheck::CheckDB(path).empty() ? CardResult::Taken : CardResult::Damaged;
        if (copy.result == CardResult::Taken && DatabaseCheck::IsEmpty(path))
            copy.result = CardResult::Missing;
        if (copy.result == CardResult::Taken) {
            SQLiteHelper database(path, false);
            copy.rows = ZoSyncManagerSQLite::QueryAllDataToKeyValuePairs(database).value_or(copy.rows);
        }
    } catch (const FileError& error) {
        bool isMissing = error.reason == ENOENT || error.reason == ENOTDIR;
        copy.result = isMissing ? CardResult::Missing : CardResult::Unreadable;
        if (!isMissing) LogError("the card's save can't be fetched: " + std::string(error.what()));
    }
    if (copy.result != CardResult::Taken) SQLiteHelper::DeleteFile(path);
    return copy;
}

bool StorageCard::Write(const std::string& database, const std::string& account, bool replacesOther) {
    const std::string place = PlaceOf(account);
    if (place.empty()) return false;
    Files::MakeFolder(Places::Card());
    CardLock lock;
    if (!Files::Exists(database)) return false;  // the player has deleted their data
    const std::string id = SaveId::Of(database);
    if (id.empty()) return false;
    Files::MakeFolder(Files::FolderOf(place));
    for (const std::string& name : Files::List(Files::FolderOf(place)))
        if (name.ends_with(".new")) Files::Delete(Files::Join(Files::FolderOf(place), name));  // unfinished
    std::string bytes = Files::Read(database), old;
    if (Files::Exists(place)) {
        old = Files::Read(place);  // a file that is unreadable now may be intact
        bool isFromHere = IsNoted(database, old);
        if (!IsDatabase(place)) {
            PutAsideNow(place);
        } else if (!DatabaseCheck::IsEmpty(place) && (SaveId::Of(place) != id || !isFromHere)) {
            if (!DatabaseCheck::CheckDB(place).empty())
                PutAsideNow(place);
            else if (!replacesOther)
                return false;
            else
                Keep(place, ".replaced");
        }
        if (!isFromHere) old.clear();
    }
    WriteNote(database, bytes, old);
    Files::Replace(place, bytes, k_private);
    return true;
}

void StorageCard::Disown(const std::string& database) {
    Files::Replace(NoteBeside(database), "", k_private);
}

void StorageCard::PutAside(const std::string& account) {
    CardLock lock;
    if (std::string place = PlaceOf(account); Files::Exists(place)) PutAsideNow(place);
}

void StorageCard::Delete(const std::string& account, const SaveOwner& player) {
    const std::string place = PlaceOf(account);
    if (place.empty()) return;
    CardLock lock;
    auto isHis = [&](const std::string& copy, bool otherwise) {
        auto owner = SaveOwner::Of(copy);
        return owner ? owner->account == player.account : otherwise;
    };
    if (isHis(place, true)) Files::Delete(place);  // first, as this shows whether anything can be deleted
    for (const std::string& name : Files::List(Places::Card())) {
        const std::string folder = Files::Join(Places::Card(), name), copy = Files::Join(folder, k_database);
        const bool isHisFolder = isHis(copy, name == account);
        bool isDeleted = name == account;
        for (const std::string& file : Files::List(folder)) {
            const std::string path = Files::Join(folder, file);
            if (!file.starts_with(k_database) || !isHis(path, isHisFolder)) continue;
            Files::Delete(path);
            isDeleted = true;
        }
        if (isDeleted && Files::List(folder).empty()) Files::Delete(folder);
    }
}
