#pragma once
#include "save/records/RecordCodec.h"

/// The player's wallet by itself, as other tools know it. Coins aren't saved here but in
/// `SaveData_PlayerData`, and there is no binary form. Given; nothing in the game uses it.
struct SaveData_Wallet {
    static constexpr int Format = 0;
    int m_emblems = 0, m_stone = 0, m_premium = 0, m_energy = 0;
    int m_cap_emblems = 0, m_cap_stone = 0, m_cap_premium = 0, m_cap_energy = 0;

    void Describe(auto& a) {
        auto add = [&](int& amount, const char* name) {
            a(amount, {.key = 0, .inBinary = false, .name = name});
        };
        add(m_emblems, "emblems");
        add(m_premium, "premium");
        add(m_stone, "stone");
        add(m_energy, "energy");
        add(m_cap_emblems, "cap_emblems");
        add(m_cap_premium, "cap_premium");
        add(m_cap_stone, "cap_stone");
        add(m_cap_energy, "cap_energy");
    }
};
