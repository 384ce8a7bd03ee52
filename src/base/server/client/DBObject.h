#pragma once
#include "server/client/DBManager.h"
#include "server/client/RequestManager.h"
#include "server/client/WebSocketManager.h"

/// The base of the call classes. `T` is the record that the server keeps for their area.
///
/// A class has a row for each of its calls: the message that is sent, and the type of the answer. Rows with a
/// condition treat an answer that doesn't meet it as a failed call.
template <class T>
class DBObject {
public:
    DBManager::Record& db = DBManager::Message().GetDB(T::descriptor()->full_name());
    WebSocketManager& ws = WebSocketManager::Instance();

protected:
    using Message = RequestManager::Message;

    RequestManager& rq = RequestManager::Instance();

    template <class Answer>
    auto Api(const Message& request, bool (*isWhole)(const Answer&) = nullptr) const {
        return rq.SendMessageErr<Answer>("api", request, isWhole);
    }
    template <class Answer>
    auto Mvc(const Message& request, bool (*isWhole)(const Answer&) = nullptr) const {
        return rq.SendMessageErr<Answer>("mvc", request, isWhole);
    }
    /// For answers that consist of balances: an answer without any would leave the player with nothing.
    template <class Answer>
    static bool HasAssets(const Answer& answer) {
        return !answer.assets().empty();
    }
};
