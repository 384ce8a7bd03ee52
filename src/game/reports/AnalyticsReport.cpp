#include "reports/AnalyticsReport.h"

#include "core/app/ZoUtils.h"
#include "core/services/ServiceLocator.h"
#include "creatures/Monster.h"
#include "engine/text/DateTime.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"

namespace {
std::string WithoutBlanks(std::string text) {
    std::erase(text, ' ');
    return text;
}
}  // namespace

AnalyticsReport& AnalyticsReport::Add(std::initializer_list<Field> fields) {
    for (const Field& field : fields) m_values.Add(field.key, field.text);
    return *this;
}

AnalyticsReport& AnalyticsReport::Set(const std::string& key, const std::string& text) {
    m_values.Set(key, text);
    return *this;
}

AnalyticsReport& AnalyticsReport::Common() {
    auto amount = &Currencies::GetCurrencyAmount;
    return Add({{"家园龙力", DrawnObject::GetCampDragonPower(false)},
                {"家园星星总数", Monster::TryGetCampTotalStars()},
                {"关卡获得的星星数量", LevelDataManager::TotalStarsEarned()},
                {"时间戳", DateTime::UtcNow().Ticks()},
                {"帧率", ZoUtils::GetFramesPerSecond()},
                {"精力", amount(CurrencyID::Energy)},
                {"金叶", amount(CurrencyID::Premium)},
                {"宝石", amount(CurrencyID::Emblems)},
                {"食材", amount(CurrencyID::Stone)},
                {"宝石上限", Currencies::GetCurrencyCap(CurrencyID::Emblems)},
                {"食材上限", Currencies::GetCurrencyCap(CurrencyID::Stone)}});
}

AnalyticsReport& AnalyticsReport::Item(Ptr<MatchObjectDefinition> definition, int64_t instanceId,
                                       const std::string& name, const std::string& familyId) {
    if (!definition) {
        bool isNamed = !name.empty();
        return Add({{"item", name},
                    {"item_level", -1},
                    {"item_fid", isNamed ? familyId : ""},
                    {"item_iid", -1},
                    {"item_id", ""},
                    {"item_co", -1}});
    }
    return Add({{"item", WithoutBlanks(definition->EnglishName)},
                {"item_level", definition->ItemLevel},
                {"item_fid", WithoutBlanks(definition->EnglishChainName)},
                {"item_iid", instanceId},
                {"item_id", definition->PrefabName},
                {"item_co", definition->ChainPosition}});
}

AnalyticsReport& AnalyticsReport::Stamina(bool isInCamp) {
    if (!isInCamp) return *this;
    return Add({{"stamina_total", Monster::GetTotalWorkCapacity()},
                {"stamina_left", Monster::GetTotalRemainingWorkCapacity()}});
}

void AnalyticsReport::Send() const {
    if (auto* analytics = ServiceLocator::Instance().TryGetService<IAnalyticsService>())
        analytics->TrackEvent(m_event, m_values);
}
