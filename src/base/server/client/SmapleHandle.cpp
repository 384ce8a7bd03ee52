#include "server/client/SmapleHandle.h"

#include <google/protobuf/util/json_util.h>

#include "engine/core/Log.h"
#include "server/client/WebSocketManager.h"
#include "server/messages/consts.pb.h"
#include "server/messages/player.pb.h"

void SmapleHandle::Notice(const pb::ErrorInfo& info) {
    LogError("ErrorInfo:" + info.msg());
    S().OnErrorMessage(info.msg());
}

void SmapleHandle::Notice(const pb::LoginEvent& event) {
    std::string json;
    (void)google::protobuf::util::MessageToJsonString(event, &json);
    LogError("LoginEvent:" + json);
    WebSocketManager::Instance().IsForceLogout = true;
}
