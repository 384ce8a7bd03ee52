#pragma once
#include <optional>

#include "server/client/DBObject.h"
#include "server/messages/mail.pb.h"

/// Given; nothing in the game uses it.
class CLMailApi : public DBObject<pb::DBMail> {
public:
    /// Returns the mail that was deleted; none if the server didn't send it.
    auto DeleteMail(const std::string& id) const {
        pb::CLMail request;
        request.set_type(pb::DELETE);
        request.set_guid(id);
        return DataOf(rq.SendMessage<pb::CLMail>("api", request));
    }

private:
    static Task<std::optional<pb::MailInfo>> DataOf(Task<pb::CLMail> call) {
        pb::CLMail answer = co_await call;
        co_return answer.has_data() ? std::optional(answer.data()) : std::nullopt;
    }
};
