#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "save/store/Crypter.h"

/// Small values by key in an encrypted file, signed in a second file next to it. If the two don't
/// match, it starts empty.
class DictionaryFile {
public:
    DictionaryFile(std::string fileName, Crypter crypter);

    bool Has(std::string_view key) const { return m_values.Contains(key); }
    /// Returns the value as text, number or bool.
    template <class T>
    T Get(std::string_view key, T missing = T()) const {
        const std::string* text = m_values.Find(key);
        if (!text) return missing;
        if constexpr (std::same_as<T, std::string>)
            return *text;
        else
            return TryParse<T>(*text).value_or(missing);
    }
    int64_t GetLong(std::string_view key, int64_t missing = 0) const { return Get(key, missing); }
    void Set(const std::string& key, const FormatValue& value) { m_values.Set(key, value.Text({})); }
    void Remove(std::string_view key) { m_values.Remove(key); }
    /// A full disk is only logged: the values in memory still count.
    void Write() const;
    void Delete();  // also deletes the files

private:
    std::string Signature(const std::string& content) const;

    std::string m_fileName, m_signatureName;
    Crypter m_crypter;
    Map<std::string, std::string> m_values;
};
