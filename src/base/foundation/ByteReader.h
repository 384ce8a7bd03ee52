#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>

#include "engine/core/Errors.h"

/// A file or message ended before everything was read.
struct UnderflowError : Error {
    using Error::Error;
};

/// Reads little-endian values from bytes owned by the caller. Never past their end.
class ByteReader {
public:
    ByteReader() = default;
    explicit ByteReader(std::string_view bytes) : m_rest(bytes), m_size(bytes.size()) {}

    size_t Left() const { return m_rest.size(); }
    size_t Position() const { return m_size - m_rest.size(); }

    std::string_view Bytes(size_t count) {
        if (count > m_rest.size()) [[unlikely]]
            ThrowUnderflow();
        std::string_view bytes = m_rest.substr(0, count);
        m_rest.remove_prefix(count);
        return bytes;
    }
    template <class T>
    T Value() {
        T value;
        std::memcpy(&value, Bytes(sizeof value).data(), sizeof value);
        return value;
    }
    uint8_t Byte() { return Value<uint8_t>(); }
    int32_t Int32() { return Value<int32_t>(); }
    float Float() { return Value<float>(); }

    /// Seven bits per byte, least significant first; the high bit means that more follow.
    uint32_t SevenBitUInt() {
        if (m_rest.empty() || m_rest[0] & 0x80) [[unlikely]]
            return LongSevenBitUInt();
        return Byte();
    }
    std::string_view SevenBitText() { return Bytes(SevenBitUInt()); }
    /// One to five bytes, most significant first; the first one's high bits say how many.
    uint32_t CompactUInt();
    int32_t CompactInt() { return int32_t(CompactUInt()); }
    std::string_view CompactText() { return Bytes(CompactUInt()); }
    /// The number of things that take at least one byte each: it can't exceed the remaining bytes.
    int Count(uint32_t count) const {
        if (count > m_rest.size()) ThrowUnderflow();
        return int(count);
    }

private:
    uint32_t LongSevenBitUInt();
    [[noreturn]] static void ThrowUnderflow();

    std::string_view m_rest;
    size_t m_size = 0;
};

/// Writes the format that `ByteReader` reads.
class ByteWriter {
public:
    template <class T>
    void Value(T value) {
        m_bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Raw(std::string_view bytes) { m_bytes += bytes; }
    void SevenBitText(std::string_view text);
    void CompactUInt(uint32_t value);
    void CompactText(std::string_view text);
    const std::string& Bytes() const { return m_bytes; }

private:
    std::string m_bytes;
};
