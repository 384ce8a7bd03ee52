#include "core/services/ZoServices.h"

#include "core/services/ServiceLocator.h"
#include "foundation/ITimerService.h"
#include "save/store/IPersistencyService.h"

IPersistencyService& ZoServices::GetDB() {
    return ServiceLocator::Instance().GetService<IPersistencyService>();
}
ITimerService& ZoServices::GetTimerService() {
    return ServiceLocator::Instance().GetService<ITimerService>();
}
