#include "rewards/RewardCommands.h"

#include <algorithm>

#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "objects/PrefabDB.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "rewards/FixRewards.h"
#include "rewards/RewardActions.h"
#include "rewards/ServerRewardMgr.h"
#include "save/store/StorageCard.h"

namespace {
constexpr double k_firstTimeout = 30, k_moreTime = 10, k_longestTimeout = 100;  // seconds

struct RewardDataEvent {
    List<RewardData> rewards;
    std::string eventId;

    static void Describe(Fields<RewardDataEvent>& fields) {
        fields.Add<&RewardDataEvent::rewards>().Add<&RewardDataEvent::eventId>();
    }
};
struct UnlockLevelData {
    int level = 0;  // its position in the chain of levels
    std::string levelId;
    int stars = 0;

    static void Describe(Fields<UnlockLevelData>& fields) {
        fields.Add<&UnlockLevelData::level>().Add<&UnlockLevelData::levelId>();
        fields.Add<&UnlockLevelData::stars>();
    }
};
struct ServerData {
    std::string userID, fileName;

    static void Describe(Fields<ServerData>& fields) {
        fields.Add<&ServerData::userID>().Add<&ServerData::fileName>();
    }
};

/// Throws, with the reason, if the text isn't valid.
template <class T>
T Read(const std::string& json) {
    T value{};
    JsonReader reader;
    reader.Read(Json::Parse(json), TypeOf<T>(), &value);
    if (!reader.problems.empty()) throw FormatError(reader.problems[0]);
    return value;
}

template <class Action>
const Action& Needed(const Action& action) {
    if (!action) throw InvalidOperation("this game can't carry the reward out yet");
    return action;
}

void LogNetwork(const std::string& text) {
    LoggerManager::Logger().Info(text, LoggerManager::NetWorkEventID);
}

/// Throws if this version doesn't know an object, so that the whole reward waits for one that does.
List<RewardData> Known(const List<RewardData>& items) {
    List<RewardData> known;
    for (const RewardData& item : items) {
        if (item.num <= 0) continue;
        if (!PrefabDB::PrefabExists(item.id)) throw InvalidOperation("this game has no object " + item.id);
        known.Add(item);
    }
    return known;
}

void GivePremiumLand(int land) {
    Needed(RewardActions::S().GivePremiumLand)(land);
    LogNetwork("(后台奖励)解锁岛屿" + std::to_string(land));
}

void SendMonthCard() {
    bool isGiven = Needed(RewardActions::S().GiveMonthCard)();
    LogNetwork(isGiven ? "(后台奖励)发放月卡成功" : "(后台奖励)发送月卡失败,没有Google_MonCard");
}

void LoadDbFromSdCard() {
    Needed(RewardActions::S().MigrateFromSdCard)([](int code) {
        bool isMissing = code == int(CardResult::Missing);
        ToastMgr::Toast(isMissing ? Localization::Get("Script/SDCardNODB")
                                  : "[测试加载sdcard数据]+" + std::to_string(code));
    });
}

/// Allows each attempt more time, as long as the player wants to try again.
Task<> ReplaceSave(std::string path) {
    for (double seconds = k_firstTimeout;; seconds = std::min(seconds + k_moreTime, k_longestTimeout)) {
        auto problem = co_await RewardActions::S().RestoreServerSave(path, seconds);
        if (!problem) co_return;
        auto question =
            ModalGeneric2ButtonDefinition::Create(Localization::Get("Dialogs/Settings_OpenTipsButton"),
                                                  *problem, Localization::Get("Script/SaveRetry"));
        question->CloseWithExternalTap = false;
        if (co_await PopupManager::ShowAsync(question) != true) co_return;
    }
}

/// Commands with an unreadable argument count as done: retrying wouldn't help.
template <class T>
void WithArgument(const std::string& json, const char* complaint, void (*run)(const T&)) {
    T argument;
    try {
        argument = Read<T>(json);
    } catch (const Error& error) {
        LogError(error.what());
        ToastMgr::Toast(std::string(complaint) + error.what());
        return;
    }
    run(argument);
}
void RunOnLevel(const std::string& json, void (*run)(const UnlockLevelData&)) {
    WithArgument(json, "Unlock Level Error", run);
}

using Command = void (*)(const std::string& data);
const Map<std::string, Command>& Commands() {
    static const Map<std::string, Command> commands = {
        {"Item", [](const std::string& data) { SendItems(Read<List<RewardData>>(data)); }},
        {"EventItemReward",
         [](const std::string& data) {
             auto reward = Read<RewardDataEvent>(data);
             Needed(RewardActions::S().GiveEventItems)(Known(reward.rewards), reward.eventId);
         }},
        {"PremiumLand", [](const std::string&) { GivePremiumLand(1); }},
        {"PremiumLand2", [](const std::string&) { GivePremiumLand(2); }},
        {"PremiumLand3", [](const std::string&) { GivePremiumLand(3); }},
        {"PremiumLand4", [](const std::string&) { GivePremiumLand(4); }},
        {"PremiumLand5", [](const std::string&) { GivePremiumLand(5); }},
        {"PremiumLand6", [](const std::string&) { GivePremiumLand(6); }},
        {"PremiumLand7", [](const std::string&) { GivePremiumLand(7); }},
        {"MonthCard", [](const std::string&) { SendMonthCard(); }},
        {"UnlockLevel",
         [](const std::string& data) {
             RunOnLevel(data, [](const UnlockLevelData& level) {
                 Needed(RewardActions::S().UnlockUntil)(level.level, level.stars);
             });
         }},
        {"SetLevelStar",
         [](const std::string& data) {
             RunOnLevel(data, [](const UnlockLevelData& level) {
                 Needed(RewardActions::S().SetLevelStar)(level.levelId, level.stars);
                 LogNetwork(Format("(后台奖励)设置关卡{0}通关星级{1}", level.levelId, level.stars));
             });
         }},
        {"ResetLevel",
         [](const std::string& data) {
             RunOnLevel(data, [](const UnlockLevelData& level) {
                 Needed(RewardActions::S().ResetLevel)(level.levelId);
             });
         }},
        {"LogoutAccount", [](const std::string&) { Needed(RewardActions::S().LogoutAccount)(); }},
        {"LoadBinaryFromServer",
         [](const std::string& data) {
             WithArgument<ServerData>(data, "LoadBinaryFromServer:", [](const ServerData& file) {
                 Needed(RewardActions::S().RestoreServerSave);
                 ReplaceSave(file.userID + "/" + file.fileName).Forget();
             });
         }},
        {"ReloadFromLocalBinary",
         [](const std::string&) { Needed(RewardActions::S().RestoreLocalBackup)(); }},
        {"LoadDBFromSD", [](const std::string&) { LoadDbFromSdCard(); }},
    };
    return commands;
}
}  // namespace

std::string FirstObject(const ServerReward& reward) {
    if (reward.cmd != "Item") return {};
    try {
        List<RewardData> items = Known(Read<List<RewardData>>(reward.data));
        return items.IsEmpty() ? std::string() : std::string(items[0].id);
    } catch (const Error&) {
        return {};  // reported when it is carried out
    }
}

void SendItems(const List<RewardData>& items) {
    List<RewardData> known = Known(items);
    if (known.IsEmpty()) return LogError("a reward has no objects");
    Needed(RewardActions::S().GiveItems)(known);
    LogNetwork("(后台奖励)获得物品奖励");
}

void RunRewardCommand(const ServerReward& reward) {
    if (reward.cmd == FixRewards::k_command) return FixRewards::Send(reward.id, reward.data);
    if (const Command* command = Commands().Find(reward.cmd)) (*command)(reward.data);
}
