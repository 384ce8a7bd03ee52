#pragma once
#include <string>

#include "engine/core/Map.h"
#include "save/store/Crypter.h"

/// Small values by key in an enciphered file, signed in a second one beside it. Where the two don't fit, it
/// begins empty.
class DictionaryFile {
public:
    DictionaryFile(std::string fileName, Crypter crypter);

    bool Has(std::string_view key) const { return m_values.Contains(key); }
    int64_t GetLong(std::string_view key, int64_t missing = 0) const;
    void Set(const std::string& key, int64_t value) { m_values.Set(key, std::to_string(value)); }
    void Set(const std::string& key, bool value) { m_values.Set(key, value ? "True" : "False"); }
    /// A full disk is logged: what is in memory still counts.
    void Write() const;
    void Delete();  // with the files

private:
    std::string Signature(const std::string& content) const;

    std::string m_fileName, m_signatureName;
    Crypter m_crypter;
    Map<std::string, std::string> m_values;
};
