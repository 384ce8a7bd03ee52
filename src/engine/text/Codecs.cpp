#include "engine/text/Codecs.h"

#include <lz4hc.h>
#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/text/Utf8.h"

namespace {
constexpr std::string_view k_alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr int k_gzip = 16;  // tells zlib to use the gzip format instead of its own

int SixBits(char c) {
    if (c == '-') return 62;
    if (c == '_') return 63;
    size_t found = k_alphabet.find(c);
    return found == k_alphabet.npos ? -1 : int(found);
}

/// Runs a zlib stream until all input is used and all output taken.
template <class F>
int RunStream(z_stream& stream, std::string_view input, std::string& output, F step) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
    stream.avail_in = uInt(input.size());
    char buffer[65536];
    int result;
    do {
        stream.next_out = reinterpret_cast<Bytef*>(buffer);
        stream.avail_out = sizeof buffer;
        result = step();
        output.append(buffer, sizeof buffer - stream.avail_out);
    } while (result == Z_OK);
    return result;
}
}  // namespace

std::string ToBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t bits = 0;
        for (size_t j = i; j < i + 3; ++j) bits = bits << 8 | (j < bytes.size() ? uint8_t(bytes[j]) : 0);
        for (int shift = 18; shift >= 0; shift -= 6) text += k_alphabet[bits >> shift & 63];
    }
    for (size_t i = 0; i < (3 - bytes.size() % 3) % 3; ++i) text[text.size() - 1 - i] = '=';
    return text;
}

std::string ToBase64Url(std::string_view bytes) {
    std::string text = ToBase64(bytes);
    text.erase(text.find_last_not_of('=') + 1);
    std::ranges::replace(text, '+', '-');
    std::ranges::replace(text, '/', '_');
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3 + 3);
    uint32_t bits = 0;
    int count = 0, padding = 0;
    for (char c : text) {
        if (c == ' ' || c == '\n' || c == '\r' || c == '\t') continue;
        if (c == '=') {
            ++padding;
            continue;
        }
        int six = SixBits(c);
        if (six < 0 || padding) return {};
        bits = bits << 6 | uint32_t(six);
        if (++count % 4 == 0)
            for (int shift = 16; shift >= 0; shift -= 8) bytes += char(bits >> shift);
    }
    int rest = count % 4;
    if (rest == 1 || padding > 2 || (padding && (rest + padding) % 4 != 0)) return {};
    if (rest) bytes += char(bits >> (rest * 6 - 8));
    if (rest == 3) bytes += char(bits >> 2);
    return bytes;
}

std::string PackLz4(std::string_view bytes, int level) {
    if (bytes.empty()) return {};
    if (bytes.size() > LZ4_MAX_INPUT_SIZE) throw RangeError("too much for one LZ4 block");
    std::string packed(size_t(LZ4_compressBound(int(bytes.size()))) + 4, '\0');
    int size = LZ4_compress_HC(bytes.data(), packed.data(), int(bytes.size()), int(packed.size()) - 4,
                               std::clamp(level, 1, 9));
    if (size <= 0) return {};
    uint32_t length = uint32_t(bytes.size());
    std::memcpy(packed.data() + size, &length, 4);
    packed.resize(size_t(size) + 4);
    return packed;
}

std::optional<std::string> UnpackLz4(std::string_view packed) {
    if (packed.size() <= 4 || packed.size() > INT32_MAX) return {};
    packed.remove_suffix(4);
    uint32_t length;
    std::memcpy(&length, packed.data() + packed.size(), 4);
    // A block can't expand to more than 255 times its size: an invalid length must not cost gigabytes.
    if (length == 0 || length > LZ4_MAX_INPUT_SIZE || length / 255 > packed.size()) return {};
    std::string bytes(length, '\0');
    int size = LZ4_decompress_safe(packed.data(), bytes.data(), int(packed.size()), int(length));
    if (size != int(length)) return {};
    return bytes;
}

std::string Gzip(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + k_gzip, 8, Z_DEFAULT_STRATEGY) !=
        Z_OK)
        throw InvalidOperation("gzip can't start");
    std::string packed;
    RunStream(stream, bytes, packed, [&] { return deflate(&stream, Z_FINISH); });
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Gunzip(std::string_view packed) {
    z_stream stream{};
    if (inflateInit2(&stream, MAX_WBITS + k_gzip) != Z_OK) throw InvalidOperation("gzip can't start");
    std::string bytes;
    int result = RunStream(stream, packed, bytes, [&] { return inflate(&stream, Z_NO_FLUSH); });
    inflateEnd(&stream);
    return result == Z_STREAM_END ? std::optional(std::move(bytes)) : std::nullopt;
}

std::string EscapeUrl(std::string_view text) {
    std::string escaped;
    for (unsigned char c : text) {
        bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                       std::string_view("-_.~").find(char(c)) != std::string_view::npos;
        if (isPlain) {
            escaped += char(c);
        } else if (c == ' ') {
            escaped += '+';
        } else {
            escaped += {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
        }
    }
    return escaped;
}

std::string UnescapeUrl(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t byte;
        const char* digits = text.data() + i + 1;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            result += char(byte);
            i += 2;
        } else {
            result += text[i] == '+' ? ' ' : text[i];
        }
    }
    return result;
}

namespace {
/// The character for "#39" or "#x27"; 0 if there is none.
unsigned NumberedCharacter(std::string_view name) {
    bool isHex = name.starts_with("#x") || name.starts_with("#X");
    const char *begin = name.data() + (isHex ? 2 : 1), *end = name.data() + name.size();
    unsigned code = 0;
    bool isWhole = std::from_chars(begin, end, code, isHex ? 16 : 10).ptr == end;
    bool isControl = code < ' ' && code != '\t' && code != '\n' && code != '\r';
    return isWhole && !isControl && code < 0x110000 ? code : 0;
}

std::string TakeEntity(std::string_view& text) {
    constexpr std::pair<std::string_view, std::string_view> k_named[] = {
        {"amp", "&"}, {"lt", "<"}, {"gt", ">"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", " "}, {"copy", "©"}};
    size_t end = text.substr(0, 10).find(';');
    if (end != text.npos) {
        std::string_view name = text.substr(1, end - 1);
        std::string plain;
        for (const auto& [known, character] : k_named)
            if (name == known) plain = character;
        if (unsigned code = name.starts_with('#') ? NumberedCharacter(name) : 0) AppendCharacter(plain, code);
        if (!plain.empty()) {
            text.remove_prefix(end + 1);
            return plain;
        }
    }
    text.remove_prefix(1);
    return "&";
}
}  // namespace

std::string UnescapeMarkup(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        size_t end = std::min(text.find('&'), text.size());
        plain += text.substr(0, end);
        text.remove_prefix(end);
        if (!text.empty()) plain += TakeEntity(text);
    }
    return plain;
}
