#include "features/orbmachine/Component_LootDetailItem.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "loot/LootBundle.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "worldmap/DragonBreedLoader.h"

namespace Texts = ScriptLocalization::Script;

void Component_LootDetailItem::Describe(Fields<Component_LootDetailItem>& fields) {
    using T = Component_LootDetailItem;
    fields.Require("picture", &T::m_picture).Add("toggle", &T::m_toggle).Handler<&T::OnTap>();
}

void Component_LootDetailItem::SetLootBundle(const Shared<LootBundle>& bundle) {
    if (m_bundle != bundle) UiIntent::RenewMoved(*GetNode());  // also for another bubble of the same kind
    m_bundle = bundle;
    ShowPrefab(bundle->GetPrefabNameAtIndex(bundle->QueryHighestLvPrefabIndex().index));
}
void Component_LootDetailItem::ShowPrefab(const std::string& name) {
    if (prefabName != name) UiIntent::RenewMoved(*GetNode());
    prefabName = name;
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(name);
    if (kind && kind->IsAMonsterDef() && !kind->IsEgg &&
        DragonBreedLoader::GetImgByChainId(kind->m_locKey_Chain).empty())
        LogInfo("没有该精灵链的头像" + kind->m_locKey_Chain);  // its own picture will do
    m_picture->SetSprite(PrefabDB::GetSpriteFromSpriteReference(name, true));
}

void Component_LootDetailItem::UpdateStatus(bool canBeChosen) {
    SetChosen(m_toggle, false);
    Show(m_toggle, canBeChosen);
}
bool Component_LootDetailItem::IsChosen() const {
    return m_toggle && m_toggle->IsChosen();
}
void Component_LootDetailItem::Choose(bool isChosen) {
    SetChosen(m_toggle, isChosen);
}

void Component_LootDetailItem::ShowInfoForBonusItem() const {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(prefabName);
    if (!kind) return LogError("找不到该预制体的 物品定义" + prefabName);
    std::string body = kind->HasVisibleLevel()
                           ? Format(Texts::ObjectLevelLabel_WithNumber(), kind->VisibleLevel) + "\n"
                           : "";
    body += kind->IsAMonsterDef() ? Texts::DragonPower() + ": " + std::to_string(kind->DragonPower)
                                  : kind->DescriptionShort_Base();
    auto info = ModalGeneric1ButtonDefinition::Create(kind->Name(), std::move(body));
    info->FocalObject = prefabName;
    PopupManager::Show(info);
}
