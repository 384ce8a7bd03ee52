#pragma once
#include "engine/core/List.h"
#include "engine/core/MathTypes.h"
#include "foundation/ByteReader.h"

/// A record was written by a newer version of the game. The text is the record's type.
struct InvalidSaveDataFormat : Error {
    using Error::Error;
};

/// Reads the binary form of save records from bytes owned by the caller. Throws at their end.
class ZoBinaryReader {
public:
    explicit ZoBinaryReader(std::string_view bytes) : m_bytes(bytes) {}

    /// A number, a bool, a text or a `Vector3`.
    template <class T>
    T Read() {
        if constexpr (std::is_same_v<T, bool>)
            return m_bytes.Byte() != 0;
        else if constexpr (std::is_same_v<T, std::string>)
            return std::string(m_bytes.SevenBitText());
        else if constexpr (std::is_same_v<T, Vector3>) {
            float x = Read<float>(), y = Read<float>(), z = Read<float>();
            return {x, y, z};
        } else {
            static_assert(std::is_arithmetic_v<T>);
            return m_bytes.Value<T>();
        }
    }
    /// The number of items that follow: limited to what is possible, so that damage can't use up the memory.
    int ReadCount() {
        int32_t count = m_bytes.Int32();
        return count <= 0 ? 0 : m_bytes.Count(uint32_t(count));
    }
    /// Preceded by a marker byte and their count.
    template <class T>
    List<T> ReadList() {
        m_bytes.Byte();
        List<T> list;
        int count = ReadCount();
        list.Reserve(count);
        for (int i = 0; i < count; ++i) list.Add(Read<T>());
        return list;
    }
    /// Reads a record, which may contain others. Throws if they are nested more deeply than any real one.
    template <class F>
    void Nested(F read) {
        constexpr int k_deepest = 50;
        if (m_depth >= k_deepest) throw FormatError("a saved record is nested too deeply");
        ++m_depth;
        read();
        --m_depth;
    }
    /// After damage, the next value's start is unknown: makes further reading fail instead of giving garbage.
    void GiveUp() { m_bytes = {}; }
    /// The next number, without consuming it.
    int32_t CheckFormat() const { return ByteReader(m_bytes).Int32(); }

private:
    ByteReader m_bytes;
    int m_depth = 0;
};

struct BinarySerializationCheck {
    /// Throws `InvalidSaveDataFormat` if the next record has a newer format than the reader knows.
    static void CheckBinaryFormat(const ZoBinaryReader& reader, int format, const std::string& fullName) {
        if (format < reader.CheckFormat()) throw InvalidSaveDataFormat(fullName);
    }
};
