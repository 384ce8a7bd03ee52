#pragma once
#include <string>
#include <string_view>

/// The MD5 sum of the bytes as 32 lowercase hexadecimal digits. For names and checks, not for secrets.
std::string Md5Text(std::string_view bytes);

/// Computes the SHA-256 sum of bytes that arrive in pieces.
class Sha256 {
public:
    Sha256();
    Sha256(const Sha256&) = delete;
    ~Sha256();

    void Add(std::string_view bytes);
    /// Returns the 32 bytes of the sum. The object can't be used afterwards.
    std::string Finish();

private:
    struct evp_md_ctx_st* m_context;
};

/// The SHA-256 sum of a text as 64 lowercase hexadecimal digits.
std::string Sha256Text(std::string_view bytes);

std::string ToHex(std::string_view bytes);
/// A new unique name, "xxxxxxxx-xxxx-4xxx-xxxx-xxxxxxxxxxxx". Different in every run, even in repeatable
/// ones: servers remember them.
std::string NewGuid();
