#pragma once
#include <string>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"

class Animator;
class DrawnObject;
class FocalObjectView;
class UiLabel;
class UiSprite;

/// The guide, who watches from a corner of the screen: his face reacts to what happens on the board, and he
/// tells players what to do.
class ZoRaziHud : public Singleton<ZoRaziHud> {
public:
    enum class Expression { Normal, Happy, Excited, Worried, Surprised, Impressed };

    /// For a few seconds, in levels outside the camp; with a chance, only that often. Needs the guide.
    static void SetExpression(Expression expression, float chance = 1);
    static void ReactToMerge(const DrawnObject& output);
    static void PlayRandomSound(Expression expression);
    /// While he speaks in a dialog, his corner is empty.
    static void SetSpeaking(bool isSpeaking);

    /// Says what wins the level, and how many are needed.
    static void ShowGoalBubble(const std::string& prefabName, int count);
    void OnTapGoalBubble();
    void ShowGenericBubble(const std::string& icon, const std::string& text, const std::string& info);
    void HideGenericBubble();
    bool IsGenericBubbleShowing() const;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { HideGenericBubble(); }
    static void Describe(Fields<ZoRaziHud>& fields);

private:
    Task<> Show(Expression expression);
    void Look(Expression expression);

    Ref<UiSprite> faceSprite;
    Ref<Node> eyelids;
    Ref<Animator> animator;
    std::vector<Ptr<SoundClip>> happyClips, worriedClips, attentionCLips, impressedClips, surprisedClips;
    Ref<Node> goalBubble, genericBubble;
    Ref<FocalObjectView> m_goalIcon;
    Ref<UiSprite> m_icon;
    Ref<UiLabel> m_goalCount, m_text, m_info;
    bool isAnimating = false;
};
