#pragma once
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "features/magicpool/MagicPoolDefinition.h"
#include "popups/ModalDialogDefinition.h"
#include "server/client/MagicPool.h"
#include "server/client/QuickEggOrder.h"

/// The pool's popup, which only opens where the pool works.
class MagicPool_ModalDef : public ModalDialogDefinition {
public:
    enum Reason { Plain, Charge, OnFeature };
    explicit MagicPool_ModalDef(Reason reason = Plain, int feature = 0, int time = 0)
        : ModalDialogDefinition("ModalDialog_MagicPool"),
          OpenDialogReason(reason),
          Feature(feature),
          Time(time) {}
    bool Check() override;

    Reason OpenDialogReason;
    int Feature, Time;
};

/// Magic gathered by the camp: seconds, spent by one feature at a time. The server keeps them;
/// this is its latest answer.
class MagicPoolMgr : public Object {
public:
    // Features implemented elsewhere.
    static constexpr const char *k_superHarvest = "1", *k_challengeDiscount = "2", *k_useOnce = "3",
                                *k_quickEgg = "4", *k_orbMachine = "5";

    static MagicPoolMgr& Instance() { return Static<MagicPoolMgr>(); }
    static void Register();

    // ---- What the server says ----
    void SetData(const MagicPool& pool);
    /// For orders paid for with a feature's time.
    void SetMagicAction(const MagicPool& result) {
        SetActionInfo(result.active_feature, result.remain, true);
    }
    void StopAction();
    Task<> Query();
    /// Whether the magic was used. If the server refused, tells the player why.
    static bool CheckMPResult(const MagicPoolAction& answer);

    // ---- Now ----
    bool IsMagicEnabled() const { return !m_activeId.empty(); }
    bool IsActive(std::string_view feature) const { return m_activeId == feature; }
    const std::string& GetActiveId() const { return m_activeId; }
    int64_t GetActiveRemindTime() const;  // seconds; negative once it is over
    int GetActiveTimeTier() const { return m_timeTier; }
    int GetRemindSecond() const { return m_energy; }
    void SetRemindSecs(int seconds) { m_energy = seconds; }
    void SetLv(int level);
    bool IsMagicPoolMax() const { return m_level > 4; }
    int64_t Max() const;  // seconds
    bool IsFull() const { return m_energy / 60 >= Max() / 60; }
    float Cost() const;      // of the next level
    bool CostsGems() const;  // otherwise it is bought in the store

    /// Whether a feature ended by itself and the player hasn't been told.
    bool NeedNotify() const { return !m_ended.empty(); }
    const std::string& LastActionId() const { return m_ended; }
    void NotifyComplete() { SetEnded(""); }

    // ---- The player's actions. Refusals are shown ----
    Task<> WatchAds();
    Task<> ChargeBySilver();
    /// Takes gems for a deeper pool.
    Task<> UpgradeByGoldLeaves(int cost);
    /// Whatever happened to that request: either the pool is deeper now, or the gems are refunded.
    Task<> SettleUpgrade(QuickEggOrder order);
    Task<> StartActionByServer(std::string featureId, int timeTier);
    Task<> StopActionByServer();
    /// For a use of feature 3.
    Task<> ConsumeTicket(std::string ticket);
    bool IsTicketUsed(const std::string& ticket) const;

    // ---- Where, and since when ----
    EnumScene CurrentSceneEnum() const { return m_scene; }
    bool WorksHere(const MagicAction& action) const { return IsIn(m_scene, action.ActiveScene); }
    /// Whether it is active, and has an effect here.
    bool WorksHere(const std::string& feature) const;
    bool IsFunctionOpened(uint8_t bit) const { return (m_functionsOpened & bit) != 0; }
    bool IsOpened() const { return m_isOpened; }  // whether the pool has its button
    bool AllFunctionOpened() const;
    /// The camp now has that much power. Unlocked functions stay unlocked.
    void UpdateOpened(int vezPower);
    /// For developers: locks all its functions again.
    void CloseFunctions() {
        m_functionsOpened = 0;
        m_isOpened = false;
    }

private:
    static void AddOrnamentTool();
    static void FollowGame();
    void SetActionInfo(int feature, int seconds, bool tell);
    void NoteEnd();
    void SetEnded(const std::string& feature);
    void SetScene(EnumScene scene);

    int m_level = 1, m_energy = 0, m_timeTier = 0;
    std::string m_activeId;  // empty when none is active
    int64_t m_stopStamp = 0;
    std::string m_ended;  // kept until the player has been told, even if the game is closed first
    std::vector<std::string> m_waitConsumeTickets;
    EnumScene m_scene = EnumScene::World;
    uint8_t m_functionsOpened = 0;  // bits
    bool m_isOpened = false;
};
