#include "board/fog/Component_LifeParticle.h"

#include <algorithm>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/text/Numbers.h"
#include "fx/AudioManager.h"
#include "fx/Component_BurstToTarget.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "ui/GuiManager.h"

void Component_LifeParticle::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    if (m_drawnObject->IsIcon) return SetEnabled(false);
    const std::vector<std::string>& families = m_drawnObject->Definition->RegisterStrings;
    if (!families.empty()) orbIndex = TryParse<int>(families[0]).value_or(0);
    m_componentBurstToTarget = GetComponent<Component_BurstToTarget>();
    if (!m_componentBurstToTarget) {
        GuiManager::ErrorMessage("Life particle created with no Burst to Target component.");
        return m_drawnObject->DestroyDrawnObject(DeathReasonID::Error);
    }
    m_targetTile = ChooseCell();
    if (m_targetTile)
        m_componentBurstToTarget->Init(m_targetTile->GetNode(), m_drawnObject->Position2D(), orbIndex);
}

bool Component_LifeParticle::HasValidTarget() const {
    return m_targetTile && m_targetTile->Dead() && m_targetTile->DeathComponent()->NeedsMoreHealing();
}

void Component_LifeParticle::Update() {
    if (m_die || Game::IsSimulationPaused()) return;
    if (!HasValidTarget()) ChooseTarget();
    if (!m_die && HasArrived()) Hit();
}

void Component_LifeParticle::ChooseTarget() {
    m_targetTile = ChooseCell();
    if (m_targetTile) return m_componentBurstToTarget->SetNewTarget(m_targetTile->GetNode());
    int points = ToInt(m_drawnObject->Strength());
    Game::S().CurrentLevel->UpdatePointsCount(points);
    FloatingText::CreateObjectMatchedPointsText(points, m_drawnObject);
    Finish();
}

/// One of the nearest; rather a near one, and one that is little dead.
Ref<Cell> Component_LifeParticle::ChooseCell() const {
    Vector2 place = m_drawnObject->Position2D();
    List<Ref<Cell>> nearest = Board::Instance()->GetDeadCellsClosestTo(place, k_numTargetsToChooseFrom,
                                                                       DeadCellSearchID::NeedsHealing);
    auto distance = [&](const Ref<Cell>& cell) { return (cell->Center() - place).Length(); };
    float farthest = 0;
    for (const Ref<Cell>& cell : nearest) farthest = std::max(farthest, distance(cell));
    Map<int, float> weights;
    for (int i = 0; i < nearest.Count(); ++i) {
        float level = float(std::max(nearest[i]->DeathComponent()->Level(), 1));
        weights.Add(i, (farthest + 1 - distance(nearest[i])) / (level * level));
    }
    return nearest.IsEmpty() ? nullptr : nearest[Globals::RandomElementWeighted(weights)];
}

bool Component_LifeParticle::HasArrived() const {
    return m_componentBurstToTarget->ReachedTarget() ||
           m_targetTile->ContainsPoint(m_drawnObject->Position2D());
}

void Component_LifeParticle::Hit() {
    if (Game::S().IsChangingScenes) return;
    AudioManager::PlayAt("SFX_Bundle_LifeParticleHit", GetNode());
    m_targetTile->DeathComponent()->HitByLifeParticle(m_drawnObject->Strength(), orbIndex);
    Finish();
}

void Component_LifeParticle::Finish() {
    m_die = true;
    if (m_drawnObject->TrySetToSetToDying(DeathReasonID::ReachedTarget)) return;
    GuiManager::ErrorMessage("Tried to set a life particle to dying, but it was not allowed by DrawnObject.");
    m_drawnObject->DestroyDrawnObject(DeathReasonID::ReachedTarget);
}
