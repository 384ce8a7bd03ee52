#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/platform/VideoPlayer.h"

class UiButton;
class UiLabel;
class UiSprite;

/// The screen of a house film: shows the remaining time, and a button to close it at the end. If the film
/// won't play, it can be closed earlier.
class CoolDownInfo : public Component {
public:
    Callback<void(bool isSuccess)> closeAction;

    void Awake() override;
    void Start() override;
    void Update() override;

    void CloseAds() { Close(true); }
    void Skip() { Close(false); }
    void SkipConfirm() { AskToSkip().Forget(); }
    void Retry();

    static void Describe(Fields<CoolDownInfo>& fields);

private:
    void Follow(VideoEvent event, VideoError error);
    Task<> Monitor();
    Task<> AskToSkip();
    void Close(bool success);

    Ref<VideoPlayer> Player;
    Ref<UiLabel> CoolDown;
    Ref<UiButton> BtnClose;
    Ref<UiSprite> CoolDownIndicator;
    Ref<Node> didNotWorkBtn;
    float CloseSeconds = 30;
    std::vector<Ptr<Template>> m_films;  // shown in turn
    float m_filmSeconds = 15;
    int m_music = -1;  // a loop of the `AudioManager`
    bool m_isAsking = false;
};
