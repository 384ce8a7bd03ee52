#pragma once
#include <algorithm>
#include <cmath>
#include <concepts>
#include <optional>
#include <vector>

#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "save/engine/ZoBinaryReader.h"
#include "save/engine/ZoSyncObject.h"
#include "save/records/Boxed.h"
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
// That list is used for both stored forms: the save tree, whose keys are numbers, and the older binary
// form, in the order of the list. It must only name fields, without using or changing anything else, since
// workers read and write records while the game continues. A `Format` of 0 means that the binary form
// doesn't begin with its version.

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
template <class T>
inline constexpr bool isOptional<Boxed<T>> = true;
template <class T>
inline constexpr bool isMap = false;
template <class K, class V>
inline constexpr bool isMap<Map<K, V>> = true;

template <Record T>
ZoSyncObject Export(const T& record);
template <Record T>
void Import(T& record, const ZoSyncObject& tree);
template <Record T>
void Write(const T& record, ByteWriter& bytes);
/// Throws `InvalidSaveDataFormat`, without reading anything, if the record is from a newer game.
template <Record T>
void Read(T& record, ZoBinaryReader& reader);

void ReportUnsupported(int format, const std::string& record);
/// Reports to developers what a record has lost through damage, for `Try`.
struct Report {
    const char* text;
    void operator()(const std::exception& error, int) const;
};

/// Nothing can be made from it, so lists leave it out.
template <class T>
bool IsNone(const T& item) {
    if constexpr (requires { item.IsNone(); })
        return item.IsNone();
    else
        return false;
}
/// An invalid position would spread to everything that is moved by it.
inline Vector3 Finite(Vector3 place) {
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
        if constexpr (requires { value.begin(); })
            if (at.unlessEmpty && !(value.begin() != value.end())) return;
        if constexpr (isOptional<T>) {
            if (at.flag != Saved::k_notInTree) tree.SetValue(at.flag, value.has_value());
            if (value)
                tree.SetValue(at.key, ValueOf(*value, at));
            else if (at.always)
                tree.SetValue(at.key,
                              Record<typename T::value_type> ? SyncValue(ZoSyncObject()) : SyncValue());
        } else if (at.name) {
            tree.SetValue(at.name, ValueOf(value, at));
        } else {
            tree.SetValue(at.key, ValueOf(value, at));
        }
    }
    /// Fields that only exist while the flag is set.
    template <class F>
    void When(const bool& exists, Saved, F fields) {
        if (exists) fields();
    }
    /// The format of the data being read, for changes without new fields. The tree stores it under the key.
    int Version(int present, Saved at) {
        tree.SetValue(at.key, present);
        return present;
    }
    /// If the binary form is damaged here, the remaining fields keep their defaults, and the second function
    /// gets the error and the expected length of the last list.
    template <class F, class G>
    void Try(F fields, G) {
        fields();
    }

private:
    template <class T>
    static SyncValue ValueOf(const T& value, Saved at) {
        if constexpr (Record<T>) {
            return Export(value);
        } else if constexpr (std::is_same_v<T, Vector3>) {
            Vector3 finite = Finite(value);
            ZoSyncObject place;
            place.SetValue("x", finite.x);
            place.SetValue("y", finite.y);
            place.SetValue("z", finite.z);
            return place;
        } else if constexpr (isVector<T>) {
            ZoSyncObject list;
            for (const auto& item : value) {
                if (IsNone(item)) continue;
                if constexpr (requires { item.LocalId(); })
                    if (at.byId) {
                        AddById(list, item);
                        continue;
                    }
                list.SetValue(list.GetCount(), ValueOf(item, at));
            }
            return list;
        } else if constexpr (isMap<T>) {
            ZoSyncObject parts;
            for (const auto& each : value) {
                if constexpr (requires { each.value.LocalId(); })
                    AddById(parts, each.value);
                else
                    parts.SetValue(each.key, ValueOf(each.value, at));
            }
            return parts;
        } else if constexpr (std::is_enum_v<T>) {
            return int(value);
        } else if constexpr (std::is_integral_v<T>) {
            return at.asText ? SyncValue(std::to_string(value)) : SyncValue(value);
        } else {
            return value;
        }
    }
    /// Readers ignore the names, so if two are equal, one is renamed: nothing may be lost.
    template <class T>
    static void AddById(ZoSyncObject& parts, const T& record) {
        std::string id = record.LocalId();
        while (parts.HasKey(id)) id += '+';
        parts.SetValue(id, Export(record));
    }
};

class TreeReader {
public:
    static constexpr bool isTree = true, isReader = true;
    explicit TreeReader(const ZoSyncObject& tree) : m_tree(tree) {}

    template <class T>
    void operator()(T& value, Saved at) {
        if (at.key == Saved::k_notInTree) return;
        if (at.name)
            TakeIfThere(value, at.name, at);
        else
            TakeIfThere(value, at.key, at);
    }
    template <class F>
    void When(bool& exists, Saved at, F fields) {
        const SyncValue* value = m_tree.Find(at.key);
        exists = value && !(value->Tree() && value->Tree()->IsEmpty());
        if (exists) fields();
    }
    int Version(int, Saved at) { return m_tree.GetInt(at.key); }
    template <class F, class G>
    void Try(F fields, G) {
        fields();
    }

private:
    template <class T>
    void TakeIfThere(T& value, const ZoSyncObject::Key& key, Saved at) {
        if (at.orZero || m_tree.HasKey(key)) Take(value, key, at);
    }
    template <class T>
    void Take(T& value, const ZoSyncObject::Key& key, Saved at) {
        if constexpr (isOptional<T>) {
            value.reset();
            const SyncValue* stored = m_tree.Find(key);
            if (!stored || stored->IsNull()) return;
            if (stored->Tree() && stored->Tree()->IsEmpty()) return;
            if (at.flag != Saved::k_notInTree && !m_tree.GetValue<bool>(at.flag)) return;
            typename T::value_type present{};
            Take(present, key, at);
            value = std::move(present);
        } else if constexpr (Record<T>) {
            value = T();
            Import(value, m_tree.GetSyncObject(key));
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
        } else if constexpr (isMap<T>) {
            value.Clear();
            ZoSyncObject parts = m_tree.GetSyncObject(key);
            for (const std::string& name : parts.GetKeys())
                TreeReader(parts).Take(value.GetOrAdd(name), name, at);
        } else if constexpr (std::is_same_v<T, int64_t>) {
            value = m_tree.GetLong(key);
        } else if constexpr (std::is_same_v<T, uint64_t>) {
            value = m_tree.GetULong(key);
        } else if constexpr (std::is_same_v<T, uint16_t>) {
            value = m_tree.GetUShort(key);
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
    int Version(int present, Saved) { return present; }
    template <class F, class G>
    void Try(F fields, G) {
        fields();
    }

private:
    template <class T>
    void Put(const T& value, Saved at) {
        if constexpr (isOptional<T>) {
            Put(value.has_value(), at);
            if (value) Put(*value, at);
        } else if constexpr (Record<T>) {
            Write(value, m_bytes);
        } else if constexpr (std::is_same_v<T, std::string>) {
            m_bytes.SevenBitText(value);
        } else if constexpr (std::is_same_v<T, Vector3>) {
            Vector3 finite = Finite(value);
            for (float part : {finite.x, finite.y, finite.z}) m_bytes.Value(part);
        } else if constexpr (isVector<T>) {
            if (at.marked) m_bytes.Value(uint8_t(0));
            int32_t count = 0;
            for (const auto& item : value) count += !IsNone(item);
            m_bytes.Value(count);
            for (const auto& item : value)
                if (!IsNone(item)) Put(item, at);
        } else if constexpr (isMap<T>) {
            m_bytes.Value(int32_t(value.Count()));
            for (const auto& each : value) {
                if constexpr (!Record<std::decay_t<decltype(each.value)>>) Put(each.key, at);
                Put(each.value, at);
            }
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
        if (!m_isLost && at.inBinary && at.since <= m_format && m_format <= at.until) Take(value, at);
    }
    template <class F>
    void When(bool& exists, Saved at, F fields) {
        (*this)(exists, at);
        if (exists) fields();
    }
    int Version(int, Saved) { return m_format; }
    template <class F, class G>
    void Try(F fields, G onDamage) {
        try {
            fields();
        } catch (const InvalidSaveDataFormat&) {
            throw;  // it isn't damaged, and a newer version can read it
        } catch (const std::exception& error) {
            m_isLost = true;
            m_reader.GiveUp();
            onDamage(error, m_listLength);
        }
    }

private:
    template <class T>
    void Take(T& value, Saved at) {
        if constexpr (isOptional<T>) {
            if (!m_reader.Read<bool>()) return value.reset();
            typename T::value_type present{};
            Take(present, at);
            value = std::move(present);
        } else if constexpr (Record<T>) {
            T whole;
            Read(whole, m_reader);
            value = std::move(whole);
        } else if constexpr (isVector<T>) {
            if (at.marked) m_reader.Read<uint8_t>();
            value.clear();
            m_listLength = m_reader.ReadCount();
            value.reserve(size_t(m_listLength));
            for (int count = m_listLength; count > 0; --count) {
                typename T::value_type item{};
                Take(item, at);
                value.push_back(std::move(item));
            }
        } else if constexpr (isMap<T>) {
            value.Clear();
            for (int count = m_reader.ReadCount(); count > 0; --count) {
                std::string name = m_reader.Read<std::string>();
                Take(value.GetOrAdd(name), at);
            }
        } else if constexpr (std::is_same_v<T, Vector3>) {
            value = Finite(m_reader.Read<Vector3>());
        } else if constexpr (std::is_enum_v<T>) {
            value = T(m_reader.Read<std::underlying_type_t<T>>());
        } else {
            value = m_reader.Read<T>();
        }
    }

    ZoBinaryReader& m_reader;
    int m_format;
    int m_listLength = 0;  // of the last list
    bool m_isLost = false;
};

// ---- Whole records ----

template <Record T>
ZoSyncObject Export(const T& record) {
    TreeWriter writer;
    const_cast<T&>(record).Describe(writer);  // it only reads the record
    return std::move(writer.tree);
}
template <Record T>
void Import(T& record, const ZoSyncObject& tree) {
    TreeReader reader(tree);
    record.Describe(reader);
}
template <Record T>
void Write(const T& record, ByteWriter& bytes) {
    if (T::Format > 0) bytes.Value(int32_t(T::Format));
    BinaryWriter writer(bytes, std::max(T::Format, 1));
    const_cast<T&>(record).Describe(writer);  // it only reads the record
}

template <Record T>
void Read(T& record, ZoBinaryReader& reader) {
    int format = 1;
    if (T::Format > 0) {
        static const std::string name = Demangled(typeid(T).name());
        BinarySerializationCheck::CheckBinaryFormat(reader, T::Format, name);
        format = reader.Read<int32_t>();
        if (format < 1) return ReportUnsupported(format, name);
    }
    BinaryReader fields(reader, format);
    reader.Nested([&] { record.Describe(fields); });
}
}  // namespace records
