#include "services/analytics/DictionaryFile.h"

#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/text/Hashes.h"

DictionaryFile::DictionaryFile(std::string fileName, Crypter crypter)
    : m_fileName(std::move(fileName)),
      m_signatureName(m_fileName + ".signature"),
      m_crypter(std::move(crypter)) {
    try {
        std::string content = m_crypter.decrypt(Files::Read(m_fileName));
        if (Signature(content) != m_crypter.decrypt(Files::Read(m_signatureName)))
            throw FormatError("it doesn't match its signature");
        m_values = FromJsonText<Map<std::string, std::string>>(content).value_or(m_values);
    } catch (const Error& error) {  // at the first start there is no file
        LogInfo(m_fileName + " begins anew: " + error.what());
    }
}

std::string DictionaryFile::Signature(const std::string& content) const {
    // Without the key for encryption, nobody can forge a signature.
    return Md5Text(content + m_fileName);
}

void DictionaryFile::Write() const {
    try {
        std::string content = ToJson(m_values).Text();
        Files::Replace(m_fileName, m_crypter.encrypt(content));
        Files::Replace(m_signatureName, m_crypter.encrypt(Signature(content)));
    } catch (const Error& error) {
        LogWarning(error.what());
    }
}

void DictionaryFile::Delete() {
    m_values.Clear();
    Files::Delete(m_fileName);
    Files::Delete(m_signatureName);
}
