#pragma once
#include "engine/core/Callback.h"
#include "engine/templates/Template.h"
#include "foundation/Singleton.h"

/// Shows the house's films over everything else; each scene's interface has one. Meanwhile the board gets no
/// input, and the music isn't heard.
class VideoHelper : public Singleton<VideoHelper> {
public:
    /// None while a scene is loaded.
    static Ref<VideoHelper> Ins() { return Exists() ? Instance() : nullptr; }

    /// Tells whether the film was watched to where it may be closed; false also when the scene ends before.
    void PlayVideo(Callback<void(bool isSuccess)> callback);
    void Close(bool success);
    bool IsPlaying() const { return bool(m_callback); }
    void OnDestroy() override { Close(false); }

    static void Describe(Fields<VideoHelper>& fields);

private:
    Ptr<Template> VideoObject;
    Ref<Node> m_current;
    Callback<void(bool)> m_callback;
};
