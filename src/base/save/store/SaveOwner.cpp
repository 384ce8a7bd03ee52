#include "save/store/SaveOwner.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Hashes.h"
#include "engine/text/Numbers.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/RowSums.h"

namespace {
constexpr const char *k_database = "fc_db.db", *k_account = "_userID", *k_server = "__serverID";

void MoveAside(const std::string& folder) {
    int number = 2;
    while (Files::Exists(folder + "-" + std::to_string(number))) ++number;
    Files::Move(folder, folder + "-" + std::to_string(number));
}
}  // namespace

bool SaveOwner::Allows(const SaveOwner& player) const {
    return (account.empty() || account == player.account) &&
           (server.empty() || player.server.empty() || server == player.server);
}

std::optional<SaveOwner> SaveOwner::Of(const std::string& database) {
    auto save = SaveFolders::Read(database);
    return save && !save->owner.account.empty() ? std::optional(save->owner) : std::nullopt;
}

void SaveOwner::AddTo(RowChanges& rows) const {
    rows[k_account] = [text = account] { return text; };
    if (!server.empty()) rows[k_server] = [text = server] { return text; };
}

bool SaveOwner::Claim(const std::string& database) const {
    auto save = SaveFolders::Read(database);
    if (!save || save->owner == *this) return true;
    if (!save->owner.Allows(*this)) return false;
    RowChanges mark;
    AddTo(mark);
    try {
        if (SQLiteHelper helper(database, false); helper.Status() == SQLiteDBStatus::Opened)
            helper.Write(mark);
    } catch (const DatabaseError& error) {  // with a full disk they can still play
        LogError("the owner of a save can't be written: " + std::string(error.what()));
    }
    return true;
}

std::string SaveId::Of(const std::string& database) {
    try {
        SQLiteHelper helper(database, false);
        if (helper.Status() != SQLiteDBStatus::Opened) return "";
        for (const auto& [file, data] : helper.Query())
            if (file == k_row) return data;
    } catch (const DatabaseError& error) {
        LogWarning("the id of a save can't be read: " + std::string(error.what()));
    }
    return "";
}

void SaveId::Renew(RowChanges& rows) {
    rows[k_row] = [id = NewGuid()] { return id; };
}

std::optional<SaveFolders::Save> SaveFolders::Read(const std::string& database) {
    std::optional<Save> damaged;
    for (const char* ending : {"", ".ok"}) {
        SQLiteHelper helper(database + ending, false);
        if (helper.Status() != SQLiteDBStatus::Opened) continue;
        const SQLiteHelper::Rows rows = helper.Query();
        if (DatabaseCheck::HasNoRecords(rows)) continue;
        Save save{database, {}};
        for (const auto& [file, data] : rows) {
            if (file == k_account) save.owner.account = data;
            if (file == k_server) save.owner.server = data;
            if (file == "__timeStampLong") save.time = TryParse<int64_t>(data).value_or(0);
        }
        if (!DatabaseCheck::IsReserved(RowSums::FindDamaged(helper))) return save;
        if (!damaged) damaged = save;  // an intact copy shows better whose it is
    }
    return damaged;
}

SaveFolders::SaveFolders(SaveOwner player, const std::string& gameId, const std::string& root)
    : m_player(std::move(player)), m_place(Files::Join(root, gameId)) {
    for (const std::string& name : Files::List(root)) {
        std::string folder = Files::Join(root, name);
        auto save = Read(Files::Join(folder, k_database));
        if (save && folder == m_place)
            m_here = save;
        else if (save)
            m_elsewhere.push_back(*save);
    }
    std::ranges::stable_sort(m_elsewhere, std::greater(), &Save::time);
}

void SaveFolders::MoveHere(bool makesRoom) {
    bool isHere = m_here && m_here->owner == m_player;
    auto his = std::ranges::find(m_elsewhere, m_player, &Save::owner);
    if (!isHere && his != m_elsewhere.end()) {
        if (Files::Exists(m_place)) MoveAside(m_place);
        Files::Move(Files::FolderOf(his->database), m_place);
    } else if (!isHere && makesRoom) {
        MoveAside(m_place);
    }
}

void SaveFolders::Arrange() {
    MoveHere(m_here && !m_here->owner.Allows(m_player));
    // Older backups didn't say whose they are either.
    if (FromElsewhere().empty()) LocalBinaryDBMgr::HandOver(m_player.account, m_player.BackupName());
}

void SaveFolders::ArrangeCopiesOf(const SaveFolders& saves) {
    auto isCopyOf = [this](const Save& save) { return m_here && save.owner == m_here->owner; };
    MoveHere(std::ranges::any_of(saves.m_elsewhere, isCopyOf));
}

std::string SaveFolders::FromElsewhere() const {
    for (const Save& save : m_elsewhere)
        if (IsFromElsewhere(save)) return save.database;
    return "";
}

void SaveFolders::DeleteElsewhere() const {
    for (const Save& save : m_elsewhere) {
        if (!IsFromElsewhere(save)) continue;
        Files::Delete(Files::FolderOf(save.database));
        LocalBinaryDBMgr::GetInstance().DeleteAllFile(save.owner.BackupName());
    }
}

void SaveFolders::Copy(const std::string& database) const {
    std::string here = Files::Join(m_place, k_database), fresh = here + ".tmp";
    Files::MakeFolder(m_place);
    SQLiteHelper(database, false).CopyTo(fresh);
    RowChanges mark;
    m_player.AddTo(mark);
    SaveId::Renew(mark);  // both saves will be played
    SQLiteHelper copy(fresh, false);
    copy.Write(mark);
    copy.Close();
    SQLiteHelper::Install(fresh, here, false);
}

bool SaveFolders::HasOtherPlayers() const {
    return std::ranges::any_of(m_elsewhere,
                               [&](const Save& save) { return save.owner.account != m_player.account; });
}
