#include "creatures/SetDragonName.h"

#include "core/app/Faults.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/drawing/TextLayout.h"
#include "engine/text/Localization.h"
#include "engine/text/Utf8.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "popups/PopupManager.h"
#include "text/BadWordsDetection.h"
#include "text/ProfanityCheck.h"
#include "ui/ModalDialogPlain.h"

void Modal_SetDragonName::Describe(Fields<Modal_SetDragonName>& fields) {
    using T = Modal_SetDragonName;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Header>().Add<&T::FirstDragonLabel>();
    fields.Require<&T::Input>().Require<&T::DragonIconObj>();
    fields.Require("limit", &T::m_limit);
    fields.Handler<&T::Event_OkayPressed>().Handler<&T::Event_ClosePressed>();
}

void Modal_SetDragonName::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    LimitLengthOfInputField();
    auto question = definition.As<SetDragonNamePopupDefinition>();
    if (!question) return;
    if (!question->Dragon.Definition)
        return ReportFault("Trying to rename a dragon, but the dragon is either null or destroyed.");
    SetText(Header, Localization::Get(question->IsFirstDragon ? "Script/FirstDragon_Header"
                                                              : "Dialogs/Modal_RenameDragon_Header"));
    Show(FirstDragonLabel, question->IsFirstDragon);
    DragonIconObj->ShowObject(question->Dragon.Definition->PrefabName, question->IsFirstDragon);
    std::string name = question->Dragon.Name;
    if (name.size() > 2 && name.front() == '"' && name.back() == '"') name = name.substr(1, name.size() - 2);
    Input->SetValue(name);
}

void Modal_SetDragonName::LimitLengthOfInputField() {
    Input->SetLimit(m_limit);
}

void Modal_SetDragonName::Event_OkayPressed() {
    auto question = m_definition.As<SetDragonNamePopupDefinition>();
    if (!question || !question->Dragon.Definition) return;
    std::string name = Input->Value();
    // The name also appears in other texts, whose looks it must not change.
    for (std::string plain; (plain = AsLine(WithoutMarkup(name))) != name;) name = plain;
    if (BadWordsDetection::IsExistBadWords(name)) return ProfanityCheck::ShowNameNotAllowedModal(name);
    if (!name.empty()) name = '"' + name + '"';
    GiveName(name);
    ConfirmButtonPressed();
    question->Callback_(name);
}
void Modal_SetDragonName::Event_ClosePressed() {
    auto question = m_definition.As<SetDragonNamePopupDefinition>();
    CloseButtonPressed();
    if (question) question->Callback_({});
}

void Modal_SetDragonName::GiveName(const std::string& name) {
    MonsterInfo& info = m_definition.As<SetDragonNamePopupDefinition>()->Dragon;
    info.Name = name;
    if (MonsterInfo* inside = Monster::S().InActiveMonsters.Find(info.Guid)) inside->Name = name;
    OwnedMonsterManager::UpdateMonsterData(info);
    const Ref<DrawnObject>* object = DrawnObject::Here().GuidMap.TryGetValue(info.Guid);
    Ref<Monster> outside = object && *object ? (*object)->AsMonster() : nullptr;
    if (!outside) return;
    outside->FirstName = name;
    outside->SetLabel(name);
    DrawnObject::CurrentLevel()->ForceAutoSave();  // the player isn't asked again
}
