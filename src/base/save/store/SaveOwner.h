#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/Places.h"
#include "save/store/SQLiteHelper.h"

/// Whom a save belongs to. The server's numbers, after which the folders of the saves are named, can't tell:
/// another server, or one that has lost its file, gives them to others. So each database says it itself.
struct SaveOwner {
    std::string account;  // the player's own id, the same at every server
    std::string server;   // which one numbers him; empty where that, or an older save, doesn't say it
    bool operator==(const SaveOwner&) const = default;

    /// Whether this player may open the save. What isn't marked yet goes by its folder.
    bool Allows(const SaveOwner& player) const;
    /// Whom a database names; none when it can't say it.
    static std::optional<SaveOwner> Of(const std::string& database);
    /// To mark a database.
    void AddTo(RowChanges& rows) const;
    /// Marks a database as this player's. False when it is another's.
    bool Claim(const std::string& database) const;
    /// Of his local backups.
    std::string BackupName() const { return server.empty() ? account : account + "@" + server; }
};

/// Which save a database holds: its copies have the same id, and another save never has.
struct SaveId {
    static constexpr const char* k_row = "__saveId";
    /// Empty when the database has none, or can't be read.
    static std::string Of(const std::string& database);
    /// Marks a database as a save of its own.
    static void Renew(RowChanges& rows);
};

/// The saves on this device, or their copies on a card, as one player finds them. Each lies in a folder of
/// its own.
class SaveFolders {
public:
    SaveFolders(SaveOwner player, const std::string& gameId, const std::string& root = Places::Data());

    /// Moves his save into the folder of his number, wherever it lies. Somebody else's makes room there, and
    /// is found in the same way. Nobody may have them open.
    void Arrange();
    /// The same with copies of these saves. One whose save is gone stays: who has its number now may be the
    /// player who lost it.
    void ArrangeCopiesOf(const SaveFolders& saves);
    /// The database of his newest save from another server; empty for none.
    std::string FromElsewhere() const;
    /// Puts a copy of that database into the folder of his number.
    void Copy(const std::string& database) const;
    /// All that he has from other servers, with its backups.
    void DeleteElsewhere() const;
    bool HasOtherPlayers() const;

private:
    struct Save {
        std::string database;
        SaveOwner owner;
        int64_t time = 0;  // of the last change
    };
    friend SaveOwner;
    bool IsFromElsewhere(const Save& save) const {
        return save.owner.account == m_player.account && save.owner != m_player;
    }
    static std::optional<Save> Read(const std::string& database);
    void MoveHere(bool makesRoom);

    const SaveOwner m_player;
    const std::string m_place;  // the folder of his number
    std::optional<Save> m_here;
    std::vector<Save> m_elsewhere;  // the newest first
};
