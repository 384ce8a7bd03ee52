// How a cell dies and comes back to life.
#include <algorithm>

#include "board/fog/CloudDungeon.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_KeyObject.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "engine/core/Time.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/GlobalHelpers.h"
#include "fx/motion/Tween.h"
#include "fx/particles/ParticleManager.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "sound/AudioManager.h"
#include "ui/InLevel_UIEventHandler.h"

namespace {
constexpr const char* k_deadeningParticles = "ParticleRoot_TileDeadeningInProgress";
}  // namespace

bool Cell::Dead() const {
    return m_deathComponent && !m_deathComponent->Destroyed;
}

bool Cell::HasAnyLivingNeighbors() const {
    return std::ranges::any_of(Neighbors().Items(), [](const Ref<Cell>& cell) { return !cell->Dead(); });
}
bool Cell::HasAnyDeadNeighbors() const {
    return std::ranges::any_of(Neighbors().Items(), [](const Ref<Cell>& cell) { return cell->Dead(); });
}
bool Cell::HasAnyEmptyAdjacentLivingCells() const {
    return std::ranges::any_of(Neighbors().Items(),
                               [](const Ref<Cell>& cell) { return cell->EmptyAndAlive(); });
}

void Cell::TryInstantHeal() {
    if (Dead()) m_deathComponent->InstantHeal(1);
}
bool Cell::TryInfiniteHeal() {
    if (!Dead()) return false;
    m_deathComponent->HitByInfiniteHeal();
    return true;
}
bool Cell::TryInfiniteHealNeighbors() {
    bool any = false;
    for (const Ref<Cell>& cell : Neighbors()) any |= cell->TryInfiniteHeal();
    return any;
}

void Cell::ClearOccupant() {
    Ref<DrawnObject> leaving = m_occupant;
    m_occupant = nullptr;
    ListAsEmpty();
    if (Dead()) {
        m_deathComponent->InstantHeal(TableValues::Get().PointsForHealingByPullingObjectOff);
        if (leaving) GoalManager::MatchOnDeadLand(leaving);
    }
    RemovePendingKeyholeEffect();
}

void Cell::AddDeadeningProgress(float percentTowardDead, int maxPossibleDeadLevel) {
    if (Dead()) return;
    m_deadeningProgressPercent += percentTowardDead;
    if (m_deadeningProgressPercent >= 1) return MakeDead(GlobalHelpers::RandomInt(1, maxPossibleDeadLevel));
    m_deadeningMeterTimeOutTimer = Timer(k_deadingMeterTimout);
    if (m_deadeningMeter) return;
    m_deadeningMeter = AddComponent<Component_ProgressMeter>();
    m_deadeningMeter->Init(GetNode(), "NGUI_InWorld_ProgressMeter_DeadeningTile", 0.4f, true);
    ParticleManager::AddLoopedParticlesTo(k_deadeningParticles, GetNode(), UniqueCellID());
    SetEnabled(true);
}

void Cell::Update() {
    if (m_deadeningMeter && m_deadeningMeter->ProgressBarSlider)
        m_deadeningMeter->ProgressBarSlider->SetValue(m_deadeningProgressPercent);
    m_deadeningMeterTimeOutTimer.Update(Time::Delta());
    if (m_deadeningMeterTimeOutTimer.Done()) HideDeadeningMeter();
}

void Cell::HideDeadeningMeter() {
    if (!m_deadeningMeter) return;
    m_deadeningMeter->DetachProgressBar();
    m_deadeningMeter = nullptr;
    ParticleManager::RemoveLoopedParticlesFrom(k_deadeningParticles, GetNode(), UniqueCellID(), true);
    SetEnabled(false);
}

void Cell::MakeDead(int deadLevel) {
    if (int most = DeadLevel::S().s_MaxDeadLevel; deadLevel > most) {
        ReportFault("Trying to make cell dead in MakeDead() with dead level ( " + std::to_string(deadLevel) +
                    " that is higher than the maximum dead level of " + std::to_string(most));
        deadLevel = most;
    }
    m_board->AddDeathComponentToCell(this)->InitDeadLevel(deadLevel, GetNode(), true);
    if (m_occupant) {
        m_occupant->TryAddDeathComponents();
        if (m_occupant->Selected()) m_occupant->Deselect();
    }
    for (const Ref<DrawnObject>& object : GetOffGridObjectsAboveMe()) object->TryAddDeathComponents();
    AudioManager::PlayAt(AudioLibrary::FindClip("SFX_TileKilled"), GetNode());
    Tween::ShakeCamera_LandKilled();
    m_board->PlayEffect("ParticleRoot_TileDeadened", Center());
    HideDeadeningMeter();
    m_board->TryAddLevelDyingVFX();
    if (IsLockedKeyhole() && KeyObjectSilhoutte) KeyObjectSilhoutte->MakeDead();
    if (m_board->LivingCells.IsEmpty()) Game::Defeated();
}

void Cell::CellReturnedToLife() {
    m_board->TryRemoveLevelDyingVFX();
    m_board->RemoveDeadCell(this);
    m_board->OutterRingDeadCells.Remove(this);
    m_board->LivingCells.Add(this);
    if (!m_occupant && !IsLockedKeyhole()) m_board->EmptyLivingCells.Add(this);
    m_deathComponent = nullptr;
    if (m_board->DeadCells.IsEmpty() && !CloudDungeon::IsThereAnyCellWithFogAndDead()) {
        GoalManager::AllLandHealed();
        if (Game::S().CurrentLevel && Game::S().CurrentLevel->m_state == LevelStateID::Playing) {
            InLevel_UIEventHandler::ShowBanner(Localization::Get("Script/Banner_AllLandHealed"));
            AudioManager::Play("SFX_AllLandHealed");
        }
    }
    if (m_occupant) m_occupant->TryRemoveDeathComponents();
    if (IsLockedKeyhole() && KeyObjectSilhoutte) KeyObjectSilhoutte->MakeAlive();
    for (const Ref<DrawnObject>& object : GetOffGridObjectsAboveMe()) object->TryRemoveDeathComponents();
    AudioManager::PlayAt(AudioLibrary::FindClip("SFX_ReviveDeadLand"), GetNode());
    GoalManager::HealLandCell();
    for (const Ref<Cell>& neighbor : Neighbors())
        if (neighbor->m_occupant && neighbor->m_occupant != m_occupant)
            neighbor->m_occupant->NeighborCellJustRevived(this);
}
