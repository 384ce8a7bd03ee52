#pragma once
#include <fstream>
#include <optional>
#include <string>
#include <string_view>

/// Texts enciphered with a key that both sides know (AES, CBC, random padding), as base64. Blank ones stay
/// empty.
class Crypter {
public:
    /// The key in hexadecimal digits, 16, 24 or 32 bytes; the vector as 16 bytes. Throws for others.
    Crypter(std::string_view key, std::string_view vector);
    std::string encrypt(std::string_view text) const;
    /// Throws for what this key didn't encipher.
    std::string decrypt(std::string_view text) const;
    static std::string fromHexString(std::string_view digits);

private:
    std::string m_key, m_vector;
};

/// Texts enciphered with a password. The key is the password itself, cut or filled to its length: a form that
/// stored texts have.
struct SimpleAESEncryption {
    struct AESEncryptedText {
        std::string IV, EncryptedText;  // base64
    };
    static AESEncryptedText Encrypt(std::string_view plainText, std::string_view password);
    static std::string Decrypt(const AESEncryptedText& text, std::string_view password);
};

/// A text file line by line; made empty when it is missing.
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
    /// Throws when the line isn't in the file.
    virtual void WriteLine(std::string_view line);
    void Close() { m_writer.close(); }

private:
    std::string m_fileName;
    std::ofstream m_writer;
};

/// The same with each line enciphered.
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
