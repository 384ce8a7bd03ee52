// A dragon's life: how it appears, gets its name, leaves the board and returns, and is saved.
#include "creatures/Monster.h"

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/MonsterScale.h"
#include "creatures/OwnedMonsterManager.h"
#include "creatures/Shouts.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "objects/merge/MergeCelebration.h"
#include "objects/merge/ObjectAnim.h"
#include "save/records/ObjectRecords.h"
#include "sound/MusicManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/ZoCinematicController.h"

std::string MonsterInfo::NameToShow() const {
    return Name.empty() && Definition ? Definition->Name() : Name;
}

void DragonIntent::Set(Ref<DrawnObject> target, MonsterStateID actionType) {
    Target = target;
    TargetDef = target->Definition;
    ActionType = actionType;
}
bool DragonIntent::ItemsAvailableForIntent(MonsterStateID type) const {
    return Game::InAHomeArea() && type == ActionType && TargetDef &&
           DrawnObject::Here().DrawnObjectLists.ContainsKey(TargetDef);
}

// ---- Appearing ----

void Monster::Awake() {
    Being::Awake();
    m_idleTimer = Timer(k_idleTimeRange);
}
void Monster::Start() {
    Being::Start();
    MainInitialization();
}

Ptr<MonsterDefinition> Monster::MonsterDef() const {
    return dynamic_cast<MonsterDefinition*>(Definition.Get());
}

void Monster::MainInitialization() {
    if (m_initialized) return;
    Being::MainInitialization();
    if (!HasSavablePosition() || !Game::InLevelOrHome() || State() == MatchStateID::Death) return;
    S().Monsters.Add(this);
    AddComponent<MonsterScale>()->SetMonster(this);
    AddToItsLevel();
    bool isNew = !LoadedFromSave;
    if (isNew && MonsterDef()) m_workCapacityLeft = m_workCapacityInitial = MonsterDef()->WorkCapacity;
    if (Game::InAHomeArea() && !m_beingHomeObject)
        if (const auto* homes = Here().CategoryObjects.TryGetValue(CategoryID::MonsterHouse))
            m_beingHomeObject = Globals::RandomElement(*homes);
    if (isNew) BeBorn();
    DrawnObject::S().OnObjectSpawn.CallEach("OnObjectSpawn", this);
}

bool Monster::JustSummoned() const {
    return HasAHome() && !AwayFromHome() && m_homeLevelID != CurrentLevel()->ID;
}

void Monster::AddToItsLevel() {
    m_currentLevelID = CurrentLevel()->ID;
    if (Game::InAHomeArea() && m_homeLevelID.empty()) m_homeLevelID = m_currentLevelID;
    OwnedMonsterManager::UpdateMonsterData(this);
    GoalManager::HaveObjects(this);
}

namespace {
/// The camp is silent until a dragon is awake. A track that started silently would stay silent.
void PlayMusic() {
    if (!MusicManager::Exists()) return;
    Ref<MusicManager> music = MusicManager::Instance();
    if (Game::InAHomeArea() && music->GetCurrentMusicTrack() && music->AudioPlayer()->Baseline() <= 0) {
        music->StopTrack();
        music->StartTrack();
    } else {
        music->TryStartOrContinueTrack();
    }
}
}  // namespace

void Monster::BeBorn() {
    S().ActiveMonsters.Add(this);
    if (Game::InAHomeArea() || Globals::Chance(k_chanceOfDragonGreeting))
        Globals::WaitThenDo(2, {this, &Monster::Greet}, true);
    PlayMusic();
    if (FirstName.empty()) FirstName = NewName();
    if (Game::InHomeCampArea() && NumMonsters() == 1)
        Globals::WaitThenDo(0.5f, {this, &Monster::CelebrateFirstDragon}, true);
    if (!Game::InAHomeArea() || Definition->ItemLevel != 1) return;
    // The first hatchlings are kept busy.
    int power = Here().TotalDragonPower;
    int bonus = power <= 1 ? 8 : power == 2 ? 7 : power <= 9 ? 6 : 5;
    m_workCapacityLeft += bonus;
    m_workCapacityInitial += bonus;
}

/// Waits until the player has let go and closed all windows, and no film plays. The guide's film about the
/// first dragon ends with the same celebration, which isn't repeated.
void Monster::CelebrateFirstDragon() {
    bool isFilm = ZoCinematicController::Exists() && ZoCinematicController::Instance()->IsInCinematic();
    if (isFilm || !CanFilmBegin())
        Globals::WaitThenDo(0.1f, {this, &Monster::CelebrateFirstDragon}, true);
    else
        InLevel_UIEventHandler::PlayFirstDragonAnimation();
}
void Monster::ResumeFirstCelebration() {
    if (NumMonsters() != 1 || S().Monsters.IsEmpty()) return;
    Globals::WaitThenDo(0.5f, {S().Monsters[0], &Monster::CelebrateFirstDragon}, true);
}
void Monster::Greet() {
    if (!Selected())
        Shouts::Shout(ShoutCategoryID::Hi, ShoutPrefabID::FloatingTextPro_ShoutYelloPurple, this);
}

/// The very first dragons get none, as the player names them.
std::string Monster::NewName() const {
    for (const auto& level : NecessaryLevelData::S().NecessaryLevelDataDictionary)
        if (level.value.EverCompleted())
            return Localization::Get("DragonName/Name_" +
                                     std::to_string(Globals::RandomInt(0, k_maxDragonNameIndex)));
    return {};
}

// ---- Off the board, and back ----

MonsterInfo Monster::CreateMonsterInfo() const {
    return {.Guid = Guid(), .Name = FirstName, .Definition = Definition};
}

void Monster::SetActiveState(bool isActive, MonsterStateID stateId) {
    m_root->SetActive(isActive);
    if (isActive) {
        if (!IsActive()) S().ActiveMonsters.Add(this);
        return;
    }
    S().ActiveMonsters.Remove(this);
    MonsterInfo info = CreateMonsterInfo();
    info.StateID = stateId;
    if (HomeCurrentlyInside) info.HouseID = HomeCurrentlyInside->GetComponent<DrawnObject>()->Guid();
    info.Record = std::make_shared<const SaveData_DrawnObject>(GetSaveDataObject());
    OwnedMonsterManager::UpdateMonsterData(info);
    S().InActiveMonsters.Set(Guid(), std::move(info));
    DestroyDrawnObject(DeathReasonID::ToHouse);
}

Ref<Monster> Monster::ReturnToBoard(uint64_t guid, Vector2 place) {
    const MonsterInfo* known = S().InActiveMonsters.Find(guid);
    if (!known || !known->Record) {
        LogError("精灵屋 exit 找不到 guid" + std::to_string(guid));
        return nullptr;
    }
    MonsterInfo info = *known;
    S().InActiveMonsters.Remove(guid);
    S().LeavingHome = guid;
    Ref<DrawnObject> object = LoadFromSave_Entity(*info.Record);
    Ref<Monster> dragon = object ? object->AsMonster() : nullptr;
    if (!dragon) return nullptr;
    dragon->FirstName = info.Name;
    dragon->SetRootPosition(place);
    ObjectAnim::PlayNewObjectAppear(dragon);
    return dragon;
}

void Monster::RefreshWorkCapacity(int bonusEnergy) {
    m_workCapacityLeft = m_workCapacityInitial = MonsterDef()->WorkCapacity + bonusEnergy;
}
void Monster::ExitedHome(bool setToWander, Ref<DrawnObject> home) {
    m_beingHomeObject = home;
    setToWander ? SetToWander() : SetToIdle();
}

void Monster::DestroyDrawnObject(DeathReasonID reason) {
    if (State() == MatchStateID::Death) return;
    if (AutonomyLevel == AutonomyLevelID::Super) GameEventSuperAction::Fire(this, false);
    if (MonsterState == MonsterStateID::Build) StopBuilding();
    if (MonsterState == MonsterStateID::Harvest) StopHarvesting();
    if (MonsterState == MonsterStateID::Attack) StopAttacking();
    if (MonsterState == MonsterStateID::WaitFarming) StopFarming();
    if (!S().Monsters.Remove(this) && !IsIcon && m_initialized && !m_destroyedImmediately)
        ReportFault("Trying to remove Monster from Monsters List, but it isn't there: " + GetNode()->Name() +
                    " " + std::to_string(Guid()));
    S().ActiveMonsters.Remove(this);
    if (reason != DeathReasonID::UnSummoned && reason != DeathReasonID::ToHouse && !IsIcon && !IsOnlyARecord)
        OwnedMonsterManager::TryRemoveMonster(this);
    Being::DestroyDrawnObject(reason);
}

// ---- Saving ----

bool Monster::ShouldSaveToLevelFile() const {
    return OwnedMonsterManager::ShouldSaveMonsterToNormalLevelFile(*this);
}

void Monster::SavePart(SaveData_DrawnObject& record) const {
    SaveData_Monster part;
    part.m_homeLevelID = m_homeLevelID;
    part.m_currentLevelID = m_currentLevelID;
    part.m_name = FirstName;
    if (m_carryObject) part.m_carryObject = m_carryObject->GetSaveDataObject();
    part.m_workCapacityLeft = m_workCapacityLeft;
    part.MonsterStatus = MonsterState;
    part.TargetUdid = m_userCampIntent.Target ? m_userCampIntent.Target->Guid() : 0;
    record.m_monsterData = std::move(part);
}

void Monster::LoadPart(const SaveData_DrawnObject& record) {
    if (!record.m_monsterData) return;
    const SaveData_Monster& part = *record.m_monsterData;
    m_homeLevelID = part.m_homeLevelID;
    m_currentLevelID = part.m_currentLevelID;
    FirstName = part.m_name;
    m_workCapacityLeft = m_workCapacityInitial = part.m_workCapacityLeft;
    SavedTargetGuid = part.TargetUdid;
    SavedMonsterState = part.MonsterStatus;
    // Its power was still counted while it was in the house.
    FromHouse = m_dragonPowerTalliedThisLoad = std::exchange(S().LeavingHome, 0) == record.m_guid;
    S().ActiveMonsters.Add(this);
    if (Game::S().GameState == GameStateID::InLevel) PlayMusic();
    if (part.m_carryObject)
        if (Ref<DrawnObject> carried = LoadFromSave_Entity(*part.m_carryObject)) CarryAndDrop(carried);
}
