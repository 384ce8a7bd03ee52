#pragma once

namespace background {
/// How many threads the worker pool has: all processors but one, 1 to 5.
int PoolSize();
}  // namespace background
