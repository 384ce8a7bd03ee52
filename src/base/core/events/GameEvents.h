#pragma once
#include <string>
#include <vector>

#include "core/events/GameEvent.h"
#include "engine/core/Enum.h"
#include "engine/core/Map.h"

class DrawnObject;
class EventButton;
class Goal;
class GoldShopDefinition;
class Level;
class MatchObjectDefinition;
class Monster;
class PremiumCurrencyPackDefinition;
struct SaveFiles;
enum class EnumLevelEvent : int;
enum class EnumScene : int;
enum class UIToggleSettingEnum : int;

// All events between folders, with the values they carry.
class GameEventBeforeLeaveCamp : public GameEvent<GameEventBeforeLeaveCamp> {};
class GameEventChallengeDiscount : public GameEvent<GameEventChallengeDiscount, bool> {};
class GameEventChangeLanguage : public GameEvent<GameEventChangeLanguage> {};
class GameEventClearMatch : public GameEvent<GameEventClearMatch, Ref<DrawnObject>> {};
class GameEventDragonPowerChanged : public GameEvent<GameEventDragonPowerChanged, int, int> {};  // from, to
class GameEventFlushComplete : public GameEvent<GameEventFlushComplete> {};
class GameEventForbiddenStatusChanged : public GameEvent<GameEventForbiddenStatusChanged, bool> {};
class GameEventGoal : public GameEvent<GameEventGoal, Ref<Goal>> {};
class GameEventGoldShopDefinition : public GameEvent<GameEventGoldShopDefinition, Ptr<GoldShopDefinition>> {};
class GameEventItemDiscovered : public GameEvent<GameEventItemDiscovered, std::string> {};  // template name
class GameEventLevelEvent : public GameEvent<GameEventLevelEvent, Ref<Level>, EnumLevelEvent> {};
/// Carries the files to be saved with a level; listeners may add their own.
class GameEventLevelSave : public GameEvent<GameEventLevelSave, SaveFiles&> {};
class GameEventLoadHomeSaveData : public GameEvent<GameEventLoadHomeSaveData> {};
class GameEventMagicPoolChanged : public GameEvent<GameEventMagicPoolChanged> {};
class GameEventMagicPoolCoolDownChanged : public GameEvent<GameEventMagicPoolCoolDownChanged, std::string> {};
class GameEventPopupWindowChanged : public GameEvent<GameEventPopupWindowChanged, bool> {};
class GameEventPotentialMatch : public GameEvent<GameEventPotentialMatch, Ref<DrawnObject>, int> {};
class GameEventPremium : public GameEvent<GameEventPremium, Ptr<PremiumCurrencyPackDefinition>> {};
class GameEventRemoteTimeUpdate : public GameEvent<GameEventRemoteTimeUpdate> {};
class GameEventSceneChanged : public GameEvent<GameEventSceneChanged, EnumScene> {};
class GameEventSoldOutChanged : public GameEvent<GameEventSoldOutChanged> {};
class GameEventSuperAction : public GameEvent<GameEventSuperAction, Ref<Monster>, bool> {};
class GameEventTrashBtnChanged : public GameEvent<GameEventTrashBtnChanged> {};
class GameEvent_ChineseLongSeedFind : public GameEvent<GameEvent_ChineseLongSeedFind, Ref<DrawnObject>> {};
/// Definition, first cell of the run, cell after it.
class GameEvent_EggStorageArrange
    : public GameEvent<GameEvent_EggStorageArrange, Ptr<MatchObjectDefinition>, int, int> {};
class GameEvent_EggStorageArrangeEnd : public GameEvent<GameEvent_EggStorageArrangeEnd> {};
class GameEvent_EggStorageArrangeStart
    : public GameEvent<GameEvent_EggStorageArrangeStart, std::vector<std::string>> {};
class GameEvent_EnterEggStorage
    : public GameEvent<GameEvent_EnterEggStorage, int, Ptr<MatchObjectDefinition>> {};
class GameEvent_EventBtnVisbleChanged : public GameEvent<GameEvent_EventBtnVisbleChanged, Ref<EventButton>> {
};
class GameEvent_ExitEggStorage : public GameEvent<GameEvent_ExitEggStorage, int, Ptr<MatchObjectDefinition>> {
};
class GameEvent_InWorldUI_ShowIconOnly : public GameEvent<GameEvent_InWorldUI_ShowIconOnly, bool> {};
class GameEvent_LevelClearData : public GameEvent<GameEvent_LevelClearData, std::string> {};
class GameEvent_LongTouchAction : public GameEvent<GameEvent_LongTouchAction, Ref<DrawnObject>> {};
class GameEvent_SteamFunctionUnlocked : public GameEvent<GameEvent_SteamFunctionUnlocked> {};
class GameEvent_UIToggleSettingChanged
    : public GameEvent<GameEvent_UIToggleSettingChanged, UIToggleSettingEnum, bool> {};
