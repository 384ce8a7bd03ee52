#include "board/fog/Component_FilledWithDeath.h"

#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Renderer.h"
#include "ui/GuiManager.h"

void Component_FilledWithDeath::InitDeadLevel(int level, Ref<Node> root, bool giveRevivalScore) {
    const DeadLevel* known = DeadLevel::Find(level);
    int points = giveRevivalScore && known ? known->RevivalScore : 0;
    if (giveRevivalScore && !known) {
        GuiManager::ErrorMessage("找不到 等级为" + std::to_string(level) + "的死地");
        known = DeadLevel::Find(level = 1);
        points = 10;
    }
    float hp = known ? float(known->HP) : 1;
    InitDeadLevel(level, root, hp, hp, points, 1);
}

void Component_FilledWithDeath::InitDeadLevel(int level, Ref<Node> root, float startingHP, float maxHP,
                                              int revivalPoints, float pointsMultiplier) {
    if (!DeadLevel::Find(level))
        return GuiManager::ErrorMessage(
            "DeadLevels dictionary doesn't yet have any notion of a dead level value of " +
            std::to_string(level));
    m_root = root;
    m_deadLevel = m_startingDeadLevel = level;
    m_maxHP = maxHP;
    m_HP = m_HP_Target = startingHP;
    m_revivalPoints = revivalPoints;
    m_revivalPointsMultiplier = pointsMultiplier;
    UpdateRendererSetAndAlignVisuals();
    SetEnabled(false);  // until it is healed
}

void Component_FilledWithDeath::InitFromSave(const SaveData_DeathComponent& record, Ref<Node> root) {
    InitDeadLevel(record.m_deadLevel, root, float(record.m_HP_Target), float(record.m_maxHP),
                  record.m_revivalPoints, record.m_revivalPointsMultiplier);
}

SaveData_DeathComponent Component_FilledWithDeath::GetSaveDataObject() const {
    return {m_deadLevel, ToInt(m_HP_Target), ToInt(m_maxHP), m_revivalPoints, m_revivalPointsMultiplier};
}

void Component_FilledWithDeath::UpdateRendererSetAndAlignVisuals() {
    const DeadLevel* level = DeadLevel::Find(m_deadLevel);
    if (!m_root || !level || !level->SharedDefaultMaterial) return;
    m_painted.RemoveAll([](const Painted& each) { return !each.renderer; });
    for (Ref<Renderer> renderer : m_root->GetComponentsInChildren<Renderer>(true)) {
        if (m_painted.FindIndex([&](const Painted& each) { return each.renderer == renderer; }) < 0)
            m_painted.Add({renderer, renderer->SharedMaterial()});
        renderer->SetSharedMaterial(level->SharedDefaultMaterial);
    }
    if (auto cell = m_root->GetComponent<Cell>()) cell->ShowGround(level);
}

void Component_FilledWithDeath::HitByInfiniteHeal() {
    m_HP_Target = 0;
    m_HP_DeltaPerSec = m_HP / k_secondsForHPChange;
    SetEnabled(true);
}

void Component_FilledWithDeath::InstantHeal(float pointsMultiplier) {
    m_HP = m_HP_Target = 0;
    m_revivalPointsMultiplier = pointsMultiplier;
    SetEnabled(true);
}

void Component_FilledWithDeath::Update() {
    if (m_HP > m_HP_Target) {
        m_HP = std::max(m_HP - m_HP_DeltaPerSec * Time::Delta(), m_HP_Target);
        int level = 0;
        for (const auto& [number, each] : DeadLevel::S().DeadLevels)
            if (float(each.HP) < m_HP) level = number;
        if (level > 0) m_deadLevel = level;
    }
    if (m_HP == 0) ReturnToLife();
}

void Component_FilledWithDeath::ReturnToLife() {
    if (Destroyed) return;
    for (const Painted& each : m_painted.Items())
        if (each.renderer) each.renderer->SetSharedMaterial(each.living);
    if (auto cell = m_root ? m_root->GetComponent<Cell>() : nullptr) cell->ShowGround(nullptr);
    if (Ref<Board> board = Board::Exists() ? Board::Instance() : nullptr)
        board->PlayEffect("ParticleRoot_TileRestored", GetNode()->Position());
    Destroyed = true;
    Destroy(Ref<Component>(this));
    Event_OnRevived();
}
