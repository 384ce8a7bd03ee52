#include "board/fog/Component_LifeParticle.h"

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Enemy.h"
#include "engine/text/Numbers.h"
#include "foundation/ChanceBag.h"
#include "fx/FloatingText.h"
#include "fx/motion/Component_BurstToTarget.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "sound/AudioManager.h"

void Component_LifeParticle::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (!m_drawnObject || !m_drawnObject->HasSavablePosition())
        return SetEnabled(false);  // a picture in a menu
    if (const auto& registers = m_drawnObject->Definition->RegisterStrings; !registers.empty())
        orbIndex = TryParse<int>(registers[0]).value_or(0);
    m_componentBurstToTarget = GetComponent<Component_BurstToTarget>();
    if (!m_componentBurstToTarget) {
        ReportFault("Life particle created with no Burst to Target component.");
        return m_drawnObject->DestroyDrawnObject(DeathReasonID::Error);
    }
    ChooseTarget();
    if (HasValidTarget())
        return m_componentBurstToTarget->Init(TargetNode(), m_drawnObject->Position2D(), orbIndex);
    m_componentBurstToTarget->SetEnabled(false);  // otherwise it would still run in this frame
    Destroy(Ref<Component>(m_componentBurstToTarget));
}

// ---- Its target ----

bool Component_LifeParticle::IsEnemyValid() const {
    return m_targetEnemy && !m_targetEnemy->Killed;
}
bool Component_LifeParticle::IsTileValid() const {
    return m_targetTile && m_targetTile->Dead() && m_targetTile->DeathComponent()->NeedsMoreHealing();
}
bool Component_LifeParticle::HasValidTarget() const {
    return IsEnemyValid() || IsTileValid();
}
Ref<Node> Component_LifeParticle::TargetNode() const {
    return IsEnemyValid() ? m_targetEnemy->GetNode() : m_targetTile->GetNode();
}

void Component_LifeParticle::Update() {
    if (m_die || !m_drawnObject || Game::S().IsChangingScenes) return;
    if (!HasValidTarget()) ChooseTarget();
    if (!m_die && HasArrived()) Hit();
}
bool Component_LifeParticle::HasArrived() const {
    if (m_componentBurstToTarget && m_componentBurstToTarget->ReachedTarget()) return true;
    if (IsEnemyValid()) return m_drawnObject->Intersects(m_targetEnemy);
    return m_targetTile->ContainsPoint(m_drawnObject->Position2D());
}

/// A coin flip decides which is looked for first.
void Component_LifeParticle::ChooseTarget() {
    m_targetEnemy = nullptr;
    m_targetTile = nullptr;
    bool isEnemyFirst = Globals::CoinFlip();
    if (isEnemyFirst) m_targetEnemy = Enemy::GetEnemyWithLeastLife();
    if (!IsEnemyValid()) ChooseTile();
    if (!isEnemyFirst && !IsTileValid()) m_targetEnemy = Enemy::GetEnemyWithLeastLife();
    if (HasValidTarget()) {
        if (m_componentBurstToTarget) m_componentBurstToTarget->SetNewTarget(TargetNode());
        return;
    }
    if (Game::S().IsChangingScenes) return;  // it is saved, and looks again when the player returns
    int points = ToInt(m_drawnObject->Strength());
    Game::S().CurrentLevel->UpdatePointsCount(points);
    FloatingText::CreateObjectMatchedPointsText(points, m_drawnObject);
    Finish();
}

/// Picks one of the nearest dead cells, preferring closer and less dead ones.
void Component_LifeParticle::ChooseTile() {
    Vector2 place = m_drawnObject->Position2D();
    List<Ref<Cell>> cells = Board::Instance()->GetDeadCellsClosestTo(place, k_numTargetsToChooseFrom,
                                                                     DeadCellSearchID::NeedsHealing);
    auto distance = [&](const Ref<Cell>& cell) { return (cell->Center() - place).Length(); };
    float farthest = 0;
    for (const Ref<Cell>& cell : cells) farthest = std::max(farthest, distance(cell));
    WeightedList<Ref<Cell>> choice;
    for (const Ref<Cell>& cell : cells) {
        float level = float(std::max(cell->DeathComponent()->Level(), 1));
        choice.Add(cell, (farthest + 1 - distance(cell)) / (level * level));
    }
    m_targetTile = choice.GetRandomElementWeighted();
}

void Component_LifeParticle::Hit() {
    AudioManager::PlayAt("SFX_Bundle_LifeParticleHit", GetNode());
    if (IsEnemyValid()) {
        Globals::CreateFromPrefabAt("ParticleRoot_LifeParticleHitEnemy",
                                    m_targetEnemy->DrawnObjectPosition());
        ObjectAnim::PlayObjectHitByProjectile(m_targetEnemy);
        m_targetEnemy->DoDamage(m_drawnObject->Strength());
        return Finish();
    }
    m_targetTile->DeathComponent()->HitByLifeParticle(m_drawnObject->Strength(),
                                                      m_drawnObject->Definition->ItemLevel, orbIndex);
    Finish();
}

void Component_LifeParticle::Finish() {
    m_die = true;
    if (m_drawnObject->TrySetToSetToDying(DeathReasonID::ReachedTarget)) return;
    ReportFault("Tried to set a life particle to dying, but it was not allowed by DrawnObject.");
    m_drawnObject->DestroyDrawnObject(DeathReasonID::ReachedTarget);
}
