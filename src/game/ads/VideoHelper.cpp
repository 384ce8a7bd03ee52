#include "ads/VideoHelper.h"

#include "ads/CoolDownInfo.h"
#include "board/input/InputManager.h"
#include "sound/MusicManager.h"

namespace {
/// None before the first piece.
Ref<Component_PlayingAudio> Music() {
    return MusicManager::Exists() ? MusicManager::Instance()->AudioPlayer() : nullptr;
}
}  // namespace

void VideoHelper::Describe(Fields<VideoHelper>& fields) {
    fields.Add<&VideoHelper::VideoObject>();
}

void VideoHelper::PlayVideo(Callback<void(bool)> callback) {
    Close(false);
    m_callback = std::move(callback);
    m_current = AddChild(GetNode(), VideoObject);
    m_current->GetComponent<CoolDownInfo>()->closeAction = {this, &VideoHelper::Close};
    InputManager::S().Enabled =
        false;  // the film's own screen still has to hear of touches, and covers all others
    if (auto music = Music()) {
        if (music->State() == AudioStateID::FadingOut) music->FadeOut(0);
        m_isMusicWaiting = music->State() != AudioStateID::Paused;
        m_isMusicHeard = music->State() == AudioStateID::FadingIn || music->Source()->Volume() > 0;
        if (m_isMusicWaiting) music->Pause(false);
    }
}

void VideoHelper::Close(bool success) {
    if (!m_callback) return;
    InputManager::S().Enabled = true;
    if (auto music = Music(); music && m_isMusicWaiting) music->UnPause(m_isMusicHeard);
    Destroy(m_current);
    std::exchange(m_callback, {})(success);
}
