#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/Places.h"
#include "save/store/SQLiteHelper.h"

/// The owner of a save. The server's numbers, which name the save folders, aren't enough:
/// another server, or one that has lost its file, gives them to others. So each database contains its owner.
struct SaveOwner {
    std::string account;  // the player's own id, the same on every server
    std::string server;   // the server that numbers the player; empty if it, or an older save, doesn't say
    bool operator==(const SaveOwner&) const = default;

    /// Whether this player may open the save. An unmarked save belongs to the player of its folder.
    bool Allows(const SaveOwner& player) const;
    /// The owner named in a database; none if it doesn't say.
    static std::optional<SaveOwner> Of(const std::string& database);
    /// Adds the rows that mark a database.
    void AddTo(RowChanges& rows) const;
    /// Marks a database as this player's. False if it is another's.
    bool Claim(const std::string& database) const;
    /// The name of the player's local backups.
    std::string BackupName() const { return server.empty() ? account : account + "@" + server; }
};

/// Identifies the save in a database: copies have the same id, other saves never do.
struct SaveId {
    static constexpr const char* k_row = "__saveId";
    /// Empty if the database has none, or can't be read.
    static std::string Of(const std::string& database);
    /// Marks a database as a separate save.
    static void Renew(RowChanges& rows);
};

/// The saves on this device, or their copies on a card, from one player's point of view.
/// Each has its own folder.
class SaveFolders {
public:
    SaveFolders(SaveOwner player, const std::string& gameId, const std::string& root = Places::Data());

    /// Moves the player's save into the folder of their number, wherever it is. Another player's save is
    /// moved out of the way, and can be found in the same way. Nobody may have them open.
    void Arrange();
    /// The same for copies of these saves. A copy whose save is gone stays: its number's current player may
    /// be the one who lost it.
    void ArrangeCopiesOf(const SaveFolders& saves);
    /// The database of the player's newest save from another server; empty if there is none.
    std::string FromElsewhere() const;
    /// Puts a copy of that database into the folder of the player's number.
    void Copy(const std::string& database) const;
    /// Deletes all of the player's saves from other servers, with their backups.
    void DeleteElsewhere() const;
    bool HasOtherPlayers() const;

private:
    struct Save {
        std::string database;
        SaveOwner owner;
        int64_t time = 0;  // when it was last changed
    };
    friend SaveOwner;
    bool IsFromElsewhere(const Save& save) const {
        return save.owner.account == m_player.account && save.owner != m_player;
    }
    static std::optional<Save> Read(const std::string& database);
    void MoveHere(bool makesRoom);

    const SaveOwner m_player;
    const std::string m_place;  // the folder of the player's number
    std::optional<Save> m_here;
    std::vector<Save> m_elsewhere;  // the newest first
};
