#include "objects/behaviours/Component_Spawner.h"

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiProgressBar.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "sound/AudioManager.h"

using Spawns = SpawnBehaviorDefinition;

void Spawns::Describe(Fields<Spawns>& fields) {
    fields.Add("Loot Spawn Nearby", &Spawns::SpawnNearby)
        .Add("Loot Spawn Pulse Time Range", &Spawns::SpawnPulseSecondsRange)
        .Add("Loot Spawn Radius", &Spawns::SpawnRadius)
        .Add("Loot Spawn Suppress Swoop", &Spawns::SuppressSpawnSwoop)
        .Add("Loot Spawn SFX", &Spawns::SFX_SpawnItem)
        .Add("Loot Spawn Count Range", &Spawns::SpawnCountPerPulse)
        .Add("Loot Spawn Cycle Charges", &Spawns::SpawnCycleCharges)
        .Add("Loot Spawn Show Progress Bar", &Spawns::ShowProgressBar);
}

std::unique_ptr<Spawns> Spawns::CreateIfSpawns(const ExcelRow& row, bool isRandom) {
    if (!row.HasColumn("Loot Spawn Nearby") || !row["Loot Spawn Nearby"].HasValue()) return nullptr;
    auto spawns = std::make_unique<Spawns>();
    for (const FieldInfo& field : FieldsOf<Spawns>().All())
        if (row.HasColumn(field.name) && row[field.name].HasValue())
            ReadCell(row[field.name], *field.type, field.In(spawns.get()));
    spawns->SpawnNearby_Random = isRandom;
    return spawns;
}

// ---- The spawner ----

const Spawns& Component_Spawner::Kind() const {
    return *m_drawnObject->Definition->SpawnDefinition;
}

void Component_Spawner::Start() {
    m_drawnObject = GetComponent<DrawnObject>();
    ResetSpawnTimer();
    if (!IsEnabled() || !Game::InLevelOrHome() || !Kind().ShowProgressBar) return;
    if (m_drawnObject->GetProgressBar())
        return ReportFault(
            "Trying to attach a Spawner Progress Meter to an object that already has a progress meter.");
    m_progressMeter = m_drawnObject->AttachProgressBar("NGUI_InWorld_ProgressMeter_Emit");
}

/// Kinds without an interval never spawn.
void Component_Spawner::ResetSpawnTimer() {
    if (!Kind().SpawnPulseSecondsRange) return SetEnabled(false);
    m_timeToNextSpawn = m_initialTimeToNextSpawn = Kind().SpawnPulseSecondsRange->Random();
}

void Component_Spawner::Update() {
    if (Game::IsSimulationPaused() || !Game::InLevelOrHome() || Game::InAnEventArea_Type2_ScorePuzzle())
        return;
    if (!Kind().HasInfiniteSpawns() && m_drawnObject->m_spawnChargesLeft < 1) return SetEnabled(false);
    if (!m_drawnObject->CanSpawnObjectsRightNow()) return;
    m_timeToNextSpawn -= Time::Delta();
    if (m_timeToNextSpawn <= 0) TrySpawn();
    if (m_progressMeter && m_initialTimeToNextSpawn > 0)
        SetValue(m_progressMeter->ProgressBarSlider, 1 - m_timeToNextSpawn / m_initialTimeToNextSpawn);
}

void Component_Spawner::Pulse(bool isAnywhere) {
    int count = Kind().SpawnCountPerPulse.Random(), spawned = 0;
    while (spawned < count && SpawnSomething(isAnywhere)) ++spawned;
    if (count > 0 && spawned == count) {
        ObjectAnim::PlaySpawnedSomething(m_drawnObject);
        if (!Kind().HasInfiniteSpawns()) --m_drawnObject->m_spawnChargesLeft;
    }
    ResetSpawnTimer();
}

bool Component_Spawner::SpawnSomething(bool isAnywhere) {
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(Kind().SpawnNearby);
    if (!table) return false;
    bool useSwoop = !Kind().SuppressSpawnSwoop;
    Ref<DrawnObject> item = isAnywhere
                                ? LootTable::TryDropRandom(m_drawnObject, table->DropPrefab(), useSwoop, {})
                                : table->TryDropWithinRadius(m_drawnObject, Kind().SpawnRadius, useSwoop);
    if (!item) return false;
    const std::string& sound = Kind().SFX_SpawnItem;
    AudioManager::PlayAt(sound.empty() ? "SFX_ObjectGrowsOrMiscAppears" : sound, item->GetNode());
    return true;
}

// ---- Showing it ----

void SpawnVisualizer::Remove(const std::string& reason) {
    if (!reason.empty()) ReportFault(reason);
    Destroy(GetNode());
}

void SpawnVisualizer::Start() {
    Ref<Node> parent = GetNode()->Parent();
    m_drawnObject = parent ? parent->GetComponent<DrawnObject>() : nullptr;
    if (!m_drawnObject)
        return Remove(
            "SpawnVisualizer was not a direct child of a DrawnObject. It needs to be. Suiciding now.");
    m_visualizers = GetNode()->GetComponentsInChildren<SpriteRenderer>();
    if (m_visualizers.IsEmpty())
        return Remove("SpawnVisualizer could not find any sprite renderers childed to it.");
    if (!Game::InLevelOrHome() || m_drawnObject->IsIcon) return Remove({});
    const MatchObjectDefinition& kind = *m_drawnObject->Definition;
    if (!m_drawnObject->GetComponent<Component_Spawner>() || !kind.SpawnDefinition)
        return Remove("SpawnVisualizer was on an object that had no spawn component / definition: " +
                      kind.Name());
    if (kind.SpawnDefinition->HasInfiniteSpawns())
        return Remove("SpawnVisualizer was on an object that has infinite spawns: " + kind.Name());
    m_visualsEnabled = m_visualizers.Count();
}

void SpawnVisualizer::Update() {
    if (m_visualsEnabled == 0) return;
    if (!m_drawnObject || !m_drawnObject->GetComponent<Component_Spawner>()) return Remove({});
    int left = m_drawnObject->m_spawnChargesLeft;
    if (left >= m_visualsEnabled) return;
    if (left < 1) return Remove({});
    for (int i = 0; i < m_visualizers.Count(); ++i) m_visualizers[i]->SetEnabled(i < left);
    m_visualsEnabled = left;
}
