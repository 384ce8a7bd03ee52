#include "level/UberDictionaryForLevelData.h"

#include "engine/core/Log.h"
#include "level/ConfigMgr.h"

const LevelData* UberDictionaryForLevelData::operator[](const std::string& id) const {
    return ConfigMgr::Instance()->GetLevels().Get(id);
}
const LevelData* UberDictionaryForLevelData::TryGetValue(const std::string& id) const {
    const LevelData* level = (*this)[id];
    return level ? level : m_added.Find(id);
}
void UberDictionaryForLevelData::Add(const std::string& id, LevelData record) {
    if (!m_added.Contains(id)) m_added.Add(id, std::move(record));
}

int UberDictionaryForLevelData::Count() const {
    return m_added.Count() + ConfigMgr::Instance()->GetLevels().DataCount();
}
std::vector<const LevelData*> UberDictionaryForLevelData::Values() const {
    LogInfo("不应该使用该函数,应想办法避免遍历所有的关卡");
    std::vector<const LevelData*> all;
    for (const auto& added : m_added) all.push_back(&added.value);
    ConfigMgr::Instance()->GetLevels().LoadAll(
        [&](const std::string&, const LevelData& level) { all.push_back(&level); });
    return all;
}
