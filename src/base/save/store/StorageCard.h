#pragma once
#include <atomic>
#include <string>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "save/store/SaveDataConvert.h"

struct SaveOwner;

/// What came of a look at the card's copy; the numbers are `IUserInfo::MigrateFromSdCard`'s answers.
ENUM(CardResult, Taken, Damaged, Missing, Unreadable)

/// A folder outside the player's data that keeps each account's save a second time, as "ACCOUNT/fc_db.db".
/// Calls wait for each other, also those of another game that uses the card: they belong on a worker. Who
/// waits too long throws `FileError`.
struct StorageCard {
    struct Statics {
        std::atomic<int> patience = 5000;  // milliseconds
    };
    static Statics& S() { return Static<Statics>(); }

    struct Copy {
        CardResult result = CardResult::Missing;
        std::vector<ZoKeyValuePair> rows;
        bool isFromHere = true;  // this data folder wrote it, and not one that was copied from it or to it
        std::string Id() const;  // of the save
    };
    /// Before the player uses the card: other accounts of this device may have had his number.
    static void Arrange(const std::string& account, const SaveOwner& player);
    /// Puts the copy at `path`, on this device, and checks it there. Only a sound one stays.
    static Copy Fetch(const std::string& account, const std::string& path);
    /// Copies a database that nobody writes to. What another save or another data folder has put there makes
    /// room only by the player's word; the old copy then stays as "fc_db.db.replaced". False when nothing was
    /// written.
    static bool Write(const std::string& database, const std::string& account, bool replacesOther);
    static void PutAside(const std::string& account);  // a damaged copy, as "fc_db.db.damaged"
    /// All that is kept of him. What can't say whose it is goes by its folder: other devices may have given
    /// his number to others, too.
    static void Delete(const std::string& account, const SaveOwner& player);
};
