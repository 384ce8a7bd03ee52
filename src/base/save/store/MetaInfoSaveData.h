#pragma once
#include "engine/core/Fields.h"

/// What a save is worth, at a glance: to compare two of them, and to show one to the player.
struct MetaInfoSaveData {
    int64_t UnixDate = 0;
    int DragonPower = 0, Stars = 0;
    int Tiled = 0;                     // healed cells of the camp
    int Leaf = 0, Gem = 0, Stone = 0;  // gems, coins and stone
    int Level = 0, GemCap = 0, StoneCap = 0;
    std::string unityID;  // the device that wrote it

    /// Ahead, or as far, in at least one of the three things that count.
    bool IsNotBehind(const MetaInfoSaveData& other) const {
        return DragonPower >= other.DragonPower || Stars >= other.Stars || Tiled >= other.Tiled;
    }
    bool IsNotAhead(const MetaInfoSaveData& other) const {
        return DragonPower <= other.DragonPower && Stars <= other.Stars;
    }
    // As the server and the lists of saves have them.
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
