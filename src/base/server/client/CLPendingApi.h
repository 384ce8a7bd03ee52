#pragma once
#include "server/client/DBObject.h"
#include "server/messages/pending.pb.h"
#include "server/messages/storage.pb.h"

/// Rewards and commands that are waiting for the player.
class CLPendingApi : public DBObject<pb::DBEggStorage> {
public:
    auto CLPendingCheck() const { return Api<pb::CLPendingCheck>(pb::CLPendingCheck()); }
    auto CLPendingDone(const pb::CLPendingDone& r) const { return Api<pb::CLPendingDone>(r); }
};
