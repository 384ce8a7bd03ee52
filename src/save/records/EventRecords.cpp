#include "save/records/EventRecords.h"

#include "core/services/ZoServices.h"
#include "foundation/ITimerService.h"

bool SaveData_Event::IsEventOver() const {
    return ZoServices::GetTimerService().UtcNowStamp() > m_timeOfEventEnd;
}
