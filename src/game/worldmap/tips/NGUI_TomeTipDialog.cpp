#include "worldmap/tips/NGUI_TomeTipDialog.h"

#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "engine/input/Input.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoRaziHud.h"

void NGUI_TomeTipDialog::Describe(Fields<NGUI_TomeTipDialog>& fields) {
    using T = NGUI_TomeTipDialog;
    fields.Require("Transition", &T::m_transition).Add("Speaker", &T::m_speaker);
    fields.Add("FocalObject", &T::m_focalObject).Add("Name", &T::m_name).Add("Header", &T::m_header);
    fields.Add("WideText", &T::m_wideText).Add("NarrowText", &T::m_narrowText);
    fields.Add("PageCount", &T::m_pageCount).Add("Next", &T::m_next).Add("Done", &T::m_done);
    fields.Add("Previous", &T::m_previous).Add("Everywhere", &T::m_everywhere);
    fields.Handler<&T::Tapped>().Handler<&T::PreviousTapped>();
}

namespace {
/// The arrows that invite a first tap.
void ShowTapArrows(bool areShown) {
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object) Show(object->m_tapArrow, areShown);
}
}  // namespace

void NGUI_TomeTipDialog::Awake() {
    InputManager::S().OnBoardPressed.Add({this, [this] { StopLevel(false); }});
}

void NGUI_TomeTipDialog::Open(Ptr<TomeTip> tip) {
    m_currentTomeTip = tip;
    m_transition->Show(false);
    Component_ObjectInfoBar::MakeRoomForOthers();
    SetData();
    UiIntent::RenewUnasked(*m_transition->GetNode(), PopupManager::k_secondsToNotice);
}
void NGUI_TomeTipDialog::Close() {
    if (!m_currentTomeTip) return;
    m_currentTomeTip = nullptr;
    StopLevel(false);
    if (m_transition) m_transition->Hide();
    ZoRaziHud::SetSpeaking(false);
    Component_ObjectInfoBar::MakeRoomForOthers();
    ShowTapArrows(true);
}

void NGUI_TomeTipDialog::StopLevel(bool on) {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (!level || level->ActivePausers.Contains(this) == on) return;
    on ? level->ActivePausers.Add(this) : void(level->ActivePausers.Remove(this));
}

std::string NGUI_TomeTipDialog::ShownTip() const {
    return m_currentTomeTip ? m_currentTomeTip->ID : "";
}

void NGUI_TomeTipDialog::SetData() {
    const TomeTip& tip = *m_currentTomeTip;
    const TomeTipStep& page = tip.CurrentStep();
    bool hasFocalObject = !page.focalObject.empty(), isLast = tip.PageNumber() == tip.Steps.Count();
    StopLevel(!isLast || !InputManager::IsBoardPressed());  // earlier pages block all touches
    if (m_speaker) m_speaker->ShowObject(page.speaker, false);
    if (m_focalObject) m_focalObject->ShowObject(page.focalObject, false);
    Ptr<MatchObjectDefinition> kind =
        hasFocalObject ? MatchObjectDefinition::Find(page.focalObject) : nullptr;
    // Makes it look towards the text.
    if (m_focalObject) m_focalObject->SetMirrored(kind && kind->IsABeing());
    SetText(m_name, kind ? kind->Name() : "");
    SetText(m_header, tip.Header());
    SetText(m_wideText, hasFocalObject ? "" : page.Text());
    SetText(m_narrowText, hasFocalObject ? page.Text() : "");
    SetText(m_pageCount, tip.Steps.Count() > 1
                             ? std::to_string(tip.PageNumber()) + "/" + std::to_string(tip.Steps.Count())
                             : "");
    Show(m_previous, tip.PageNumber() > 1);
    Show(m_next, !isLast);
    Show(m_done, isLast);
    Show(m_everywhere, !isLast);
    ZoRaziHud::SetSpeaking(page.speaker == "Dragon_RAZI_Dialog");
    UiIntent::RenewUnasked(*m_transition->GetNode(), 0);
    Tween::PunchScale(m_transition->GetNode(), "Punch TomeTip", 1, 0.025f);
    BouncingArrow::Enable(page.ArrowID);
    // They would distract from what the guide is talking about.
    ShowTapArrows(page.ArrowID == HelpArrowTypeID::TomeTipPointer);
}

void NGUI_TomeTipDialog::Update() {
    if (!m_currentTomeTip || m_currentTomeTip->PageNumber() < m_currentTomeTip->Steps.Count()) return;
    if (PopupManager::GetCurrentTransition()) return;  // it covers the tip
    bool isPressed = Input::WentDown("MainAction");
    for (const Touch& touch : Input::Touches()) isPressed |= touch.phase == TouchPhase::Began;
    if (!isPressed || !UiIntent::IsHeard(*m_transition->GetNode())) return;
    Ref<Node> pressed = UiEvents::PressedNode();
    if (!pressed || !pressed->IsBelow(GetNode())) Tapped();
}

void NGUI_TomeTipDialog::Tapped() {
    if (!m_currentTomeTip) return;  // a second tap while it is closing
    TomeTip& tip = *m_currentTomeTip;
    tip.Advance();
    if (!tip.DialogComplete) return SetData();
    Close();
    tip.TomeTipFinishedShowing();
}
void NGUI_TomeTipDialog::PreviousTapped() {
    if (!m_currentTomeTip) return;
    m_currentTomeTip->GoBackOnePage();
    SetData();
}
