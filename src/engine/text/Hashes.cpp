#include "engine/text/Hashes.h"

#include <openssl/evp.h>
#include <sys/random.h>

#include "engine/core/Errors.h"

namespace {
void Check(int isDone) {
    if (!isDone) throw InvalidOperation("this hash isn't available here");
}
}  // namespace

std::string Md5Text(std::string_view bytes) {
    std::string sum(16, '\0');
    Check(EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(sum.data()), nullptr,
                     EVP_md5(), nullptr));
    return ToHex(sum);
}

Sha256::Sha256() : m_context(EVP_MD_CTX_new()) {
    Check(EVP_DigestInit_ex(m_context, EVP_sha256(), nullptr));
}
Sha256::~Sha256() {
    EVP_MD_CTX_free(m_context);
}

void Sha256::Add(std::string_view bytes) {
    Check(EVP_DigestUpdate(m_context, bytes.data(), bytes.size()));
}

std::string Sha256::Finish() {
    std::string sum(32, '\0');
    Check(EVP_DigestFinal_ex(m_context, reinterpret_cast<unsigned char*>(sum.data()), nullptr));
    return sum;
}

std::string Sha256Text(std::string_view bytes) {
    Sha256 sum;
    sum.Add(bytes);
    return ToHex(sum.Finish());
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
        throw InvalidOperation("the system provides no random bytes");
    bytes[6] = (bytes[6] & 0x0f) | 0x40;
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text = ToHex({reinterpret_cast<const char*>(bytes), sizeof bytes});
    for (int hyphen : {8, 13, 18, 23}) text.insert(hyphen, 1, '-');
    return text;
}
