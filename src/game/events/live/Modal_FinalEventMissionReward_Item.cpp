#include "events/live/Modal_FinalEventMissionReward_Item.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

using Item = Modal_FinalEventMissionReward_Item;

namespace {
constexpr const char* k_unknown = "UnknownItems";
}

void Item::SetItem(const ZoEventRewardItem& item) {
    bool isCurrency = item.IsSoftCurrency() || item.IsEventCurrency();
    ShowThing(item.Thing());
    if (isCurrency && m_kind) SetText(ItemName, m_kind->ChainName());
    if (const auto& event = ZoEventManager::S().eventDefinition; event && item.IsEventCurrency())
        if (std::string icon = event->GetEventResourceIconSpriteName(); !icon.empty())
            SetSprite(DrawnObjectIcon, icon);
    DrawnObjectIcon->GetNode()->SetLocalScale({item.IconScale, item.IconScale, 1});
    Show(LevelContainer, item.ShowLevel && !m_isInvalid);
    SetText(Level, m_kind ? m_kind->GetVisibleLevelTextShortParenthetical() : "");
    SetText(ItemAmount, item.Amount > 1 ? "+" + std::to_string(item.Amount) : "");
    Show(UniqueBadge, item.IsUnique);
    Show(DoubleBadge, item.isInCamp && item.isInEventLevel);
    Show(CampBadge, item.isInCamp && !item.isInEventLevel);
    Show(EventLevelBadge, !item.isInCamp && item.isInEventLevel);
}
void Item::SetItem(const std::string& prefabName, int count) {
    ShowThing(prefabName);
    if (m_kind && count > 1) SetText(ItemName, m_kind->Name() + " x" + std::to_string(count));
    SetText(ItemAmount, "");
    for (const Ref<Node>& part : {LevelContainer, UniqueBadge, DoubleBadge, CampBadge, EventLevelBadge})
        Show(part, false);
}

void Item::ShowThing(const std::string& prefabName) {
    m_isInvalid = !PrefabDB::PrefabExists(prefabName) || !MatchObjectDefinition::Find(prefabName);
    if (m_isInvalid) LogError("没有该物品的预制体" + prefabName);
    const std::string shown = m_isInvalid ? k_unknown : prefabName;
    m_kind = MatchObjectDefinition::Find(shown);
    DrawnObjectIcon->SetSprite(m_kind ? PrefabDB::GetSpriteFromSpriteReference(shown) : nullptr);
    SetText(ItemName, m_kind ? m_kind->Name() : "");
}

void Item::ShowInfoForBonusItem() {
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

void Item::Describe(Fields<Item>& fields) {
    fields.Require<&Item::DrawnObjectIcon>().Require<&Item::ItemName>();
    fields.Require<&Item::ItemAmount>().Add<&Item::Level>();
    fields.Add<&Item::LevelContainer>().Add<&Item::UniqueBadge>();
    fields.Add<&Item::DoubleBadge>().Add<&Item::CampBadge>();
    fields.Add<&Item::EventLevelBadge>();
    fields.Handler<&Item::ShowInfoForBonusItem>();
}
