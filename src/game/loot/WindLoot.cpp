#include "loot/WindLoot.h"

#include <algorithm>

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "engine/core/Time.h"
#include "foundation/GlobalHelpers.h"
#include "level/LevelData.h"
#include "loot/LootTable.h"
#include "objects/merge/DrawnObject.h"
#include "popups/GuiManager.h"
#include "save/records/ObjectRecords.h"

// ---- The waves ----

std::optional<WindLoot> WindLoot::Of(const LevelData& level) {
    if (level.WindLoot.empty()) return {};
    return WindLoot(level.WindLoot, level.WindLootSpeedRange.value_or(RangeF()),
                    level.WindLootSpawnDelayRangeSeconds.value_or(RangeF()),
                    level.WindLootCountPerWaveRange.value_or(RangeI()),
                    level.WindLootWaveDelayRangeSeconds.value_or(RangeF()));
}

WindLoot::WindLoot(const std::string& lootTable, RangeF speed, RangeF secondsBetweenSpawns,
                   RangeI countPerWave, RangeF secondsBetweenWaves)
    : m_loot(LootTable::GetLoot_CreateIfNecessary(lootTable)),
      m_speed_Range(speed),
      m_secondDelayBetweenSpawns_Range(secondsBetweenSpawns),
      m_countPerWave_Range(countPerWave),
      m_secondDelayBetweenWaves_Range(secondsBetweenWaves) {}

void WindLoot::InitForNewLevel() {
    m_spawnsLeftThisWave = m_countPerWave_Range.Random();
    m_spawnTimer = Timer(m_secondDelayBetweenSpawns_Range);
    m_waveTimer = Timer(m_secondDelayBetweenWaves_Range);
    m_inWaveDelay = false;
}

void WindLoot::Update() {
    if (Game::IsSimulationPaused()) return;
    Timer& timer = m_inWaveDelay ? m_waveTimer : m_spawnTimer;
    timer.Update(Time::Delta());
    if (!timer.Done()) return;
    if (!m_inWaveDelay) return Spawn();
    m_inWaveDelay = false;
    m_spawnsLeftThisWave = m_countPerWave_Range.Random();
}

void WindLoot::Spawn() {
    if (--m_spawnsLeftThisWave > 0) {
        m_spawnTimer.Reset();
    } else {
        m_inWaveDelay = true;
        m_waveTimer.Reset();
        if (Game::InAHomeArea() && Monster::AllMonstersAlseep())
            m_waveTimer.Set(s_campAllAsleepWaveTimerRange);
    }
    // Hidden bubbles don't drift, so they would pile up.
    if (DrawnObject::S().m_hideOrbs && Game::InAHomeArea()) return;
    Ref<DrawnObject> object = m_loot ? m_loot->Drop(CreateReason::WindCreate) : nullptr;
    if (!object) return;
    // Things that need a cell can't drift over the board, so they come in a bubble.
    if (object->RequiresCellPlacement()) object = Globals::CreateOrbFromObject(object);
    if (object) object->AddComponent<Component_WindCarried>()->Init(m_speed_Range.Random());
}

void WindLoot::AllCampMonstersAsleep() {
    float seconds = s_campAllAsleepWaveTimerRange.Random();
    if (m_inWaveDelay && seconds < m_waveTimer.TimeLeft()) m_waveTimer.TimeTravelTo(seconds);
}

// ---- What it carries ----

void Component_WindCarried::Awake() {
    m_drawnObject = GetComponent<DrawnObject>();
    Rect band = GuiManager::GetWorldSpaceRectOfScreenByRatio(-0.3f, 0.75f, -0.1f, 0.45f);
    float height = m_drawnObject->DrawnBounds().max.y - m_drawnObject->DrawnBounds().min.y;
    float lower = GetNode()->LocalPosition().y + height;
    m_drawnObject->SetRootPosition({GlobalHelpers::Random(band.x, band.x + band.width),
                                    GlobalHelpers::Random(band.y, band.y + band.height) - lower});
}

void Component_WindCarried::Update() {
    if (!m_drawnObject || Game::IsSimulationPaused()) return;
    if (m_drawnObject->Idle()) m_drawnObject->MoveRootPosition(k_WindDirection * (m_speed * Time::Delta()));
    const Bounds& board = Board::Instance()->WorldBounds();
    float width = board.max.x - board.min.x;
    if (m_drawnObject->X() > board.max.x + width * k_killWhenThisFarPastBoardRatio)
        m_drawnObject->DestroyDrawnObject();
}

void Component_WindCarried::SavePart(SaveData_DrawnObject& record) const {
    const Bounds& board = Board::Instance()->WorldBounds();
    record.m_position.x = std::clamp(record.m_position.x, board.min.x, board.max.x);
    record.m_position.y = std::clamp(record.m_position.y, board.min.y, board.max.y);
}
