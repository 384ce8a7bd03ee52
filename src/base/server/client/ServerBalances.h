#pragma once

/// The balances that the server keeps, as of its latest answer.
struct ServerBalances {
    int Sliver = 0, Copper = 0, Steam = 0, EggStorage = 0, Orbs = 0;

    friend bool operator==(const ServerBalances&, const ServerBalances&) = default;
};
