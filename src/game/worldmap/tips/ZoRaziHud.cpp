#include "worldmap/tips/ZoRaziHud.h"

#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/AudioManager.h"
#include "ui/ModalDialogPlain.h"
#include "worldmap/tips/ZoCinematicController.h"

namespace {
constexpr float k_goalSeconds = 5;
constexpr const char* k_faces[] = {"guide/normal",  "guide/happy",     "guide/excited",
                                   "guide/worried", "guide/surprised", "guide/impressed"};
}  // namespace

void ZoRaziHud::Describe(Fields<ZoRaziHud>& fields) {
    using T = ZoRaziHud;
    fields.Add<&T::faceSprite>().Add<&T::eyelids>().Add<&T::animator>();
    fields.Add<&T::happyClips>().Add<&T::worriedClips>();
    fields.Add<&T::attentionCLips>().Add<&T::impressedClips>();
    fields.Add<&T::surprisedClips>();
    fields.Add<&T::goalBubble>().Add("goalIcon", &T::m_goalIcon).Add("goalCount", &T::m_goalCount);
    fields.Add<&T::genericBubble>().Add("icon", &T::m_icon).Add("text", &T::m_text);
    fields.Add("info", &T::m_info);
    fields.Handler<&T::OnTapGoalBubble>().Handler("OnTapRaziWorldMap", &T::HideGenericBubble);
}

void ZoRaziHud::Awake() {
    ::Show(goalBubble, false);
    ::Show(genericBubble, false);
}

// ---- His face ----

void ZoRaziHud::SetExpression(Expression expression, float chance) {
    if (!Exists() || !Instance()->GetNode()->IsActiveInTree() || Instance()->isAnimating ||
        !Globals::Chance(chance))
        return;
    if (Game::InAHomeArea() || Game::InAnEventArea()) return;
    Instance()->Show(expression).Forget();
}

namespace {
/// The player's first dragon gets the whole screen.
void TryShowFirstDragon(const DrawnObject& output) {
    if (FablecrestAppConfig::RERAR_ENABLED() && output.AsMonster() && Game::InAHomeArea() &&
        OwnedMonsterManager::GetOwnedMonstersCount() == 0 && ZoCinematicController::Exists())
        ZoCinematicController::Instance()->ShowFirstDragon(output.Position2D());
}
}  // namespace

void ZoRaziHud::ReactToMerge(const DrawnObject& output) {
    TryShowFirstDragon(output);
    using enum Expression;
    auto either = [](Expression a, Expression b) { return Globals::Chance(0.5f) ? a : b; };
    constexpr int k_notable = 4, k_great = 7;
    int level = output.Definition->ItemLevel;
    // The first thing that impresses him decides.
    if (level > k_great)
        SetExpression(Impressed);
    else if (level >= k_notable)
        SetExpression(either(Excited, Surprised), 0.5f);
    if (output.Definition->IsAMonsterDef()) SetExpression(either(Excited, Happy), 0.7f);
    if (output.ChainReactionDepth > 1) SetExpression(Excited, 0.5f);
}

void ZoRaziHud::SetSpeaking(bool isSpeaking) {
    if (Exists()) ::Show(Instance()->faceSprite, !isSpeaking);
}

void ZoRaziHud::Look(Expression expression) {
    SetSprite(faceSprite, k_faces[int(expression)]);
    ::Show(eyelids, expression == Expression::Normal);
}

Task<> ZoRaziHud::Show(Expression expression) {
    isAnimating = true;
    if (animator) animator->Trigger("Bounce");
    PlayRandomSound(expression);
    Look(expression);
    co_await Delay(Globals::Random(2, 5), GetDestroyToken());
    Look(Expression::Normal);
    isAnimating = false;
}

void ZoRaziHud::PlayRandomSound(Expression expression) {
    if (!Exists()) return;
    const ZoRaziHud& guide = *Instance();
    const std::vector<Ptr<SoundClip>>* clips[] = {nullptr,
                                                  &guide.happyClips,
                                                  &guide.attentionCLips,
                                                  &guide.worriedClips,
                                                  &guide.surprisedClips,
                                                  &guide.impressedClips};
    const auto* voice = clips[int(expression)];
    if (voice && !voice->empty())
        AudioManager::Play((*voice)[size_t(Globals::RandomInt(0, int(voice->size()) - 1))]);
}

// ---- What he says ----

namespace {
Task<> HideLater(Ref<Node> bubble, CancelToken whileShown) {
    co_await Delay(k_goalSeconds, whileShown);
    Show(bubble, false);
}
/// If a tap hides it earlier, the timer ends, too.
void ShowForAWhile(const Ref<Node>& bubble) {
    Show(bubble, true);
    if (bubble) HideLater(bubble, bubble->GetComponent<UiSprite>()->WhileOn()).Forget();
}
}  // namespace

void ZoRaziHud::ShowGoalBubble(const std::string& prefabName, int count) {
    if (!Exists() || !Instance()->GetNode()->IsActiveInTree() || Game::InAnEventArea() ||
        !MatchObjectDefinition::Find(prefabName))
        return;
    ZoRaziHud& guide = *Instance();
    ShowForAWhile(guide.goalBubble);
    if (guide.m_goalIcon) guide.m_goalIcon->ShowObject(prefabName, false);
    SetText(guide.m_goalCount, std::to_string(count));
}
/// If a film hid him, that has stopped the bubble's timer.
void ZoRaziHud::OnEnable() {
    if (goalBubble && goalBubble->IsActiveSelf()) ShowForAWhile(goalBubble);
}
void ZoRaziHud::OnTapGoalBubble() {
    ::Show(goalBubble, false);
}

void ZoRaziHud::ShowGenericBubble(const std::string& icon, const std::string& text, const std::string& info) {
    if (!GetNode()->IsActiveInTree() || Game::InAnEventArea()) return;
    ShowForAWhile(genericBubble);
    SetSprite(m_icon, icon);
    SetText(m_text, text);
    SetText(m_info, info);
    ::Show(m_info, !info.empty());
}
void ZoRaziHud::HideGenericBubble() {
    ::Show(genericBubble, false);
}
bool ZoRaziHud::IsGenericBubbleShowing() const {
    return genericBubble && genericBubble->IsActiveSelf();
}
