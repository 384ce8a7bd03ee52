#include "core/game/LiveCalls.h"

#include "commerce/offers/BundleService.h"
#include "events/live/ZoEventManager.h"

void AnswerLiveCalls() {
    LiveCalls::Get() = {
        .MakeBundleService = [] { return ServiceLocator::Of<IBundleService>(Make<BundleService>()); },
        .IsEventStillRunning = &ZoEventManager::IsStillRunning};
}
