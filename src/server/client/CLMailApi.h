#pragma once
#include "server/client/DBObject.h"
#include "server/messages/mail.pb.h"

/// Given; nothing in the game uses it.
class CLMailApi : public DBObject<pb::DBMail> {
public:
    auto DeleteMail(const pb::CLMail& r) const { return rq.SendMessage<pb::CLMail>("api", r); }
};
