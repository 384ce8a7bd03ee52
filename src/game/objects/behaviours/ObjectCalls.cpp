// Named behaviours of an object's life: when it is made or removed, when the land next to it heals, when
// dragons have worked on it, and before a tap.
#include <fmt/format.h>

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FilledWithDeath.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/FogAreaController.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/GlobalDefine.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "fx/sound/HomeMusicSelection.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/DieLoot.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/records/ObjectRecords.h"
#include "sound/AudioManager.h"
#include "worldmap/tips/TomeTip.h"

namespace {
using Called = Ref<DrawnObject>;
using Reason = DeathReasonID;

// ---- Storages ----

/// Display copies, and objects made for their record, never held anything.
bool Holds(const Called& storage) {
    return !storage->IsIcon && !storage->IsOnlyARecord;
}

bool CreateStorage(Called object, CallDetails) {
    int amount = int(object->Strength());
    CurrencyID currency = object->Definition->CurrencyTypeStored;
    if (amount == 0 || !Holds(object) || (object->LoadedFromSave && !object->DroppedFromInstanceLoot))
        return false;
    if (object->CreatedByMatch || object->m_justBuilt)
        FloatingText::CreateCurrencyFloatingText(object->Definition->Text2(), currency, object->Position2D(),
                                                 object->Definition->ItemLevel);
    Currencies::UpdateCurrencyCap(currency, amount, false);
    return true;
}

/// Players who merge, sell or wrap a storage keep its contents.
bool DestroyStorage(Called object, CallDetails details) {
    if (!Holds(object)) return false;
    int amount = int(object->Strength());
    CurrencyID currency = object->Definition->CurrencyTypeStored;
    auto isAny = [&](std::initializer_list<Reason> reasons) {
        return std::ranges::find(reasons, details.deathReason) != reasons.end();
    };
    bool isKept = isAny({Reason::MasterMatched, Reason::SlaveMatched, Reason::Sold, Reason::ToBubble});
    Currencies::UpdateCurrencyCap(currency, -amount, !isKept);
    if (isAny({Reason::SoldOrTrashed, Reason::Sold, Reason::NoHPLeft}))
        FloatingText::CreateCurrencyFloatingText(
            fmt::format("- {} {}", amount,
                        Localization::Get(currency == CurrencyID::Emblems ? "Script/CoinStorage"
                                                                          : "Script/StoneStorage")),
            currency, object->Position2D(), object->Definition->ItemLevel);
    return true;
}

// ---- Events ----

/// The events that an object may fire as it is made, named in its parameters.
bool FireEvent(Called object, CallDetails) {
    using Fire = void (*)(Called);
    static const Map<std::string, Fire> events{
        {"GameEvent_ChineseLongSeedFind", &GameEvent_ChineseLongSeedFind::Fire}};
    const Fire* fire = events.Find(object->OriginalDefinition->Event_CreatedParams);
    if (!fire) {
        LogError("无法获取到指定的类型");
        return false;
    }
    (*fire)(object);
    return true;
}

// ---- Portals ----

/// In the camp the dragon is already there: on the board, or inside a home.
Called Summon(const SaveData_DrawnObject& record) {
    if (Called present = DrawnObject::Here().GuidMap[record.m_guid]) return present;
    return Game::InAHomeArea() ? nullptr : DrawnObject::LoadFromSave_Entity(record);
}

/// Any dragon comes if there is none of that kind.
template <MonsterTypeID type>
bool SummonDragonFromPortal(Called portal, CallDetails) {
    const Level& level = *Game::S().CurrentLevel;
    if (!portal->CreatedByMatch) return false;
    if (Game::InAwayLevel() && level.m_state != LevelStateID::Playing) return false;
    bool isBackup = false;
    const SaveData_DrawnObject* record = OwnedMonsterManager::GetMonsterOfTypeFromHomeArea(type, false);
    if (!record && type != MonsterTypeID::RANDOM) {
        isBackup = true;
        record = OwnedMonsterManager::GetMonsterOfTypeFromHomeArea(MonsterTypeID::RANDOM, false);
    }
    if (!record) {
        FloatingText::CreateInfoText(Localization::Get("Script/NoDragonsToSummon"), InfoTextColorID::Red,
                                     portal);
        return false;
    }
    Called dragon = Summon(SaveData_DrawnObject(*record));  // copied: its entry changes once it is here
    if (!dragon) return false;
    dragon->SetRootPosition(portal->Position2D());
    ObjectAnim::PlayNewObjectAppear(dragon);
    dragon->CreateMatchParticles();
    if (!isBackup)
        FloatingText::CreateInfoText(Localization::Get("Script/SummonedFromCamp"), InfoTextColorID::Green,
                                     dragon);
    return true;
}

// ---- Tips ----

/// Only in the level that teaches it, once there is something that a dragon could pick.
bool TeachDoubleTap(Called, CallDetails) {
    if (!Game::InLevelOrHome() || DrawnObject::CurrentLevel()->ID != GlobalDefine::Get().DoubleTipsLevelName)
        return false;
    for (const char* name : TomeTip::k_doubleTapFlowers)
        if (DrawnObject::Here().DrawnObjectLists.ContainsKey(MatchObjectDefinition::Find(name)))
            return TomeTip::ShowDialog(EnumText(GameTipTypeID::Tip_DoubleTap));
    return false;
}

// ---- Time and work ----

/// Shows what it will leave over it from the start, but not on dead land.
bool ShowDieLoot(Called object, CallDetails) {
    if (!object->Dead()) return DieLootPanel::Toggle(object);
    object->DeathComponent->Event_OnRevived.Add({object, [=] { DieLootPanel::Toggle(object); }});
    return true;
}

/// Heals the land below for good, and ends any building on it.
bool ReLife(Called object, CallDetails) {
    bool isHealed = object->Footprint() && object->Footprint().Anchor()->TryInfiniteHeal();
    if (isHealed) AudioManager::PlayAt("SFX_ActivateNeighborHealer", object->GetNode());
    if (object->Constructible) object->Constructible->DestroySelfDelay().Forget();
    return isHealed;
}

// ---- Before a tap; true swallows the tap ----

Task<> ConfirmUnlockMusic(std::string name) {
    constexpr int k_learnedMusic = 1;
    auto question = ModalDialogDefinition_FocusObj::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"),
        Format(Localization::Get("Script/NewMusicTips_1"), Localization::Get("Music/" + name)));
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    if (!GameSettings::S().OwnedMusic.Contains(name)) GameSettings::S().OwnedMusic.Add(name);
    HomeMusicSelection::Show(k_learnedMusic);
}
bool UnlockMusic(Called object, CallDetails) {
    const std::string& name = object->Definition->InterceptTapFuncParams;
    if (name.empty()) LogError("未设置音乐的名字");
    if (GameSettings::S().OwnedMusic.Contains(name)) return false;
    ConfirmUnlockMusic(name).Forget();
    return true;
}

/// Moves the camera there first. Near the board's edge it never quite arrives.
Task<> LookAt(Ref<CameraManager> camera, Vector2 place) {
    constexpr float k_zoom = 9, k_zoomSeconds = 0.4f, k_nearby = 1, k_longestWay = 3;
    CancelToken leaving{Ref<Object>(camera)};
    if (camera->Zoom() < k_zoom && !co_await camera->TweenZoomTo(k_zoom, k_zoomSeconds, leaving))
        throw CancelledError();
    camera->SwoopTo(place.x, place.y);
    for (float left = k_longestWay; left > 0 && camera->GetGlideTargetDistance() >= k_nearby;
         left -= Time::Delta())
        co_await NextFrame(leaving);
}
Task<> TryUnlockArea(Ref<Component_FogArea> area, FogGroupID group, std::string mapName) {
    if (Ref<CameraManager> camera = CameraManager::Instance())
        co_await LookAt(camera, area->GetNode()->Position());
    GameActionHandler::RegisterFogAction(GameFogActionTypeID::Appear, group, mapName);
    co_await Delay(0.5, Ref<Object>(area));
    area->Unfog();
}
bool TapUnlockFog(Called object, CallDetails) {
    const auto& registers = object->Definition->RegisterStrings;
    auto group = registers.size() < 2 ? std::nullopt : ParseEnum<FogGroupID>(registers[0]);
    if (!group) {
        LogError("解锁云层的配置错误");
        return false;
    }
    auto question = ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"), Localization::Get("Script/HomeExplore_17"));
    question->ConfirmCallback = {object, [=, mapName = registers[1]] {
                                     object->TrySetToSetToDying(Reason::Tapped);
                                     FogMap& fog = Board::Instance()->m_fogMap;
                                     fog.UnlockMap(*group, mapName);
                                     auto* known = fog.FogAreas.TryGetValue(*group);
                                     Ref<Component_FogArea> area = known ? *known : nullptr;
                                     if (!area) return;
                                     FogAreaController::GetInstance().SetFogAreaVisible(true);
                                     TryUnlockArea(area, *group, mapName).Forget();
                                 }};
    PopupManager::Show(question);
    return true;
}
}  // namespace

void RegisterObjectCalls() {
    CustomCalls::Register("Created_CurrencyStorage", &CreateStorage);
    CustomCalls::Register("Destroyed_CurrencyStorage", &DestroyStorage);
    CustomCalls::Register("Created_DragonPortal_Random", &SummonDragonFromPortal<MonsterTypeID::RANDOM>);
    CustomCalls::Register("Created_DragonPortal_Harvester",
                          &SummonDragonFromPortal<MonsterTypeID::Harvester>);
    CustomCalls::Register("Created_DragonPortal_Builder", &SummonDragonFromPortal<MonsterTypeID::Builder>);
    CustomCalls::Register("Created_DragonPortal_Defender", &SummonDragonFromPortal<MonsterTypeID::Defender>);
    CustomCalls::Register("Created_DragonPortal_Zoomer", &SummonDragonFromPortal<MonsterTypeID::Zoomer>);
    CustomCalls::Register("Created_FireEvent", &FireEvent);
    CustomCalls::Register("Created_DragonGrass_1_Root", &TeachDoubleTap);
    CustomCalls::Register("Created_PlayFireworks_1", [](Called object, CallDetails) {
        if (object->CreatedByMatch) Globals::PlayFireworksAt(1, object->Position2D());
        return true;
    });
    CustomCalls::Register("Created_MakeTapZero", [](Called object, CallDetails) {
        if (object->LoadedFromSave) return true;
        object->m_tapsLeft = 0;
        object->TryRechargeTap();
        return true;
    });
    CustomCalls::Register("AddTimerService", [](Called object, CallDetails) {
        object->AddComponent<LifeTimer>();
        return true;
    });
    CustomCalls::Register("Created_AddTimerService", [](Called object, CallDetails) {
        auto timer = object->AddComponent<LifeTimer>();
        timer->AddOnTimeExpired({timer, &LifeTimer::SetToDie});
        return true;
    });
    CustomCalls::Register("Created_AddUIShowDieLoot", &ShowDieLoot);
    CustomCalls::Register("CustomCall_CheckUnlockWorkFog", [](Called object, CallDetails) {
        if (object->Footprint()) object->Footprint().Anchor()->CheckUnlockWorkFog();
        return true;
    });
    CustomCalls::Register("CustomCall_SetToDie", [](Called object, CallDetails) {
        return object->TrySetToSetToDying(Reason::Tapped);
    });
    CustomCalls::Register("CustomCall_TriggerTap", [](Called object, CallDetails) {
        object->TriggerTapBehavior(TapBehaviorInput::Default);
        if (object && object->WorkBar) object->WorkBar->ResetOrderId();
        return true;
    });
    CustomCalls::Register("CustomCall_ReLifeCell", &ReLife);
    // Tables use these only to describe a thing; they do nothing.
    for (const char* name : {"Created_Home", "Created_AddWorldUI", "CustomCall_AddConstruction"})
        CustomCalls::Register(name, [](Called, CallDetails) { return true; });

    CustomCalls::Register("CustomCall_TapOnlyByActionButton",
                          [](Called, CallDetails details) { return details.input == TapBehaviorInput::Tap; });
    CustomCalls::Register("CustomCall_UnlockMusic", &UnlockMusic);
    CustomCalls::Register("CustomCall_TapUnlockFog", &TapUnlockFog);
}
