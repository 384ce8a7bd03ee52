#include "worldmap/LevelInfoDialog.h"

#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/WorldMapManager.h"

void LevelInfoDialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    auto info = definition.As<LevelInfoDefinition>();
    auto panel = GetComponent<Component_NGUI_LevelInfoPanel>();
    panel->OriginID = info->OriginID;
    panel->ShowForLevel(info->LevelID, info->cost);
}

void JumpLevelBtn::Describe(Fields<JumpLevelBtn>& fields) {
    fields.Add<&JumpLevelBtn::levelName>().Add<&JumpLevelBtn::levelIndex>();
    fields.Handler<&JumpLevelBtn::OnClick>();
}
void JumpLevelBtn::Start() {
    SetText(GetNode()->GetComponentInChildren<UiLabel>(true), std::to_string(levelIndex));
}
void JumpLevelBtn::OnClick() {
    if (!WorldMapManager::Exists()) return;
    if (levelName.empty()) LogError("没有设置跳转关卡 , 默认跳转到家园");
    WorldMapManager::Instance()->MoveToLevel(levelName.empty() ? "Level_Home" : levelName, true);
}
