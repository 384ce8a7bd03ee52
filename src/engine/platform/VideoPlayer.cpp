#include "engine/platform/VideoPlayer.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/core/Time.h"

void VideoPlayer::Play() {
    Destroy(m_instance);
    m_instance = nullptr;
    m_time = 0;
    m_error = VideoError::NoError;
    m_isPlaying = true;
}

void VideoPlayer::Close() {
    if (!m_isPlaying && !m_instance) return;
    Destroy(m_instance);
    m_instance = nullptr;
    m_isPlaying = false;
    Tell(VideoEvent::Closing);
}

void VideoPlayer::OnDisable() {
    Close();
}

void VideoPlayer::Update() {
    if (!m_isPlaying) return;
    if (!m_instance) {
        m_instance = m_film ? AddChild(GetNode(), m_film) : nullptr;
        if (m_instance) return Tell(VideoEvent::MetadataReady);
        m_isPlaying = false;
        m_error = VideoError::NoFilm;
        return Tell(VideoEvent::Failed);
    }
    m_time = std::min(m_time + Time::UnscaledDelta(), double(m_length));
    if (m_time < m_length) return;
    m_isPlaying = false;  // its last picture stays visible
    Tell(VideoEvent::FinishedPlaying);
}

void VideoPlayer::Tell(VideoEvent event) {
    m_happened.CallEach("an event of a video", event, m_error);
}

void VideoPlayer::Describe(Fields<VideoPlayer>& fields) {
    fields.Add("film", &VideoPlayer::m_film).Add("length", &VideoPlayer::m_length);
}
