#include "save/records/EventRecords.h"

#include <algorithm>

#include "core/services/ZoServices.h"

bool SaveData_Event::IsEventOver() const {
    return ZoServices::Now() > m_timeOfEventEnd;
}
int SaveData_Event::TiersReached() const {
    const std::vector<int>& points = m_rewardProgressThresholds;
    return int(std::ranges::find_if(points, [this](int needed) { return needed > m_eventProgress; }) -
               points.begin());
}
bool SaveData_Event::AwaitsLastReward() const {
    return !m_rewardIds.empty() && !m_rewardProgressThresholds.empty() &&
           m_eventProgress == m_rewardProgressThresholds.back();
}
