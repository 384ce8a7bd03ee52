#pragma once

/// For those in Japan who had asked for the game before it opened. It waited in the camp until 8 September
/// 2020.
struct PreregistrationGift {
    static void Register();
    static void TryGive();
};
