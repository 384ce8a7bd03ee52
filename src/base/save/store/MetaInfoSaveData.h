#pragma once
#include "engine/core/Fields.h"

/// A summary of a save's progress: to compare two saves, and to show one to the player.
struct MetaInfoSaveData {
    int64_t UnixDate = 0;
    int DragonPower = 0, Stars = 0;
    int Tiled = 0;                     // healed cells of the camp
    int Leaf = 0, Gem = 0, Stone = 0;  // gems, coins and stone
    int Level = 0, GemCap = 0, StoneCap = 0;
    std::string unityID;  // id of the device that wrote it

    /// Whether it is at least as far in one of the three values that count.
    bool IsNotBehind(const MetaInfoSaveData& other) const {
        return DragonPower >= other.DragonPower || Stars >= other.Stars || Tiled >= other.Tiled;
    }
    bool IsNotAhead(const MetaInfoSaveData& other) const {
        return DragonPower <= other.DragonPower && Stars <= other.Stars;
    }
    // In the order used by the server and the lists of saves.
    List<int64_t> GetCurrencyAry() const { return {DragonPower, Tiled, Leaf, Gem, Stone, Level}; }
    List<int64_t> GetCurrencyCapAry() const { return {0, 0, 0, GemCap, StoneCap, 0}; }

    static void Describe(Fields<MetaInfoSaveData>& fields) {
        using M = MetaInfoSaveData;
        fields.Add<&M::UnixDate>().Add<&M::DragonPower>().Add<&M::Stars>();
        fields.Add<&M::Tiled>().Add<&M::Leaf>().Add<&M::Gem>().Add<&M::Stone>();
        fields.Add<&M::Level>().Add<&M::GemCap>().Add<&M::StoneCap>();
        fields.Add<&M::unityID>();
    }
};
