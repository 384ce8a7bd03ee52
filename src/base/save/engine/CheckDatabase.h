#pragma once
#include "engine/core/Log.h"
#include "save/records/RecordCodec.h"

/// For developers: checks that a record survives both forms in which it can be saved.
struct CheckDatabase {
    template <records::Record T>
    static bool IsEqual(const T& record) {
        std::string type = Demangled(typeid(T).name()), json = records::Export(record).WriteToJson();
        ByteWriter bytes;
        records::Write(record, bytes);
        T fromJson, fromBytes;
        records::Import(fromJson, ZoSyncObject::ReadFromJson(json).value_or(ZoSyncObject()));
        ZoBinaryReader reader(bytes.Bytes());
        records::Read(fromBytes, reader);
        const char* fault = records::Export(fromJson).WriteToJson() != json    ? ":json比对失败"
                            : records::Export(fromBytes).WriteToJson() != json ? ":二进制比对失败"
                                                                               : nullptr;
        if (fault)
            LogError(type + fault);
        else
            LogWarning("验证" + type + "成功");
        return !fault;
    }
};
