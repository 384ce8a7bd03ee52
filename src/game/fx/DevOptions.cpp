#include "core/game/GameSettings.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "fx/Register.h"

void AddMusicOptions() {
    DeveloperPanel::Add("601_功能", {{"ResetUnlockedMusic", "重置已解锁的音乐",
                                      [] {
                                          GameSettings::S().OwnedMusic.Clear();
                                          LogInfo("已重置");
                                      },
                                      1}});
    DeveloperPanel::Add("开发测试", {{"ResetCampVer1", "重置家园版本到1,会重新弹出音乐界面",
                                      [] { GameSettings::S().CampVer = 1; }}});
}
