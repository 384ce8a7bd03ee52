#pragma once
#include "creatures/Being.h"
#include "engine/core/Static.h"

ENUM(EnemyStateID, Idle, Spawning, DropItem, Wander, KillTile, StealSomething, BreakSomething)

/// A kind of zomblins: a row of the table "Data_EnemyDefinitions".
class EnemyDefinition : public BeingDefinition {
public:
    RangeF IdleTimeRange;
    float Chance_EvilAction = 0;
    float AttackObjectRange = 0;  // the distance from which it paints a tile
    TemplateName ChannelSpellPrefabEffectName;
    // Weights of what it does; nothing without any.
    float Weight_Break = 0, Weight_KillTile = 0, Weight_Steal = 0;
    int Break_UpToLevel = 0, KillTile_UpToLevel = 0, Steal_UpToLevel = 0;
    RangeF SecondsToAttackForRange;
    float KillTile_Seconds = 0, Steal_SecondsPerLevel = 0;

    static void LoadEnemyDefs();
    static void Describe(Fields<EnemyDefinition>& fields);
    const FieldList& Columns() const override { return FieldsOf<EnemyDefinition>(); }
};

/// A zomblin. It strolls about, and now and then breaks something, or paints land dead. In the
/// camp it only looks around.
class Enemy : public Being {
public:
    struct Statics {
        List<Ref<Enemy>> Enemies;
    };
    static Statics& S() { return SceneStatic<Statics>(); }

    void Awake() override;
    void Start() override;
    void Update() override;
    void MainInitialization() override;
    using DrawnObject::DestroyDrawnObject;
    void DestroyDrawnObject(DeathReasonID reason) override;
    void DieFromNoHP() override;

    /// For one that has just left its cave and needs a moment.
    void SpawnInit();
    void SetToIdle() override;
    void SetToWander() override;
    void CarryAndDrop(Ref<DrawnObject> carryObject) override;
    static void TryForceAllEnemiesToIdle();

    void Tapped() override;
    void DoubleTapped() override;
    bool BeingIsAttackable() const;

    static int GetNumLivingEnemies() { return S().Enemies.Count(); }
    static int CountNumInState(EnemyStateID state);
    /// None if none can be hurt.
    static Ref<Enemy> GetEnemyWithLeastLife();
    static void Describe(Fields<Enemy>& fields);

private:
    static constexpr RangeF k_spawnIdleTimeRange{4, 10}, k_scaleVariation{0.8f, 1.2f};
    static constexpr float k_wanderChanceIfOverDeadTiles = 0.8f;
    static constexpr int k_LIVING_CELLS_NEEDED_TO_KILL_IN_EVENT_LEVEL = 30;

    Ptr<EnemyDefinition> EnemyDef() const;
    bool SetToIdleIfInterruptible(bool allowForceDropOfItem, bool allowDestructionOfDropItem);
    void ChooseAction();
    void TakeBenignAction();
    bool TryEvilAction();
    bool TryInitiateEvilAction(EnemyStateID action);
    bool TryBreakSomething();
    bool TryKillTile();
    void Laugh();

    void Update_BreakSomething();
    void StopBreaking();
    void Update_KillTile();
    void BeginChanneling();
    void StopKillingTile();
    std::string EffectKey() const { return std::to_string(Guid()); }

    EnemyStateID EnemyState = EnemyStateID::Idle;
    Ref<Node> m_EyesEvil;
    Timer m_spawnTimer;
    int m_darkMagicAudioLoopID = -1;
};
