#include "board/fog/Component_FilledWithDeath.h"

#include <algorithm>
#include <cmath>

#include "assets/TemplateNames.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Renderer.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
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

void Component_FilledWithDeath::HitByLifeParticle(float strength, int lifeParticleFamily) {
    m_HP_Target -= strength;
    if (m_HP_Target < 0) {
        m_HPOverheal -= m_HP_Target;
        m_HP_Target = 0;
        m_lifeParticleFamily = lifeParticleFamily;
    }
    m_HP_DeltaPerSec = (m_HP - m_HP_Target) / k_secondsForHPChange;
    SetEnabled(true);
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
    GiveRevivalPoints();
    if (Ref<Board> board = Board::Exists() ? Board::Instance() : nullptr)
        board->PlayEffect("ParticleRoot_TileRestored", GetNode()->Position());
    CreateLifeParticlesIfOverhealed();
    Destroyed = true;
    Destroy(Ref<Component>(this));
    Event_OnRevived();
}

void Component_FilledWithDeath::GiveRevivalPoints() {
    const Shared<::Level>& level = Game::S().CurrentLevel;
    int points = ToInt(float(m_revivalPoints) * m_revivalPointsMultiplier);
    if (points <= 0 || !level || Game::S().GameState != GameStateID::InLevel) return;
    level->UpdatePointsCount(points);
    FloatingText::CreateDeathHealedPointsText(points, GetNode()->Position());
}

/// The largest particles that fit; one for all that is left when there are too many already.
void Component_FilledWithDeath::CreateLifeParticlesIfOverhealed() {
    if (m_HPOverheal <= 0 || Game::S().GameState != GameStateID::InLevel) return;
    size_t family = size_t(std::clamp(m_lifeParticleFamily, 0, 1));
    const auto* flying = DrawnObject::S().CategoryObjects.TryGetValue(CategoryID::LifeParticles);
    int budget = std::max(k_maxLifeParticlesBeforeDynamicParticle - (flying ? flying->Count() : 0), 1);
    for (; m_HPOverheal > 0; --budget) {
        std::string fitting;
        float strength = 0;
        if (budget == 1) {
            fitting = TemplateNames::kPrefabName_DynamicLifeParticles[family];
            strength = m_HPOverheal;
        } else {
            for (const char* name : TemplateNames::kPrefabNames_LifeParticles[family])
                if (auto kind = MatchObjectDefinition::Find(name); kind && kind->Strength <= m_HPOverheal) {
                    fitting = name;
                    strength = kind->Strength;
                }
        }
        Ref<DrawnObject> particle =
            strength > 0 ? DrawnObject::Create(fitting, CreateReason::Particle) : nullptr;
        if (!particle) return;
        particle->SetRootPosition(GetNode()->Position());
        if (budget == 1) {
            particle->SetStrength(strength);
            particle->m_restingScale = particle->m_restingScale * (std::log10(strength) + 3.5f);
            particle->GetNode()->SetLocalScale(particle->m_restingScale);
        }
        m_HPOverheal -= strength;
    }
}
