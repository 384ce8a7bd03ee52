#pragma once
#include <optional>

#include "board/fog/DeadLevel.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/Timer.h"

class Component_ProgressMeter;
class Renderer;
struct SaveData_DeathComponent;

/// Makes a cell, or an object that stands on dead land, look dead, and counts how much life it still needs.
class Component_FilledWithDeath : public Component {
public:
    static constexpr float k_secondsForHPChange = 0.75f, k_secondsPerFlash = 0.25f;
    static constexpr float k_METER_TIMEOUT_HEAL_SEQUENCE = 0.75f;  // seconds
    static constexpr float k_METER_TIMEOUT_TAPPED_BY_PLAYER = 2;
    static constexpr int k_minDynamicMeterWidth_healLand = 100;
    static constexpr int k_maxLifeParticlesBeforeDynamicParticle = 40;  // on the board

    /// The root loses its colours. Reviving it scores the points of that dead level, or none.
    void InitDeadLevel(int level, Ref<Node> root, bool giveRevivalScore);
    void InitDeadLevel(int level, Ref<Node> root, float startingHP, float maxHP, int revivalPoints,
                       float pointsMultiplier);
    void InitFromSave(const SaveData_DeathComponent& record, Ref<Node> root);
    SaveData_DeathComponent GetSaveDataObject() const;
    bool DeadEnoughToSave() const { return ToInt(m_HP_Target) != 0; }

    /// Healing beyond the last hit point flies on as new particles of the same family.
    void HitByLifeParticle(float strength, int particleItemLevel, int family);
    void HitByInfiniteHeal();
    /// It comes to life in the next frame.
    void InstantHeal(float pointsMultiplier);
    void RemoveAllDeathComponents() { ReturnToLife(); }
    /// While the player's finger is on it: shows how much it needs, or that nothing helps.
    void TryShowMeterFromPlayerTouch();
    /// Shows what the farm land on this cell asks for.
    void ShowFarmInfoPopup() const;
    /// Call it after sprites were added or removed below the root.
    void UpdateRendererSetAndAlignVisuals();

    int Level() const { return m_deadLevel; }
    bool NeedsMoreHealing() const { return m_HP_Target > 0; }
    bool IsSuperDeath() const { return m_startingDeadLevel == 49; }
    bool IsImmune() const { return IsSuperDeath() || m_startingDeadLevel > 999; }

    void Update() override;

    Event<> Event_OnRevived;
    int m_startingDeadLevel = 0;
    bool Destroyed = false;  // the owner is alive again

private:
    void BeginHealing(int particleItemLevel);
    void UpdateHP();
    void TryShowMeter();
    void AddMeter();
    void UpdateMeter();
    void StartMeterTimeout(float seconds);
    void TryDestroyMeter();
    Ref<Node> ShowNotice(const char* prefabName, float height) const;
    void Paint(int level);
    void UpdateFlash();
    void ReturnToLife();
    void CreateLifeParticlesIfOverhealed();
    void ReleaseLifeParticle(const std::string& prefabName, float dynamicStrength);

    struct Painted {
        Ref<Renderer> renderer;
        Shared<Material> living;
    };
    Ref<Node> m_root;
    int m_deadLevel = 0;  // falls while it is being healed
    float m_maxHP = 0, m_HP = 0, m_HP_Target = 0, m_HP_DeltaPerSec = 0;
    float m_HPOverheal = 0;
    int _lifeParticleLevel = 0;  // the family that overhealed it
    int m_revivalPoints = 0;
    float m_revivalPointsMultiplier = 1;
    List<Painted> m_painted;
    // One of these is shown over it. It comes to life once that is gone.
    Ref<Component_ProgressMeter> _meter;
    Ref<Node> m_immuneText;
    Ref<Node> m_immunePopup;
    std::optional<Timer> m_meterTimeout;
    int m_currentFlashDeadLevel = 0;  // while flashing, it revives and dies again, level by level
    Timer m_flashFrameTimer{k_secondsPerFlash};
};
