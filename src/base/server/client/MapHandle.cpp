#include "server/client/MapHandle.h"

#include <google/protobuf/message.h>

#include "engine/core/Log.h"
#include "server/client/DBManager.h"
#include "server/client/SmapleHandle.h"
#include "server/messages/consts.pb.h"
#include "server/messages/player.pb.h"

MapHandle::MapHandle() {
    Add<pb::ErrorInfo>("SmapleHandle");
    Add<pb::LoginEvent>("SmapleHandle");
}

template <class T>
void MapHandle::Add(const char* className) {
    std::string key = T::descriptor()->full_name();
    LogInfo("Add handler " + key + " in type " + className);
    m_handlers.Add(key, {className, &T::default_instance(), [](const Message& message) {
                             SmapleHandle::Notice(static_cast<const T&>(message));
                         }});
}

void MapHandle::Call(const std::string& name, std::string_view payload) {
    using namespace google::protobuf;
    LogInfo("MapHandle Call " + name);
    if (const HandlerAction* handler = m_handlers.Find(name)) return handler->Call(payload);

    LogInfo("Message " + name + " not has handler");
    const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName(name);
    if (!type) return LogError("Message " + name + " not exist");
    HandlerAction handler{name, MessageFactory::generated_factory()->GetPrototype(type)};
    handler.Call(payload);
    m_handlers.Add(name, handler);
}

void MapHandle::HandlerAction::Call(std::string_view payload) const {
    LogInfo("HandlerAction  Call " + name);
    std::shared_ptr<Message> message(type->New());
    if (!message->ParseFromArray(payload.data(), int(payload.size())))
        throw FormatError("no valid " + type->GetTypeName());
    if (notice)
        notice(*message);
    else
        DBManager::Message().GetDB(type->GetTypeName()).Set(message);
}
