#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/templates/Template.h"

ENUM(VideoEvent, MetadataReady, FinishedPlaying, Closing, Failed)
ENUM(VideoError, NoError, NoFilm)

/// Plays a film at its node. Films are templates with animations that run for a fixed time.
class VideoPlayer : public Component {
public:
    void Update() override;
    void OnDisable() override;

    void SetFilm(Ptr<Template> film, float seconds) {
        m_film = film;
        m_length = seconds;
    }
    /// From the beginning.
    void Play();
    void Close();
    double CurrentTime() const { return m_time; }
    double Duration() const { return m_instance ? m_length : 0; }  // 0 until it is known
    bool IsPlaying() const { return m_isPlaying && !IsBuffering(); }
    bool IsBuffering() const { return m_isPlaying && !m_instance; }
    VideoError LastError() const { return m_error; }
    Event<VideoEvent, VideoError>& Happened() { return m_happened; }

    static void Describe(Fields<VideoPlayer>& fields);

private:
    void Tell(VideoEvent event);

    Ptr<Template> m_film;
    float m_length = 10;  // seconds
    Ref<Node> m_instance;
    double m_time = 0;
    bool m_isPlaying = false;
    VideoError m_error = VideoError::NoError;
    Event<VideoEvent, VideoError> m_happened;
};
