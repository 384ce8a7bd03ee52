#pragma once
#include <gtest/gtest.h>

#include "save/records/RecordCodec.h"

std::string Text(const records::Record auto& record) {
    return records::Export(record).WriteToJson();
}
template <class T>
T FromText(std::string_view json) {
    T record;
    records::Import(record, *ZoSyncObject::ReadFromJson(json));
    return record;
}

std::string Bytes(const records::Record auto& record) {
    ByteWriter writer;
    records::Write(record, writer);
    return writer.Bytes();
}
template <class T>
T FromBytes(std::string_view bytes) {
    ZoBinaryReader reader(bytes);
    T record;
    records::Read(record, reader);
    return record;
}

/// Returns what remains of a record if an older version of the game wrote it.
template <class T>
T Aged(T record, int format) {
    ByteWriter bytes;
    bytes.Value(int32_t(format));
    records::BinaryWriter writer(bytes, format);
    record.Describe(writer);
    return FromBytes<T>(bytes.Bytes());
}
