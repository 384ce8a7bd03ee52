#pragma once
#include "engine/core/Fields.h"
#include "foundation/ByteReader.h"

// The binary form of table records: all fields in the order of their list, numbers in compact form, names and
// other one-word values as text. Safe on any thread.
void ReadPacked(ByteReader& bytes, const TypeInfo& type, void* value);
void WritePacked(ByteWriter& bytes, const TypeInfo& type, const void* value);

template <class T>
T ReadPacked(ByteReader& bytes) {
    T value{};
    ReadPacked(bytes, TypeOf<T>(), &value);
    return value;
}
