#pragma once
#include "server/client/DBObject.h"
#include "server/messages/platform.pb.h"
#include "server/messages/player.pb.h"

/// The player's account: the session, ad tickets, purchases, and what orders were paid for.
class CLPlayerApi : public DBObject<pb::DBPlayer> {
public:
    auto SetName(const pb::CLPlayerSetName& r) const { return rq.SendMessage<pb::DBPlayer>("api", r); }
    auto BuyAdvert() const { return Api<pb::CLBuyAdvert>(pb::CLBuyAdvert()); }
    auto GetForbidTime() const { return Api<pb::CLGetForbidTime>(pb::CLGetForbidTime()); }
    auto AddForbidTime() const { return Api<pb::CLAddForbidTime>(pb::CLAddForbidTime()); }
    auto DelTicket(const pb::CLDelTicket& r) const { return Api<pb::CLDelTicket>(r); }
    auto RetrieveTickets() const { return Api<pb::CLRetrieveTickets>(pb::CLRetrieveTickets()); }
    auto BonusBuy(const pb::CLBonusBuy& r) const { return Api<pb::CLBonusBuy>(r); }
    auto AddLandScore(const pb::CLAddLandScore& r) const { return Api<pb::CLAddLandScore>(r); }
    auto ValidatePay(const pb::CLBillValidate& r) const {
        return Api<pb::CLBillValidate>(
            r, [](const pb::CLBillValidate& answer) { return answer.has_purchase(); });
    }
    auto CompletePay(const pb::CLBillComplete& r) const { return Api<pb::CLBillComplete>(r); }
    auto UserInfo() const {
        return Mvc<pb::CLUserInfo>(pb::CLUserInfo(), [](const pb::CLUserInfo& answer) {
            return answer.has_player() && answer.has_monthcard() && answer.has_magicpool() &&
                   answer.has_eggstorage();
        });
    }
    /// Returns the session's new token, usually none.
    auto Test() const { return rq.SendHttpGetRequest("/mvc/test"); }
    auto CostMachine(const pb::CLCostMachine& r) const { return Api<pb::CLCostMachine>(r, HasAssets); }
    auto CLCompleteFlow(const pb::CLCompleteFlow& r) const { return Api<pb::CLCompleteFlow>(r); }
    auto CLRecoveryFlow(const pb::CLRecoveryFlow& r) const { return Api<pb::CLRecoveryFlow>(r, HasAssets); }
    /// `T` has a field list for the answer's JSON.
    template <class T>
    auto QueryUndeliveredOrder(std::string path) const {
        return rq.SendHttpGetRequest<T>(std::move(path));
    }
};
