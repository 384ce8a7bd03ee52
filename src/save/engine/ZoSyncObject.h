#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Json.h"

/// One save file, or a part of one: a tree of plain values by key. Copies share the tree until one of them
/// changes, so that a worker can write it down while the game goes on. A key is a small number or a text: 7
/// and "7" are the same.
class ZoSyncObject {
public:
    ZoSyncObject() = default;
    explicit ZoSyncObject(Json tree);
    /// None, logged, for a text that is no tree.
    static std::optional<ZoSyncObject> ReadFromJson(std::string_view text);
    std::string WriteToJson() const;

    bool IsEmpty() const { return GetCount() == 0; }
    int GetCount() const { return Tree().Count(); }
    std::vector<std::string> GetKeys() const;

    class Key {
    public:
        Key(int number) : m_text(std::to_string(number)) {}
        Key(std::string_view text) : m_text(text) {}
        Key(const char* text) : m_text(text) {}
        Key(const std::string& text) : m_text(text) {}
        const std::string& Text() const { return m_text; }

    private:
        std::string m_text;
    };
    bool HasKey(const Key& key) const { return Tree().Has(key.Text()); }

    // A missing value gives 0, false or an empty text.
    int GetInt(const Key& key) const;  // a float is rounded, an exact half to the even number
    float GetFloat(const Key& key) const;
    /// Also from a decimal text; 0 for what is no whole number.
    int64_t GetLong(const Key& key) const;
    uint64_t GetULong(const Key& key) const;
    bool GetBool(const Key& key) const;  // a number counts as whether it isn't 0
    std::string GetString(const Key& key) const;
    const Json& GetValue(const Key& key) const { return Tree()[key.Text()]; }

    /// An empty one for a missing part, and, logged, for a value that has no parts.
    ZoSyncObject GetSyncObject(const Key& key) const;
    std::vector<ZoSyncObject> GetUnorderedList() const;

    void SetValue(const Key& key, Json value);
    void SetValue(const Key& key, const ZoSyncObject& value) { SetValue(key, value.Tree()); }
    /// For many parts whose keys are known to differ.
    void AddNew(const Key& key, Json value);
    /// Values of the patch replace those here, parts are merged, and an empty part or patch empties.
    void ApplyPatch(const ZoSyncObject& patch);

    const Json& Tree() const;
    friend bool operator==(const ZoSyncObject& a, const ZoSyncObject& b) { return a.Tree() == b.Tree(); }

private:
    Json& Own();

    std::shared_ptr<Json> m_tree;
};
