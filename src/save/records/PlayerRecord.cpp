#include "save/records/PlayerRecord.h"

#include "foundation/TimeStamp.h"
#include "ui/GuiManager.h"

void SaveData_PurpleStarManager::BeginAnew(const std::exception& error) {
    GuiManager::ErrorMessage(error, "Failed to load Purple Star Manager data. Filling with defaults.");
    m_purpleStarsLeft = 0;
    m_purpleStarAppt = TimeStamp(8 * TimeStamp::k_SECONDS_IN_HOUR).GetSaveDataObject();
}
