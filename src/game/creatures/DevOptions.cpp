#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Component_SleepingBar.h"
#include "creatures/Monster.h"
#include "creatures/Register.h"
#include "devtools/ConsoleCommands.h"
#include "engine/platform/DeveloperPanel.h"

namespace {
template <int factor>
void MultiplyStrength() {
    for (const Ref<DrawnObject>& object : SROptions::GetSelectedObjects())
        if (Ref<Monster> dragon = object->AsMonster()) dragon->m_workCapacityLeft *= factor;
}
/// Homes have either these buttons or the films.
void SleepByHand(bool on) {
    SROptions::S().ManualWakeSleep = on;
    auto film = Component_SleepingBar::activeRewardedVideoButton();
    if (on && film) film->HideRewardedVideoButton();
    if (!on && Game::InLevelOrHome()) Component_MonsterHome::UpdateMonsterHomeRewardedVideoOverlay();
}
}  // namespace

void AddCreatureOptions() {
    DeveloperPanel::Add("204_精灵",
                        {{"SpawnAllElfs", "生成所有精灵", [] { SROptions::Commands().SpawnAllDragons(); }},
                         {"WakeAllDragon", "唤醒所有精灵", [] { SROptions::Commands().WakeAll(); }},
                         {"RelaxAllDragon", "精灵休息", [] { SROptions::Commands().RelaxAll(true); }},
                         {"SleepAllDragon", "精灵睡觉", [] { SROptions::Commands().SleepAll(true); }},
                         {"ManualWakeSleep", "手动唤醒和睡觉", [] { return SROptions::S().ManualWakeSleep; },
                          [](bool on) { SleepByHand(on); }}});
    DeveloperPanel::Add(
        "203_家园工具",
        {DeveloperOption("ClearMonsters", "清除家园精灵", [] { SROptions::Commands().ClearMonster(); })
             .EndsPlay(),
         {"SetMonsterWorkCapacity", "选中精灵体力归零", &MultiplyStrength<0>},
         {"SetMonsterWorkCapacityDouble", "选中精灵体力翻倍", &MultiplyStrength<2>}});
}
