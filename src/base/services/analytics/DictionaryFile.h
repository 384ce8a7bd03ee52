#pragma once
#include <string>

#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "save/store/Crypter.h"

/// Small values by key in an enciphered file, signed in a second one beside it. Where the two don't fit, it
/// begins empty.
class DictionaryFile {
public:
    DictionaryFile(std::string fileName, Crypter crypter);

    bool Has(std::string_view key) const { return m_values.Contains(key); }
    /// A text, or the number or bool that it is.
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
    /// A full disk is logged: what is in memory still counts.
    void Write() const;
    void Delete();  // with the files

private:
    std::string Signature(const std::string& content) const;

    std::string m_fileName, m_signatureName;
    Crypter m_crypter;
    Map<std::string, std::string> m_values;
};
