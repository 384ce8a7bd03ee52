// Named behaviours of an object's life: when it is made and goes, when its neighbour land heals, when dragons
// have worked on it, and before a tap.
#include <fmt/format.h>

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "board/fog/Component_FogArea.h"
#include "board/fog/FogAreaController.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "level/GameActionHandler.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"
#include "save/records/ObjectRecords.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace {
using Called = Ref<DrawnObject>;
using Reason = DeathReasonID;

// ---- Storages ----

bool CreateStorage(Called object, CallDetails) {
    int amount = int(object->Strength());
    CurrencyID currency = object->Definition->CurrencyTypeStored;
    if (amount == 0 || object->IsIcon || (object->LoadedFromSave && !object->DroppedFromInstanceLoot))
        return false;
    if (object->CreatedByMatch || object->m_justBuilt)
        FloatingText::CreateCurrencyFloatingText(object->Definition->Text2(), currency, object->Position2D(),
                                                 object->Definition->ItemLevel);
    Currencies::UpdateCurrencyCap(currency, amount, false);
    return true;
}

/// Whoever merges, sells or wraps a storage keeps what was in it.
bool DestroyStorage(Called object, CallDetails details) {
    if (object->IsIcon) return false;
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

// ---- Portals ----

/// Any dragon comes when there is none of that kind.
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
    if (DrawnObject::TryGetFromGuidMap(record->m_guid)) return false;  // it is here already
    Called dragon = DrawnObject::LoadFromSave_Entity(SaveData_DrawnObject(*record));
    if (!dragon) return false;
    dragon->SetRootPosition(portal->Position2D());
    ObjectAnim::PlayNewObjectAppear(dragon);
    dragon->CreateMatchParticles();
    if (!isBackup)
        FloatingText::CreateInfoText(Localization::Get("Script/SummonedFromCamp"), InfoTextColorID::Green,
                                     dragon);
    return true;
}

// ---- Before a tap; true when it ends there ----

Task<> ConfirmUnlockMusic(std::string name) {
    auto question = ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"),
        Format(Localization::Get("Script/NewMusicTips_1"), Localization::Get("Music/" + name)));
    if (co_await PopupManager::ShowAsync(question)) GameSettings::S().OwnedMusic.Add(name);
}
bool UnlockMusic(Called object, CallDetails) {
    const std::string& name = object->Definition->InterceptTapFuncParams;
    if (name.empty()) LogError("未设置音乐的名字");
    if (GameSettings::S().OwnedMusic.Contains(name)) return false;
    ConfirmUnlockMusic(name).Forget();
    return true;
}

Task<> TryUnlockArea(Ref<Component_FogArea> area, FogGroupID group, std::string mapName) {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (camera) {
        Vector3 place = area->GetNode()->Position();
        camera->SwoopTo(place.x, place.y);
        co_await Delay(1, Ref<Object>(camera));
    }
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
        Localization::Get("Dialogs/Settings_OpenTipsButton"), Localization::Get("Script/HomeExplore_17"),
        Localization::Get("Script/Button_Okay"));
    question->DeclineButtonLabel = Localization::Get("Script/Button_Cancel");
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
    CustomCalls::Register("Created_AddTimerService", [](Called object, CallDetails) {
        auto timer = object->AddComponent<LifeTimer>();
        timer->AddOnTimeExpired({timer, &LifeTimer::SetToDie});
        return true;
    });
    CustomCalls::Register("CustomCall_CheckUnlockWorkFog", [](Called object, CallDetails) {
        if (object->m_metaCell) object->m_metaCell.Anchor()->CheckUnlockWorkFog();
        return true;
    });
    CustomCalls::Register("CustomCall_SetToDie", [](Called object, CallDetails) {
        return object->TrySetToSetToDying(Reason::Tapped);
    });
    CustomCalls::Register("CustomCall_ReLifeCell", [](Called object, CallDetails) {
        return object->m_metaCell && object->m_metaCell.Anchor()->TryInfiniteHeal();
    });

    CustomCalls::Register("CustomCall_TapOnlyByActionButton",
                          [](Called, CallDetails details) { return details.input == TapBehaviorInput::Tap; });
    CustomCalls::Register("CustomCall_UnlockMusic", &UnlockMusic);
    CustomCalls::Register("CustomCall_TapUnlockFog", &TapUnlockFog);
}
