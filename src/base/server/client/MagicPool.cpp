#include "server/client/MagicPool.h"

#include "core/services/ServiceLocator.h"
#include "engine/text/DateTime.h"
#include "foundation/ITimerService.h"
#include "server/messages/magic.pb.h"

MagicPool MagicPool::Of(const pb::DBMagicPool& pool, int remain) {
    return {.max_energy_level = pool.energy_level(),
            .current_energy = pool.current_energy(),
            .active_feature = pool.active_feature(),
            .expiration = pool.expiration(),
            .remain = remain,
            .time_tier = pool.time_tier()};
}
MagicPool MagicPool::Of(const pb::DBMagicPool& pool) {
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    return Of(pool,
              int(pool.expiration() - (clock ? clock->UtcNowStamp() : DateTime::UtcNow().ToUnixSeconds())));
}
