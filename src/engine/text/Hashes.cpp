#include "engine/text/Hashes.h"

#include <sys/random.h>

#include <bit>
#include <cmath>
#include <cstring>

#include "engine/core/Errors.h"

namespace {
/// What MD5 and SHA-256 add behind the last byte: a mark, zeros up to a full block, and the length in bits.
std::string Ending(uint64_t length, bool bigEndian) {
    std::string ending = "\x80";
    ending.append((119 - length % 64) % 64, '\0');
    uint64_t bits = length * 8;
    if (bigEndian) bits = __builtin_bswap64(bits);
    return ending.append(reinterpret_cast<const char*>(&bits), 8);
}

struct Md5Constants {
    uint32_t sines[64];
    Md5Constants() {
        for (int i = 0; i < 64; ++i)
            sines[i] = uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
    }
};

void AddMd5Block(uint32_t (&state)[4], const char* block) {
    static const Md5Constants constants;
    constexpr int k_turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    uint32_t words[16];
    std::memcpy(words, block, sizeof words);
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        uint32_t mixed;
        int word;
        switch (i / 16) {
            case 0: mixed = (b & c) | (~b & d), word = i; break;
            case 1: mixed = (d & b) | (~d & c), word = 5 * i + 1; break;
            case 2: mixed = b ^ c ^ d, word = 3 * i + 5; break;
            default: mixed = c ^ (b | ~d), word = 7 * i; break;
        }
        uint32_t next =
            b + std::rotl(a + mixed + constants.sines[i] + words[word % 16], k_turns[i / 16][i % 4]);
        a = d, d = c, c = b, b = next;
    }
    state[0] += a, state[1] += b, state[2] += c, state[3] += d;
}

constexpr uint32_t k_sha256[64] = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5,
    0xd807aa98, 0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174,
    0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da,
    0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967,
    0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85,
    0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070,
    0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f, 0x682e6ff3,
    0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2};
}  // namespace

std::string Md5Text(std::string_view bytes) {
    uint32_t state[4] = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    size_t whole = bytes.size() / 64 * 64;
    for (size_t at = 0; at < whole; at += 64) AddMd5Block(state, bytes.data() + at);
    std::string rest = std::string(bytes.substr(whole)) + Ending(bytes.size(), false);
    for (size_t at = 0; at < rest.size(); at += 64) AddMd5Block(state, rest.data() + at);
    return ToHex({reinterpret_cast<const char*>(state), sizeof state});
}

void Sha256::Add(std::string_view bytes) {
    m_length += bytes.size();
    m_rest += bytes;
    size_t at = 0;
    for (; m_rest.size() - at >= 64; at += 64) AddBlock(m_rest.data() + at);
    m_rest.erase(0, at);
}

void Sha256::AddBlock(const char* block) {
    uint32_t words[64];
    std::memcpy(words, block, 64);
    for (int i = 0; i < 16; ++i) words[i] = __builtin_bswap32(words[i]);
    for (int i = 16; i < 64; ++i) {
        uint32_t x = words[i - 15], y = words[i - 2];
        words[i] = words[i - 16] + (std::rotr(x, 7) ^ std::rotr(x, 18) ^ x >> 3) + words[i - 7] +
                   (std::rotr(y, 17) ^ std::rotr(y, 19) ^ y >> 10);
    }
    auto [a, b, c, d, e, f, g, h] = m_state;
    for (int i = 0; i < 64; ++i) {
        uint32_t first = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) + ((e & f) ^ (~e & g)) +
                         k_sha256[i] + words[i];
        uint32_t second =
            (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
        h = g, g = f, f = e, e = d + first, d = c, c = b, b = a, a = first + second;
    }
    uint32_t added[] = {a, b, c, d, e, f, g, h};
    for (int i = 0; i < 8; ++i) m_state[i] += added[i];
}

std::string Sha256::Finish() {
    Add(Ending(m_length, true));
    for (uint32_t& word : m_state) word = __builtin_bswap32(word);
    return {reinterpret_cast<const char*>(m_state), sizeof m_state};
}

std::string ToHex(std::string_view bytes) {
    std::string text;
    for (unsigned char byte : bytes) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

std::string NewGuid() {
    unsigned char bytes[16];
    if (getrandom(bytes, sizeof bytes, 0) != sizeof bytes)
        throw InvalidOperation("the system gives no random bytes");
    bytes[6] = (bytes[6] & 0x0f) | 0x40;
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text = ToHex({reinterpret_cast<const char*>(bytes), sizeof bytes});
    for (int hyphen : {8, 13, 18, 23}) text.insert(hyphen, 1, '-');
    return text;
}
