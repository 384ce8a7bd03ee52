#include "board/fog/Component_FilledWithDeath.h"

#include <algorithm>
#include <cmath>

#include "assets/TemplateNames.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Renderer.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/farm/Component_ShowOrder.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "save/records/LevelRecords.h"

void Component_FilledWithDeath::InitDeadLevel(int level, Ref<Node> root, bool giveRevivalScore) {
    const DeadLevel* known = DeadLevel::Find(level);
    int points = giveRevivalScore && known ? known->RevivalScore : 0;
    if (giveRevivalScore && !known) {
        ReportFault("找不到 等级为" + std::to_string(level) + "的死地");
        known = DeadLevel::Find(level = 1);
        points = 10;
    }
    float hp = known ? float(known->HP) : 1;
    InitDeadLevel(level, root, hp, hp, points, 1);
}

void Component_FilledWithDeath::InitDeadLevel(int level, Ref<Node> root, float startingHP, float maxHP,
                                              int revivalPoints, float pointsMultiplier) {
    if (!DeadLevel::Find(level)) {
        ReportFault("DeadLevels dictionary doesn't yet have any notion of a dead level value of " +
                    std::to_string(level));
        level = 1;  // a cell saved as dead must not come to life for free
    }
    m_root = root;
    m_deadLevel = m_startingDeadLevel = level;
    m_maxHP = maxHP;
    m_HP = m_HP_Target = startingHP;
    m_revivalPoints = revivalPoints;
    m_revivalPointsMultiplier = pointsMultiplier;
    m_currentFlashDeadLevel = level + 1;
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
    if (!m_root) return;
    m_painted.RemoveAll([](const Painted& each) { return !each.renderer; });
    Flasher::EndOn(m_root);  // a flash would falsify the living colours
    for (Ref<Renderer> renderer : m_root->GetComponentsInChildren<Renderer>(true))
        if (m_painted.FindIndex([&](const Painted& each) { return each.renderer == renderer; }) < 0)
            m_painted.Add({renderer, renderer->SharedMaterial()});
    Paint(m_deadLevel);
}

/// Level 0 is alive.
void Component_FilledWithDeath::Paint(int level) {
    const DeadLevel* death = level > 0 ? DeadLevel::Find(level) : nullptr;
    if (level > 0 && (!death || !death->GroundMaterial)) return;
    for (const Painted& each : m_painted.Items())
        if (each.renderer)
            each.renderer->SetSharedMaterial(
                death ? death->GetSharedMaterialForSpriteAtDeadLevel(*each.living) : each.living);
    if (auto cell = m_root ? m_root->GetComponent<Cell>() : nullptr) cell->ShowGround(death);
}

void Component_FilledWithDeath::UpdateFlash() {
    if (m_currentFlashDeadLevel > m_deadLevel) return;
    if (m_flashFrameTimer.Done()) {
        Paint(m_currentFlashDeadLevel++);
        m_flashFrameTimer = Timer(k_secondsPerFlash);
    }
    m_flashFrameTimer.Update(Time::Delta());
}

// ---- Healing ----

void Component_FilledWithDeath::HitByLifeParticle(float strength, int particleItemLevel, int family) {
    m_HP_Target -= strength;
    if (m_HP_Target < 0) {
        m_HPOverheal -= m_HP_Target;
        m_HP_Target = 0;
        _lifeParticleLevel = family;
    }
    if (m_HP_Target < 1) ++LevelUtils::Stats().noOfTilesHealedByHearts;
    if (m_HP_Target == m_HP) return;
    TryShowMeter();
    BeginHealing(particleItemLevel);
}

void Component_FilledWithDeath::HitByInfiniteHeal() {
    m_HP_Target = 0;
    if (m_HP == 0) return;
    if (m_HPOverheal == 0) _lifeParticleLevel = 0;
    if (!IsImmune()) TryShowMeter();
    BeginHealing(8);
}

void Component_FilledWithDeath::BeginHealing(int particleItemLevel) {
    m_HP_DeltaPerSec = (m_HP - m_HP_Target) / k_secondsForHPChange;
    m_currentFlashDeadLevel = 0;
    m_flashFrameTimer = Timer(0);
    Ref<Node> effect = Globals::CreateFromPrefabAt("ParticleRoot_LifeParticleHit", GetNode()->Position());
    if (auto particles = effect ? effect->GetComponentInChildren<ParticleSystem>() : nullptr)
        particles->rate *= float(2 * particleItemLevel - 1);
    SetEnabled(true);
}

void Component_FilledWithDeath::InstantHeal(float pointsMultiplier) {
    if (m_HPOverheal == 0) _lifeParticleLevel = 0;
    m_HP = m_HP_Target = 0;
    StartMeterTimeout(k_METER_TIMEOUT_HEAL_SEQUENCE);
    m_revivalPointsMultiplier = pointsMultiplier;
    SetEnabled(true);
}

void Component_FilledWithDeath::Update() {
    UpdateHP();
    UpdateMeter();
    UpdateFlash();
    bool isShowing = _meter || m_immuneText;
    if (m_HP == 0 && !isShowing)
        ReturnToLife();
    else if (m_HP == m_HP_Target && !isShowing && m_currentFlashDeadLevel > m_deadLevel)
        SetEnabled(false);
}

void Component_FilledWithDeath::UpdateHP() {
    if (m_HP <= m_HP_Target) return;
    m_HP = std::max(m_HP - m_HP_DeltaPerSec * Time::Delta(), m_HP_Target);
    if (m_HP == m_HP_Target) StartMeterTimeout(k_METER_TIMEOUT_HEAL_SEQUENCE);
    int level = 0;
    for (const auto& [number, each] : DeadLevel::S().DeadLevels)
        if (float(each.HP) < m_HP) level = number;
    if (level > 0) m_deadLevel = level;
}

// ---- The bar over it ----

void Component_FilledWithDeath::TryShowMeterFromPlayerTouch() {
    SetEnabled(true);
    if (IsSuperDeath()) {
        TryDestroyMeter();
        if (!m_immunePopup) m_immunePopup = ShowNotice("NGUI_InWorld_ImmuneLand_Popup", 0.4f);
        return;
    }
    TryShowMeter();
    StartMeterTimeout(k_METER_TIMEOUT_TAPPED_BY_PLAYER);
}

/// Once shown, it stays until a timeout begins.
void Component_FilledWithDeath::TryShowMeter() {
    m_meterTimeout.reset();
    if (_meter || m_immuneText) return;
    if (IsImmune())
        m_immuneText = ShowNotice("NGUI_InWorld_ImmuneLand", 0);
    else
        AddMeter();
}

/// The bar is longer on deader land.
void Component_FilledWithDeath::AddMeter() {
    _meter = AddComponent<Component_ProgressMeter>();
    _meter->Init(GetNode(), TemplateNames::kPrefabName_ProgressBar_InWorld_HealLand, 0.3f, true);
    if (!_meter->ProgressBar) return TryDestroyMeter();
    Ref<UiProgressBar> bar = _meter->ProgressBarSlider;
    auto track = bar ? bar->GetComponent<UiWidget>() : nullptr;
    if (!track) return;
    int room = ToInt(track->Size().x) - k_minDynamicMeterWidth_healLand;
    bar->SetLength(float(k_minDynamicMeterWidth_healLand +
                         room / std::max(DeadLevel::S().s_MaxDeadLevel, 1) * m_startingDeadLevel));
}

Ref<Node> Component_FilledWithDeath::ShowNotice(const char* prefabName, float height) const {
    float top = Globals::GetTotalBounds(GetNode(), true).max.y;
    return Board::CreateInWorldUI(prefabName, {GetNode()->Position().x, top + height});
}

void Component_FilledWithDeath::UpdateMeter() {
    if (m_meterTimeout) {
        m_meterTimeout->Update(Time::Delta());
        if (m_meterTimeout->Done()) TryDestroyMeter();
    }
    if (!_meter) return;
    if (_meter->ProgressBarSlider) _meter->ProgressBarSlider->SetValue(1 - m_HP / m_maxHP);
    SetText(_meter->OptionalLabel, Localization::Get("Script/HealingLandLabel") + " " +
                                       std::to_string(ToInt(m_maxHP - m_HP)) + "/" +
                                       std::to_string(ToInt(m_maxHP)));
}

void Component_FilledWithDeath::StartMeterTimeout(float seconds) {
    m_meterTimeout = Timer(seconds);
}
void Component_FilledWithDeath::TryDestroyMeter() {
    if (_meter) _meter->DetachProgressBar();
    Destroy(m_immuneText);
    _meter = nullptr;
    m_immuneText = nullptr;
    m_meterTimeout.reset();
}

void Component_FilledWithDeath::ShowFarmInfoPopup() const {
    auto cell = GetComponent<Cell>();
    Ref<DrawnObject> land = cell ? cell->m_occupant : nullptr;
    if (!land || !land->Constructible || land->Constructible->IsBuilding) return;
    const DeadLevel* death = DeadLevel::Find(m_deadLevel);
    bool namesOrder = death && !death->questId.empty();
    PopupManager::Show(
        Make<ShowOrderDefinition>(land, namesOrder ? death->questId : land->Constructible->QuestID));
}

// ---- Its end ----

void Component_FilledWithDeath::ReturnToLife() {
    if (Destroyed) return;
    Paint(0);
    int points = ToInt(float(m_revivalPoints) * m_revivalPointsMultiplier);
    if (Shared<::Level> level = Game::S().CurrentLevel; level && points > 0) {
        level->UpdatePointsCount(points);
        FloatingText::CreateDeathHealedPointsText(points, GetNode()->Position());
    }
    TryDestroyMeter();
    if (Ref<Board> board = Board::Exists() ? Board::Instance() : nullptr)
        board->PlayEffect("ParticleRoot_TileRestored", GetNode()->Position());
    CreateLifeParticlesIfOverhealed();
    Destroyed = true;
    Destroy(Ref<Component>(this));
    Event_OnRevived();
}

void Component_FilledWithDeath::CreateLifeParticlesIfOverhealed() {
    if (m_HPOverheal <= 0 || Game::InWorld()) return;
    if (Game::S().GameState != GameStateID::InLevel && !Board::Instance()->DeadCells.IsEmpty()) return;
    const auto* flying = DrawnObject::Here().CategoryObjects.TryGetValue(CategoryID::LifeParticles);
    int left = std::max(k_maxLifeParticlesBeforeDynamicParticle - (flying ? flying->Count() : 0), 1);
    size_t family = size_t(std::clamp(_lifeParticleLevel, 0, 1));
    for (; left > 1; --left) {
        Ptr<MatchObjectDefinition> strongest;
        for (const char* name : TemplateNames::kPrefabNames_LifeParticles[family])
            if (auto kind = MatchObjectDefinition::Find(name); kind && kind->Strength <= m_HPOverheal)
                strongest = kind;
        if (!strongest || strongest->Strength <= 0) return;
        ReleaseLifeParticle(strongest->PrefabName, 0);
        m_HPOverheal -= strongest->Strength;
    }
    if (m_HPOverheal > 0)  // too many are flying already: use one for all the rest
        ReleaseLifeParticle(TemplateNames::kPrefabName_DynamicLifeParticles[family], m_HPOverheal);
}

void Component_FilledWithDeath::ReleaseLifeParticle(const std::string& prefabName, float dynamicStrength) {
    Ref<DrawnObject> particle = DrawnObject::Create(prefabName, CreateReason::Particle);
    if (!particle) return;
    particle->SetRootPosition(GetNode()->Position());
    if (dynamicStrength <= 0) return;
    particle->SetStrength(dynamicStrength);
    float growth = std::log10(dynamicStrength) + 3.5f;
    particle->m_restingScale = Scaled(particle->m_restingScale, {growth, growth, 1});
    particle->RestoreLocalPositionScaleRotation();
}
