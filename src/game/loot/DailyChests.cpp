#include "loot/DailyChests.h"

#include <fmt/format.h>

#include <algorithm>

#include "board/camera/CameraManager.h"
#include "core/game/SavedParts.h"
#include "data/RowReader.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/script/Console.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Timer.h"
#include "fx/FloatingText.h"
#include "fx/motion/Tween.h"
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/Component_ProgressMeter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/PlayerRecord.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;
using Manager = ZoDailyChestsManager;

// ---- The steps ----

void DailyChestDefinition::Describe(Fields<DailyChestDefinition>& fields) {
    fields.Add<&DailyChestDefinition::Step>().Add("Chest ID", &DailyChestDefinition::ChestId);
}
void DailyChestDefinition::LoadDailyChestDefinitions() {
    Manager::S().Definitions.Clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kDailyChests))
        if (row["Step"].HasValue()) Manager::S().Definitions.Add(ReadRow<DailyChestDefinition>(row));
}
const DailyChestDefinition* DailyChestDefinition::GetChestDefinitionAfterDays(int days) {
    const List<DailyChestDefinition>& steps = Manager::S().Definitions;
    return steps.IsEmpty() ? nullptr : &steps[std::max(days, 0) % steps.Count()];
}

// ---- The wait ----

double Manager::GetTimeUntilDailyChestUnlocked() {
    return dailyChestInterval - DateTime::UtcNow().SecondsSince(S()._timeOfLastDailyChest);
}
float Manager::GetFractionOfTimeLeft() {
    return float(1 - GetTimeUntilDailyChestUnlocked() / dailyChestInterval);
}
std::string Manager::GetIdOfNextDailyChest() {
    const auto* step = DailyChestDefinition::GetChestDefinitionAfterDays(S()._totalDailyFreeChestsReceived);
    return step ? std::string(step->ChestId) : std::string();
}

std::string Manager::TryClaimChest() {
    std::string chest = IsDailyChestUnlocked() ? GetIdOfNextDailyChest() : "";
    if (chest.empty()) return {};
    S()._timeOfLastDailyChest = DateTime::UtcNow();
    ++S()._totalDailyFreeChestsReceived;
    ZoAnalyticsHelper::SendRewardChestEvent("loyalty", "collected", chest, -1, -1);
    return chest;
}
void Manager::FastForwardToNextChest() {
    S()._timeOfLastDailyChest = DateTime::UtcNow().AddSeconds(-dailyChestInterval - 1);
}

namespace {
bool OnDailyChestPlinthTapped(Ref<DrawnObject> plinth, CallDetails) {
    std::string name = Manager::TryClaimChest();
    if (name.empty()) return false;
    Ref<DrawnObject> chest =
        DrawnObject::CreateAtPointAndSwoopToFreeCell(name, plinth->DrawnCenter(), CreateReason::DailyReward);
    ZoEggBankItemDropManager::DropEggs(ZoEggBankItemDropEvent::DailyChest, plinth->DrawnCenter(),
                                       CreateReason::DailyReward);
    ZoSaveLoad::SavePlayerData();  // together with the board, which now has the chest
    if (!chest) return false;
    chest->AttachParticles("ParticleRoot_ShopBuyImpact", -0.5f);
    Tween::ShakeCamera_VerticalImpact();
    AudioManager::Play("SFX_Moon_GachaHit");
    // The text flies with the chest, and the view follows.
    FloatingText::CreateInfoText("+" + MatchObjectDefinition::Find(name)->Name() + "!",
                                 InfoTextColorID::Green, chest, TextAppearLocationID::Above,
                                 {.parentToObject = true});
    if (CameraManager::Instance()) CameraManager::Instance()->SetFollowTarget(chest, true);
    return true;
}
}  // namespace

void Manager::Register() {
    RegisterComponent<ZoDailyChestView>();
    RegisterTable<DailyChestDefinition>(ExcelTextDatabase::kDailyChests);
    LoadScript::Read(LoadScriptID::RetentionChests, &DailyChestDefinition::LoadDailyChestDefinitions);
    CustomCalls::Register("CustomCall_OnDailyChestPlinthTapped", &OnDailyChestPlinthTapped);
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) {
            saved.timeOfLastDailyChest = S()._timeOfLastDailyChest.ToFileTime();
            saved.totalDailyChestsReceived = S()._totalDailyFreeChestsReceived;
        },
        [](const SaveData_PlayerData& saved) {
            // If the clock was set back, the next chest must not take longer than a usual wait.
            S()._timeOfLastDailyChest = DateTime::FromFileTime(
                std::clamp<int64_t>(saved.timeOfLastDailyChest, 0, DateTime::UtcNow().ToFileTime()));
            S()._totalDailyFreeChestsReceived = saved.totalDailyChestsReceived;
        });
    Console::AddCommand("FastForwardToNextChest",
                        [](const std::vector<std::string>&) { FastForwardToNextChest(); });
}

// ---- The plinth ----

void ZoDailyChestView::Describe(Fields<ZoDailyChestView>& fields) {
    using T = ZoDailyChestView;
    fields.Require<&T::Chest>();
    fields.Add<&T::FlameLarge>().Add<&T::FlameSmall>();
}

void ZoDailyChestView::Start() {
    constexpr float k_height = -0.02f;  // on its front, where it hides nothing
    Ref<DrawnObject> object = GetComponent<DrawnObject>();
    if (!object || object->IsIcon) return;
    meter = AddComponent<Component_ProgressMeter>();
    meter->Init(GetNode(), "NGUI_InWorld_ProgressMeter_AlarmBonus",
                k_height - Component_ProgressMeter::k_heightAboveTarget, true);
}

void ZoDailyChestView::Update() {
    std::string chest = Manager::IsDailyChestUnlocked() ? Manager::GetIdOfNextDailyChest() : "";
    bool isThere = !chest.empty();
    if (isThere && std::exchange(m_shownChest, chest) != chest)
        Chest->SetSprite(PrefabDB::GetSpriteFromSpriteReference(chest));
    Show(Chest, isThere);
    for (const Ref<Node>& flame : FlameLarge) Show(flame, isThere);
    for (const Ref<Node>& flame : FlameSmall) Show(flame, !isThere);
    if (!meter) return;
    SetValue(meter->ProgressBarSlider, std::clamp(Manager::GetFractionOfTimeLeft(), 0.f, 1.f));
    double left = std::max(Manager::GetTimeUntilDailyChestUnlocked(), 0.0);
    SetText(meter->OptionalLabel,
            isThere ? fmt::format("{} (#{})", Texts::Chest_Room_Collect(),
                                  Manager::S()._totalDailyFreeChestsReceived + 1)
                    : Format(Texts::Event_Camp_Side_Button_Before(), Timer::GetDisplayString(float(left))));
}
