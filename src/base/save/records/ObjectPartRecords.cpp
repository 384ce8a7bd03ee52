#include "save/records/ObjectPartRecords.h"

#include "engine/core/Log.h"
#include "engine/text/Numbers.h"
#include "foundation/GlobalHelpers.h"

void SaveData_Monster::SetHomeAndCurrentIDsToBaseCamp() {
    m_homeLevelID = m_currentLevelID = GlobalHelpers::k_homeLevelID;
}

std::vector<std::string> SaveData_MonsterHome::Texts(const std::vector<uint64_t>& guids) {
    std::vector<std::string> texts;
    for (uint64_t guid : guids) texts.push_back(std::to_string(guid));
    return texts;
}

std::vector<uint64_t> SaveData_MonsterHome::Guids(const std::vector<std::string>& texts,
                                                  const char* complaint) {
    std::vector<uint64_t> guids;
    for (const std::string& text : texts) {
        if (std::optional<uint64_t> guid = TryParse<uint64_t>(text))
            guids.push_back(*guid);
        else
            LogError(complaint + text);
    }
    return guids;
}
