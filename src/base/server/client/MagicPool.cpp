#include "server/client/MagicPool.h"

#include "core/services/ZoServices.h"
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
    return Of(pool, int(pool.expiration() - ZoServices::Now()));
}
