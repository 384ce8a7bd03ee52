#include "foundation/ByteReader.h"

void ByteReader::ThrowUnderflow() {
    throw UnderflowError("the data ends too early");
}

uint32_t ByteReader::LongSevenBitUInt() {
    uint32_t value = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        uint8_t byte = Byte();
        value |= uint32_t(byte & 0x7f) << shift;
        if (byte < 0x80) return value;
    }
    throw FormatError("a number has too many bytes");
}

uint32_t ByteReader::CompactUInt() {
    uint8_t head = Byte();
    int more = head < 0x80 ? 0 : head < 0xc0 ? 1 : head < 0xe0 ? 2 : head < 0xf0 ? 3 : 4;
    static constexpr uint8_t k_own[] = {0x7f, 0x3f, 0x1f, 0x0f, 0};
    uint32_t value = head & k_own[more];
    while (more-- > 0) value = value << 8 | Byte();
    return value;
}

void ByteWriter::SevenBitText(std::string_view text) {
    uint32_t size = uint32_t(text.size());
    for (; size >= 0x80; size >>= 7) Value(uint8_t(size | 0x80));
    Value(uint8_t(size));
    Raw(text);
}

void ByteWriter::CompactUInt(uint32_t value) {
    int more = value < 0x80 ? 0 : value < 0x4000 ? 1 : value < 0x200000 ? 2 : value < 0x10000000 ? 3 : 4;
    static constexpr uint8_t k_head[] = {0, 0x80, 0xc0, 0xe0, 0xf0};
    Value(uint8_t(k_head[more] | (more < 4 ? value >> (8 * more) : 0)));
    while (more-- > 0) Value(uint8_t(value >> (8 * more)));
}

void ByteWriter::CompactText(std::string_view text) {
    CompactUInt(uint32_t(text.size()));
    Raw(text);
}
