#include "creatures/VadivevoMonument.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "objects/behaviours/WorkableOn.h"
#include "objects/merge/DiscoveryChain.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

void VadivevoMonument::Start() {
    m_owner = GetComponent<DrawnObject>();
    if (!m_owner || m_owner->IsIcon) return;
    m_workComponent = GetComponent<WorkableOn>();
    if (!m_workComponent) m_workComponent = AddComponent<WorkableOn>();
    constexpr int levels = int(WorkRequiredPerLevel.size());
    const MatchObjectDefinition& kind = *m_owner->Definition;
    if (kind.ChainPosition >= levels)
        ReportFault(
            "Hit the end of the Work Required per Level array in DragonMonument component for Monument with "
            "chain position: " +
            std::to_string(kind.ChainPosition));
    int entry = kind.ChainPosition < levels ? std::clamp(kind.ItemLevel, 0, levels - 1) : levels - 1;
    m_workComponent->Init(WorkRequiredPerLevel[size_t(entry)]);
    if (kind.ChainObj)
        m_nextMonumentDef = kind.ChainObj->GetNextAfter(m_owner->Definition);
    else
        LogError("没有该链的配置 " + kind.EnglishChainName);
}

void VadivevoMonument::Update() {
    if (m_workComponent && m_workComponent->Done() && m_nextMonumentDef)
        m_owner->DestroyAndReplaceWith(std::exchange(m_nextMonumentDef, nullptr), true);
}

void VadivevoMonument::Tapped() {
    namespace Texts = ScriptLocalization::Dialogs;
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::Monument_Title(), Texts::Monument_Body(),
                                                          Texts::Monument_Send());
    question->ConfirmCallback = {this, &VadivevoMonument::Event_SendConfirmed};
    PopupManager::Show(question);
}
void VadivevoMonument::Event_SendConfirmed() {
    Monster::SendAllAvailableToWorkOn(m_owner);
}
