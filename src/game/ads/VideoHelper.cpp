#include "ads/VideoHelper.h"

#include "ads/CoolDownInfo.h"
#include "board/input/InputManager.h"
#include "engine/ui/UiIntent.h"
#include "sound/MusicManager.h"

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
    if (MusicManager::Exists()) MusicManager::Instance()->SetHushed(true);
}

void VideoHelper::Close(bool success) {
    if (!m_callback) return;
    InputManager::S().Enabled = true;
    if (MusicManager::Exists()) MusicManager::Instance()->SetHushed(false);
    Destroy(m_current);
    UiIntent::RenewAll();
    std::exchange(m_callback, {})(success);
}
