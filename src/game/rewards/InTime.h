#pragma once
#include <optional>

#include "core/game/TableValues.h"
#include "engine/core/Waits.h"

/// What a call to the server answers; none when that takes longer than a player waits. The call runs on, and
/// its answer counts no more. The real clock decides: the game's can stand still.
template <class T>
Task<std::optional<T>> InTime(Task<T> call) {
    if (co_await WhenAny(call, DelayUnscaled(TableValues::Get().ConnectTimeOut)) != 0) co_return std::nullopt;
    co_return std::optional<T>(call.Result());
}
