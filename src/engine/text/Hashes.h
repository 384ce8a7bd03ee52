#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// The MD5 sum of the bytes as 32 small hexadecimal digits. For names and checks, not for secrets.
std::string Md5Text(std::string_view bytes);

/// The SHA-256 sum of bytes that come in pieces.
class Sha256 {
public:
    void Add(std::string_view bytes);
    /// The 32 bytes of the sum. The object is used up.
    std::string Finish();

private:
    void AddBlock(const char* block);

    uint32_t m_state[8] = {0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a,
                           0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19};
    std::string m_rest;
    uint64_t m_length = 0;
};

std::string ToHex(std::string_view bytes);
/// A new name that nobody else has, "xxxxxxxx-xxxx-4xxx-xxxx-xxxxxxxxxxxx". Different in every run, also in
/// repeatable ones: servers remember them.
std::string NewGuid();
