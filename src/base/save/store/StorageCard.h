#pragma once
#include <atomic>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "save/store/SaveDataConvert.h"

struct SaveOwner;

/// The result of checking the card's copy; the numbers are the answers of `IUserInfo::MigrateFromSdCard`.
ENUM(CardResult, Taken, Damaged, Missing, Unreadable)

/// A folder outside the player's data with a second copy of each account's save, as "ACCOUNT/fc_db.db". Calls
/// wait for each other, also for those of another game that uses the card, so they belong on a worker. A call
/// that waits too long throws `FileError`.
struct StorageCard {
    struct Statics {
        std::atomic<int> patience = 5000;  // milliseconds
    };
    static Statics& S() { return Static<Statics>(); }

    struct Copy {
        CardResult result = CardResult::Missing;
        std::vector<ZoKeyValuePair> rows;
        bool isFromHere = true;  // written by this data folder, not by a copy of it or its original
        std::string Id() const;  // the save's id
    };
    /// Call it before the player uses the card: other accounts here may have had the same number.
    static void Arrange(const std::string& account, const SaveOwner& player);
    /// Puts the copy at `path`, on this device, and checks it there. It is kept only if it is sound.
    static Copy Fetch(const std::string& account, const std::string& path);
    /// Copies a database that nobody writes to. A copy from another save or data folder is only replaced with
    /// the player's consent; it then stays as "fc_db.db.replaced". False if nothing was written.
    static bool Write(const std::string& database, const std::string& account, bool replacesOther);
    /// Call this if a database isn't the one that the player has last played, even if its id is the same:
    /// Play asks whether it or the card's copy counts.
    static void Disown(const std::string& database);
    static void PutAside(const std::string& account);  // keeps a damaged copy as "fc_db.db.damaged"
    /// Deletes all copies of the player's saves, by their owner, as other devices may have given the number
    /// to others, too. An unmarked one belongs to the player of its folder.
    static void Delete(const std::string& account, const SaveOwner& player);
};
