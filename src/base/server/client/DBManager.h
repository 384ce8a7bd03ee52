#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/core/Observable.h"
#include "engine/core/Static.h"

namespace google::protobuf {
class Message;
}

/// The newest record of each type that the server has pushed.
class DBManager {
public:
    /// None until the server sends one.
    using Record = Observable<std::shared_ptr<const google::protobuf::Message>>;

    static DBManager& Message() { return Static<DBManager>(); }
    /// By the record's full name: "pb.DBPlayer".
    Record& GetDB(const std::string& name) { return m_dbs[name]; }
    int Count() const { return int(m_dbs.size()); }

private:
    std::map<std::string, Record> m_dbs;
};
