#include "loot/views/PromisedThing.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr const char* k_unknown = "UnknownItems";
}

void PromisedThing::SetItem(const std::string& prefabName, int count) {
    ShowThing(prefabName);
    if (m_kind && count > 1) SetText(ItemName, m_kind->Name() + " x" + std::to_string(count));
    SetText(ItemAmount, "");
}

void PromisedThing::ShowThing(const std::string& prefabName) {
    m_isInvalid = !PrefabDB::PrefabExists(prefabName) || !MatchObjectDefinition::Find(prefabName);
    if (m_isInvalid) LogError("没有该物品的预制体" + prefabName);
    const std::string shown = m_isInvalid ? k_unknown : prefabName;
    m_kind = MatchObjectDefinition::Find(shown);
    DrawnObjectIcon->SetSprite(m_kind ? PrefabDB::GetSpriteFromSpriteReference(shown) : nullptr);
    SetText(ItemName, m_kind ? m_kind->Name() : "");
}

void PromisedThing::ShowInfoForBonusItem() {
    if (!m_kind) return;
    std::string level =
        m_kind->HasVisibleLevel()
            ? Format(ScriptLocalization::Script::ObjectLevelLabel_WithNumber(), m_kind->VisibleLevel) + "\n"
            : "";
    auto about =
        ModalGeneric1ButtonDefinition::Create(m_kind->Name(), level + m_kind->DescriptionShort_Base());
    about->FocalObject = m_kind->PrefabName;
    about->ShowRaysForFocalObject = true;
    PopupManager::Show(about);
}

void PromisedThing::Describe(Fields<PromisedThing>& fields) {
    using T = PromisedThing;
    fields.Require<&T::DrawnObjectIcon>().Require<&T::ItemName>().Require<&T::ItemAmount>();
    fields.Handler<&T::ShowInfoForBonusItem>();
}
