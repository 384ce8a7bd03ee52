#pragma once
#include "data/BinaryTable.h"

/// The sprite of a drawn thing, by its index in a list of sprites.
struct DrawnSpriteConfig {
    std::string SpriteId;
    int SpriteIndex = 0;
    static void Describe(Fields<DrawnSpriteConfig>& fields) {
        fields.Require<&DrawnSpriteConfig::SpriteId>().Require<&DrawnSpriteConfig::SpriteIndex>();
    }
    const std::string& Id() const { return SpriteId; }
    std::string ToString() const {
        return "{ SpriteId:" + SpriteId + ",SpriteIndex:" + std::to_string(SpriteIndex) + ",}";
    }
};

/// The icon of an object template, by its index in the list of object icons.
struct MatchObjectSpriteDefinition {
    std::string PrefabId;
    int SpriteIndex = 0;
    static void Describe(Fields<MatchObjectSpriteDefinition>& fields) {
        fields.Require<&MatchObjectSpriteDefinition::PrefabId>();
        fields.Require<&MatchObjectSpriteDefinition::SpriteIndex>();
    }
    const std::string& Id() const { return PrefabId; }
    std::string ToString() const {
        return "{ PrefabId:" + PrefabId + ",SpriteIndex:" + std::to_string(SpriteIndex) + ",}";
    }
};

/// A table of sprites in numbered groups. An entry can be found by its id once its group was read.
template <class Record>
class SpriteTable : public BinaryTable<int, std::vector<Record>> {
public:
    using BinaryTable<int, std::vector<Record>>::BinaryTable;

    const std::vector<Record>* GetArray(int group) { return this->Get(group); }
    const std::vector<Record>* GetDefaultArray() { return GetArray(0); }
    const Record& GetById(const std::string& id) const {
        const Record* const* record = m_byId.Find(id);
        if (!record)
            throw RangeError(
                "没有加载默认的Group?配置信息不会记录每行数据所对应的group的数据,"
                "所以无法找到对应的Group加载");
        return **record;
    }
    bool ContainsKey(const std::string& id) const { return m_byId.Contains(id); }

private:
    void OnRead(const std::vector<Record>& records) override {
        for (const Record& record : records) m_byId.Add(record.Id(), &record);
    }

    Map<std::string, const Record*> m_byId;
};
