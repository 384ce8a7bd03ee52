#pragma once
#include "server/client/DBObject.h"
#include "server/messages/storage.pb.h"

/// The egg storage and the orb machine.
class CLStorageApi : public DBObject<pb::DBEggStorage> {
public:
    auto CLUnlockEggStorage() const {
        return Api<pb::CLUnlockEggStorage>(pb::CLUnlockEggStorage(), HasAssets);
    }
    auto CLUnlockCell(const pb::CLUnlockCell& r) const {
        return Api<pb::CLUnlockCell>(r, [](const pb::CLUnlockCell& answer) { return answer.has_storage(); });
    }
    auto CLUnlockOrders(const pb::CLUnlockOrders& r) const { return Api<pb::CLUnlockOrders>(r); }
    auto CLUnlockMachine() const { return Api<pb::CLUnlockMachine>(pb::CLUnlockMachine(), HasAssets); }
    auto CLMakeOrb(const pb::CLMakeOrb& r) const { return Api<pb::CLMakeOrb>(r, HasAssets); }
    auto CLMergeOrb(const pb::CLMergeOrb& r) const { return Api<pb::CLMergeOrb>(r, HasAssets); }
    auto CLRefundMakeOrb(const pb::CLRefundMakeOrb& r) const {
        return Api<pb::CLRefundMakeOrb>(r, HasAssets);
    }
    auto CLVerifyMakeOrb(const pb::CLVerifyMakeOrb& r) const { return Api<pb::CLVerifyMakeOrb>(r); }
};
