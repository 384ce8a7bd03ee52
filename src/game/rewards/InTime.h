#pragma once
#include <optional>

#include "core/game/TableValues.h"
#include "engine/core/Waits.h"

/// Returns the server's answer to a call; none if that takes longer than players will wait. The call then
/// continues, but its answer is ignored. Uses the real clock, because the game's can stand still.
template <class T>
Task<std::optional<T>> InTime(Task<T> call) {
    if (co_await WhenAny(call, DelayUnscaled(TableValues::Get().ConnectTimeOut)) != 0) co_return std::nullopt;
    co_return std::optional<T>(call.Result());
}
