#pragma once
#include <fstream>
#include <optional>
#include <string>
#include <string_view>

/// Texts encrypted with a shared key (AES, CBC, random padding), as base64. Blank ones stay empty.
class Crypter {
public:
    /// The key in hexadecimal digits, 16, 24 or 32 bytes; the vector as 16 bytes. Throws for anything else.
    Crypter(std::string_view key, std::string_view vector);
    std::string encrypt(std::string_view text) const;
    /// Usually throws if the text wasn't encrypted with this key.
    std::string decrypt(std::string_view text) const;
    static std::string fromHexString(std::string_view digits);

private:
    std::string m_key, m_vector;
};

/// Texts encrypted with a password. The key is the password itself, cut or padded to length, for
/// compatibility with stored texts.
struct SimpleAESEncryption {
    struct AESEncryptedText {
        std::string IV, EncryptedText;  // base64
    };
    static AESEncryptedText Encrypt(std::string_view plainText, std::string_view password);
    static std::string Decrypt(const AESEncryptedText& text, std::string_view password);
};

/// A text file, read and written by line; created empty if it is missing.
class LocalFileReader {
public:
    explicit LocalFileReader(const std::string& fileName);
    virtual ~LocalFileReader() = default;
    virtual std::optional<std::string> ReadLine();  // none at the end
    std::optional<std::string> ReadToEnd();
    void Close() { m_reader.close(); }

private:
    std::ifstream m_reader;
};
class LocalFileWriter {
public:
    explicit LocalFileWriter(const std::string& fileName);
    virtual ~LocalFileWriter() = default;
    /// Throws if the line couldn't be written.
    virtual void WriteLine(std::string_view line);
    void Close() { m_writer.close(); }

private:
    std::string m_fileName;
    std::ofstream m_writer;
};

/// The same with each line encrypted.
class EncryptedLocalReader : public LocalFileReader {
public:
    EncryptedLocalReader(const std::string& fileName, std::string_view key, std::string_view vector)
        : LocalFileReader(fileName), _crypter(key, vector) {}
    std::optional<std::string> ReadLine() override;

private:
    Crypter _crypter;
};
class EncryptedLocalWriter : public LocalFileWriter {
public:
    EncryptedLocalWriter(const std::string& fileName, std::string_view key, std::string_view vector)
        : LocalFileWriter(fileName), _crypter(key, vector) {}
    void WriteLine(std::string_view line) override;

private:
    Crypter _crypter;
};
