#pragma once
#include <string>
#include <string_view>

/// The MD5 sum of the bytes as 32 small hexadecimal digits. For names and checks, not for secrets.
std::string Md5Text(std::string_view bytes);

/// The SHA-256 sum of bytes that come in pieces.
class Sha256 {
public:
    Sha256();
    Sha256(const Sha256&) = delete;
    ~Sha256();

    void Add(std::string_view bytes);
    /// The 32 bytes of the sum. The object is used up.
    std::string Finish();

private:
    struct evp_md_ctx_st* m_context;
};

/// The SHA-256 sum of one text as 64 small hexadecimal digits.
std::string Sha256Text(std::string_view bytes);

std::string ToHex(std::string_view bytes);
/// A new name that nobody else has, "xxxxxxxx-xxxx-4xxx-xxxx-xxxxxxxxxxxx". Different in every run, also in
/// repeatable ones: servers remember them.
std::string NewGuid();
