#include "events/features/ChineseLongData.h"

#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "creatures/Enemy.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "foundation/ITimerService.h"
#include "objects/merge/ObjectAnim.h"
#include "save/records/LevelCompanionRecords.h"
#include "sound/AudioManager.h"

void ChineseLongData::Config::Describe(Fields<Config>& fields) {
    using T = Config;
    fields.Add<&T::SpawnEnemyTime>().Add<&T::SpawnEnemyTimeV2>();
    fields.Add<&T::EnemyPrefabName>().Add<&T::EnemyPrefabNameV2>();
    fields.Add<&T::Positions>();
}

ChineseLongData::ChineseLongData(Config config, const std::string& levelName)
    : config(std::move(config)),
      timerId(levelName + "_ChineseLong"),
      cooldownTimerV1(Timer(float(this->config.SpawnEnemyTime))) {}

void ChineseLongData::LoadFromSaveData(const SaveData_LevelChineseLong& record) {
    if (record.phase != 0) return ToPhaseV2();
    cooldownTimerV1.reset();
    if (record.m_coolDownTimer) cooldownTimerV1 = Timer(*record.m_coolDownTimer);
}
SaveData_LevelChineseLong ChineseLongData::GetSaveData() const {
    SaveData_LevelChineseLong record{.m_coolDownTimer = {}, .phase = m_phase};
    if (cooldownTimerV1) record.m_coolDownTimer = cooldownTimerV1->GetSaveDataObject();
    return record;
}

// ---- Phases ----

void ChineseLongData::TakeServiceTimer() {
    constexpr int k_mostCharges = 5, k_firstCharges = 1;
    auto listener = +[](std::string, double, double, EnumTimerStatus) {};  // needed for it to run
    timerData = ZoServices::GetTimerService().GetTimerDataByTimerId(timerId, config.SpawnEnemyTimeV2,
                                                                    listener, k_mostCharges, k_firstCharges);
}

void ChineseLongData::ToPhaseV2() {
    if (m_phase != 0) return;
    m_phase = 1;
    cooldownTimerV1.reset();
    TakeServiceTimer();
}

void ChineseLongData::ResetPhase() {
    m_phase = 0;
    cooldownTimerV1 = Timer(float(config.SpawnEnemyTime));
    timerData = {};
    ZoServices::GetTimerService().StopTimer(timerId);
}

void ChineseLongData::ResetTime(int secondsV1, int secondsV2) {
    if (secondsV1 > 0) config.SpawnEnemyTime = secondsV1;
    if (secondsV2 > 0) config.SpawnEnemyTimeV2 = secondsV2;
    if (m_phase == 0) return ResetPhase();
    ZoServices::GetTimerService().StopTimer(timerId);
    TakeServiceTimer();
}

// ---- Beasts ----

void ChineseLongData::Update(float seconds) {
    if (!cooldownTimerV1) return;
    cooldownTimerV1->Update(seconds);
    if (!cooldownTimerV1->Done()) return;
    cooldownTimerV1->Reset();
    SpawnEnemy(config.EnemyPrefabName);
}

bool ChineseLongData::SpawnEnemy2() {
    if (m_phase == 0 || !timerData->ConsumeRechargeCnt(1)) return false;
    SpawnEnemy(config.EnemyPrefabNameV2);
    return true;
}

Vector2 ChineseLongData::SpawnPlace() const {
    const Board& board = *Board::Instance();
    GridPoint point;
    if (size_t(m_phase) < config.Positions.size()) point = config.Positions[size_t(m_phase)];
    if (point.x != 0 || point.y != 0) {
        float y = float(board.Height()) - point.y - 1;
        if (board.InBounds(int(point.x), int(y))) return Board::MapGridToWorld(point.x, y);
    }
    return CameraManager::Instance()->ScreenCenterWorldCoords();
}

void ChineseLongData::SpawnEnemy(const std::string& prefabName) const {
    if (!dynamic_cast<EnemyDefinition*>(MatchObjectDefinition::Find(prefabName).Get()))
        return LogError("there is no year beast " + prefabName);
    Ref<Enemy> beast = DrawnObject::Create(prefabName, CreateReason::SpawnEnemy)->AsEnemy();
    beast->SetRootPosition(SpawnPlace());
    beast->SpawnInit();
    bool isGreat = beast->Definition->ItemLevel > 1;
    AudioManager::PlayAt(isGreat ? "SFX_Bundle_EnemyAppear_NIAN_Great" : "SFX_Bundle_EnemyAppear_NIAN",
                         beast->GetNode());
    if (Globals::Chance(0.25f))
        AudioManager::PlayAt(isGreat ? "SFX_Bundle_EnemyLaugh_NIAN_Great" : "SFX_Bundle_EnemyLaugh_NIAN",
                             beast->GetNode());
    ObjectAnim::PlayNewEnemyAppear(beast);
}
