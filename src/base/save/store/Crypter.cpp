#include "save/store/Crypter.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cerrno>
#include <memory>

#include "engine/core/Errors.h"
#include "engine/files/Files.h"
#include "engine/text/Codecs.h"

namespace {
constexpr size_t k_block = 16;

const unsigned char* Raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1)
        throw InvalidOperation("random numbers aren't available");
    return bytes;
}

/// Whole blocks, without padding.
std::string Run(std::string_view text, std::string_view key, std::string_view vector, bool encrypts) {
    const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                               : key.size() == 24 ? EVP_aes_192_cbc()
                                                  : EVP_aes_256_cbc();
    std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(),
                                                                       EVP_CIPHER_CTX_free);
    std::string result(text.size() + k_block, '\0');
    int length = 0, rest = 0;
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    if (text.size() % k_block != 0 ||
        !EVP_CipherInit_ex(context.get(), cipher, nullptr, Raw(key), Raw(vector), encrypts) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), out, &length, Raw(text), int(text.size())) ||
        !EVP_CipherFinal_ex(context.get(), out + length, &rest))
        throw FormatError("the text can't be encrypted or decrypted");
    result.resize(size_t(length + rest));
    return result;
}

std::string Unpadded(std::string text) {
    size_t padding = text.empty() ? 0 : size_t((unsigned char)text.back());
    if (padding == 0 || padding > k_block) throw FormatError("the key doesn't match the text");
    text.resize(text.size() - padding);
    return text;
}
std::string Decoded(std::string_view base64) {
    auto bytes = FromBase64(base64);
    if (!bytes) throw FormatError("an encrypted text must be in Base64");
    return *bytes;
}
bool IsBlank(std::string_view text) {
    return text.find_first_not_of(" \t\r\n") == text.npos;
}
}  // namespace

Crypter::Crypter(std::string_view key, std::string_view vector)
    : m_key(fromHexString(key)), m_vector(vector) {
    if ((m_key.size() != 16 && m_key.size() != 24 && m_key.size() != 32) || m_vector.size() != k_block)
        throw InvalidOperation("the key or the vector has a wrong length");
}

std::string Crypter::fromHexString(std::string_view digits) {
    if (IsBlank(digits)) return {};
    if (digits.size() % 2 != 0 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
        throw FormatError("a key must consist of pairs of hexadecimal digits");
    std::string bytes;
    for (size_t i = 0; i < digits.size(); i += 2)
        bytes += char(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::string Crypter::encrypt(std::string_view text) const {
    if (IsBlank(text)) return {};
    size_t padding = k_block - text.size() % k_block;
    return ToBase64(Run(std::string(text) + RandomBytes(padding - 1) + char(padding), m_key, m_vector, true));
}
std::string Crypter::decrypt(std::string_view text) const {
    return IsBlank(text) ? "" : Unpadded(Run(Decoded(text), m_key, m_vector, false));
}

namespace {
std::string ConvertToKeyBytes(std::string_view password) {
    std::string key(password.substr(0, 32));
    key.resize(32, '\0');
    return key;
}
}  // namespace

SimpleAESEncryption::AESEncryptedText SimpleAESEncryption::Encrypt(std::string_view plainText,
                                                                   std::string_view password) {
    std::string vector = RandomBytes(k_block);
    size_t padding = k_block - plainText.size() % k_block;
    std::string padded = std::string(plainText) + std::string(padding, char(padding));
    return {ToBase64(vector), ToBase64(Run(padded, ConvertToKeyBytes(password), vector, true))};
}
std::string SimpleAESEncryption::Decrypt(const AESEncryptedText& text, std::string_view password) {
    std::string vector = Decoded(text.IV);
    if (vector.size() != k_block) throw FormatError("the vector has a wrong length");
    std::string padded = Run(Decoded(text.EncryptedText), ConvertToKeyBytes(password), vector, false);
    std::string plain = Unpadded(padded);
    if (padded.find_first_not_of(padded.back(), plain.size()) != padded.npos)
        throw FormatError("the password doesn't match the text");
    return plain;
}

// ---- Files of lines ----

LocalFileReader::LocalFileReader(const std::string& fileName) {
    std::ofstream(fileName, std::ios::app).close();
    m_reader.open(fileName);
    if (!m_reader) throw FileError("read", fileName, errno);
}
std::optional<std::string> LocalFileReader::ReadLine() {
    std::string line;
    if (!std::getline(m_reader, line)) return {};
    if (line.ends_with('\r')) line.pop_back();
    return line;
}
std::optional<std::string> LocalFileReader::ReadToEnd() {
    std::string rest{std::istreambuf_iterator<char>(m_reader), {}};
    return rest.empty() ? std::nullopt : std::optional(rest);
}
LocalFileWriter::LocalFileWriter(const std::string& fileName) : m_fileName(fileName), m_writer(fileName) {
    if (!m_writer) throw FileError("write", fileName, errno);
}
void LocalFileWriter::WriteLine(std::string_view line) {
    m_writer << line << std::endl;
    if (!m_writer) throw FileError("write", m_fileName, errno);
}
std::optional<std::string> EncryptedLocalReader::ReadLine() {
    std::optional<std::string> line = LocalFileReader::ReadLine();
    return line ? std::optional(_crypter.decrypt(*line)) : std::nullopt;
}
void EncryptedLocalWriter::WriteLine(std::string_view line) {
    LocalFileWriter::WriteLine(_crypter.encrypt(line));
}
