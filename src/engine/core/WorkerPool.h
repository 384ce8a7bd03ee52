#pragma once

namespace background {
/// How many threads the worker pool has: one less than there are processors, from 1 to 5.
int PoolSize();
}  // namespace background
