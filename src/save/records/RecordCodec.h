#pragma once
#include <cmath>
#include <concepts>
#include <optional>
#include <vector>

#include "engine/core/MathTypes.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/engine/ZoSyncObject.h"
#include "save/records/Saved.h"

// A save record is a struct of plain values that lists its fields once:
//
//     struct SaveData_Timer {
//         static constexpr int Format = 2;
//         float m_timeLeft = 0;
//         bool m_isRealTime = false;
//         void Describe(auto& a) {
//             a(m_timeLeft, {0});
//             a(m_isRealTime, {.key = 3, .since = 2});
//         }
//     };
//
// That list serves both forms in which records are stored: the save tree, whose keys are numbers, and the
// older binary form, in the order of the list. The list only names fields: it asks nobody and changes nobody.

namespace records {
template <class T>
concept Record = requires { T::Format; };
template <class T>
inline constexpr bool isVector = false;
template <class T>
inline constexpr bool isVector<std::vector<T>> = true;
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;

template <Record T>
ZoSyncObject Export(const T& record);
template <Record T>
void Import(T& record, const ZoSyncObject& tree);
template <Record T>
void Write(const T& record, ByteWriter& bytes);
/// Throws `InvalidSaveDataFormat`, with nothing read, for a record of a newer version of the game.
template <Record T>
void Read(T& record, ZoBinaryReader& reader);

/// A part whose record is still to come: the tree keeps it as it is, so that nothing gets lost.
struct LaterPart {
    ZoSyncObject tree;
};
/// What the tree holds as a part.
template <class T>
concept Part = Record<T> || std::same_as<T, LaterPart>;

/// A place that is none would spread to everything that is moved by it.
inline Vector3 Sound(Vector3 place) {
    for (float* part : {&place.x, &place.y, &place.z})
        if (!std::isfinite(*part)) *part = 0;
    return place;
}

// ---- The tree ----

class TreeWriter {
public:
    static constexpr bool isTree = true, isReader = false;
    ZoSyncObject tree;

    template <class T>
    void operator()(const T& value, Saved at) {
        if (at.key == Saved::k_notInTree) return;
        if constexpr (isOptional<T>) {
            if (value)
                (*this)(*value, at);
            else if (at.always)
                tree.SetValue(at.key, Part<typename T::value_type> ? SyncValue(ZoSyncObject()) : SyncValue());
        } else if constexpr (std::is_integral_v<T>) {
            tree.SetValue(at.key, at.asText ? SyncValue(std::to_string(value)) : SyncValue(value));
        } else {
            tree.SetValue(at.key, ValueOf(value, at));
        }
    }
    /// Fields that are there only while the flag is set.
    template <class F>
    void When(const bool& exists, Saved, F fields) {
        if (exists) fields();
    }

private:
    template <class T>
    static SyncValue ValueOf(const T& value, Saved at) {
        if constexpr (Record<T>) {
            return Export(value);
        } else if constexpr (std::is_same_v<T, LaterPart>) {
            return value.tree;
        } else if constexpr (std::is_same_v<T, Vector3>) {
            Vector3 sound = Sound(value);
            ZoSyncObject place;
            place.SetValue("x", sound.x);
            place.SetValue("y", sound.y);
            place.SetValue("z", sound.z);
            return place;
        } else if constexpr (isVector<T>) {
            ZoSyncObject list;
            for (size_t i = 0; i < value.size(); ++i) {
                if constexpr (requires { value[i].LocalId(); })
                    if (at.byId) {
                        list.SetValue(value[i].LocalId(), ValueOf(value[i], at));
                        continue;
                    }
                list.SetValue(i, ValueOf(value[i], at));
            }
            return list;
        } else if constexpr (std::is_enum_v<T>) {
            return int(value);
        } else {
            return value;
        }
    }
};

class TreeReader {
public:
    static constexpr bool isTree = true, isReader = true;
    explicit TreeReader(const ZoSyncObject& tree) : m_tree(tree) {}

    template <class T>
    void operator()(T& value, Saved at) {
        if (at.key == Saved::k_notInTree || (at.keep && !m_tree.HasKey(at.key))) return;
        Take(value, at.key, at);
    }
    template <class F>
    void When(bool& exists, Saved at, F fields) {
        const SyncValue* value = m_tree.Find(at.key);
        exists = value && !(value->Tree() && value->Tree()->IsEmpty());
        if (exists) fields();
    }

private:
    template <class T>
    void Take(T& value, const ZoSyncObject::Key& key, Saved at) {
        if constexpr (isOptional<T>) {
            value.reset();
            const SyncValue* stored = m_tree.Find(key);
            if (!stored || stored->IsNull()) return;
            if constexpr (Part<typename T::value_type>)
                if (m_tree.GetSyncObject(key).IsEmpty()) return;
            Take(value.emplace(), key, at);
        } else if constexpr (Record<T>) {
            value = T();
            Import(value, m_tree.GetSyncObject(key));
        } else if constexpr (std::is_same_v<T, LaterPart>) {
            value.tree = m_tree.GetSyncObject(key);
        } else if constexpr (std::is_same_v<T, Vector3>) {
            ZoSyncObject place = m_tree.GetSyncObject(key);
            value = {place.GetFloat("x"), place.GetFloat("y"), place.GetFloat("z")};
        } else if constexpr (isVector<T>) {
            value.clear();
            ZoSyncObject list = m_tree.GetSyncObject(key);
            if constexpr (Record<typename T::value_type>)
                if (at.byId) {
                    for (const ZoSyncObject& part : list.GetUnorderedList())
                        if (!part.IsEmpty()) Import(value.emplace_back(), part);
                    return;
                }
            for (int i = 0; i < list.GetCount(); ++i) {
                typename T::value_type item{};
                TreeReader(list).Take(item, i, at);
                value.push_back(std::move(item));
            }
        } else if constexpr (std::is_same_v<T, int64_t>) {
            value = m_tree.GetLong(key);
        } else if constexpr (std::is_same_v<T, uint64_t>) {
            value = m_tree.GetULong(key);
        } else if constexpr (std::is_enum_v<T>) {
            value = T(m_tree.GetInt(key));
        } else {
            value = m_tree.GetValue<T>(key);
        }
    }

    const ZoSyncObject& m_tree;
};

// ---- The binary form ----

class BinaryWriter {
public:
    static constexpr bool isTree = false, isReader = false;
    BinaryWriter(ByteWriter& bytes, int format) : m_bytes(bytes), m_format(format) {}

    template <class T>
    void operator()(const T& value, Saved at) {
        if (at.inBinary && at.since <= m_format && m_format <= at.until) Put(value, at);
    }
    template <class F>
    void When(const bool& exists, Saved at, F fields) {
        (*this)(exists, at);
        if (exists) fields();
    }

private:
    template <class T>
    void Put(const T& value, Saved at) {
        if constexpr (isOptional<T>) {
            Put(value.has_value(), at);
            if (value) Put(*value, at);
        } else if constexpr (std::is_same_v<T, LaterPart>) {
            throw InvalidOperation("this part has no binary form yet");
        } else if constexpr (Record<T>) {
            Write(value, m_bytes);
        } else if constexpr (std::is_same_v<T, std::string>) {
            m_bytes.SevenBitText(value);
        } else if constexpr (std::is_same_v<T, Vector3>) {
            Vector3 sound = Sound(value);
            for (float part : {sound.x, sound.y, sound.z}) m_bytes.Value(part);
        } else if constexpr (isVector<T>) {
            if (at.marked) m_bytes.Value(uint8_t(0));
            m_bytes.Value(int32_t(value.size()));
            for (const auto& item : value) Put(item, at);
        } else if constexpr (std::is_same_v<T, bool>) {
            m_bytes.Value(uint8_t(value));
        } else {
            m_bytes.Value(value);
        }
    }

    ByteWriter& m_bytes;
    int m_format;
};

class BinaryReader {
public:
    static constexpr bool isTree = false, isReader = true;
    BinaryReader(ZoBinaryReader& reader, int format) : m_reader(reader), m_format(format) {}

    template <class T>
    void operator()(T& value, Saved at) {
        if (at.inBinary && at.since <= m_format && m_format <= at.until) Take(value, at);
    }
    template <class F>
    void When(bool& exists, Saved at, F fields) {
        (*this)(exists, at);
        if (exists) fields();
    }

private:
    template <class T>
    void Take(T& value, Saved at) {
        if constexpr (isOptional<T>) {
            value.reset();
            if (m_reader.Read<bool>()) Take(value.emplace(), at);
        } else if constexpr (std::is_same_v<T, LaterPart>) {
            throw InvalidOperation("this part has no binary form yet");
        } else if constexpr (Record<T>) {
            value = T();
            Read(value, m_reader);
        } else if constexpr (isVector<T>) {
            if (at.marked) m_reader.Read<uint8_t>();
            value.clear();
            int count = m_reader.ReadCount();
            value.reserve(size_t(count));
            while (count-- > 0) {
                typename T::value_type item{};
                Take(item, at);
                value.push_back(std::move(item));
            }
        } else if constexpr (std::is_same_v<T, Vector3>) {
            value = Sound(m_reader.Read<Vector3>());
        } else if constexpr (std::is_enum_v<T>) {
            value = T(m_reader.Read<std::underlying_type_t<T>>());
        } else {
            value = m_reader.Read<T>();
        }
    }

    ZoBinaryReader& m_reader;
    int m_format;
};

// ---- Whole records ----

template <Record T>
ZoSyncObject Export(const T& record) {
    TreeWriter writer;
    const_cast<T&>(record).Describe(writer);  // which only reads
    return std::move(writer.tree);
}
template <Record T>
void Import(T& record, const ZoSyncObject& tree) {
    TreeReader reader(tree);
    record.Describe(reader);
}
template <Record T>
void Write(const T& record, ByteWriter& bytes) {
    bytes.Value(int32_t(T::Format));
    BinaryWriter writer(bytes, T::Format);
    const_cast<T&>(record).Describe(writer);  // which only reads
}
template <Record T>
void Read(T& record, ZoBinaryReader& reader) {
    BinarySerializationCheck::CheckBinaryFormat(reader, T::Format, Demangled(typeid(T).name()));
    int format = reader.Read<int32_t>();
    if (format < 1) return;
    BinaryReader fields(reader, format);
    reader.Nested([&] { record.Describe(fields); });
}
}  // namespace records
