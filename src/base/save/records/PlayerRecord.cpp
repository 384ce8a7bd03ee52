#include "save/records/PlayerRecord.h"

#include "core/app/Faults.h"
#include "foundation/TimeStamp.h"

void SaveData_PurpleStarManager::BeginAnew(const std::exception& error) {
    ReportFault(error, "Failed to load Purple Star Manager data. Filling with defaults.");
    m_purpleStarsLeft = 0;
    m_purpleStarAppt = TimeStamp(8 * TimeStamp::k_SECONDS_IN_HOUR).GetSaveDataObject();
}
