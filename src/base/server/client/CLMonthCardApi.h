#pragma once
#include "server/client/DBObject.h"
#include "server/messages/mcard.pb.h"

class CLMonthCardApi : public DBObject<pb::DBMonthCard> {
public:
    auto Buy(const pb::CLMonthCardBuy& r) const { return rq.SendMessage<pb::DBMonthCard>("api", r); }
    auto Collect(const pb::CLMonthCardCollect& r) const { return rq.SendMessage<pb::DBMonthCard>("api", r); }
    auto CollectAll() const { return Api<pb::CLMonthCardCollectAll>(pb::CLMonthCardCollectAll()); }
};
