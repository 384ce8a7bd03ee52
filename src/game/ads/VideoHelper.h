#pragma once
#include "engine/core/Callback.h"
#include "engine/templates/Template.h"
#include "foundation/Singleton.h"

/// Shows the house's films over everything else; each scene's interface has one. The board then gets no
/// input, and the music is muted.
class VideoHelper : public Singleton<VideoHelper> {
public:
    /// None while a scene is loaded.
    static Ref<VideoHelper> Ins() { return Exists() ? Instance() : nullptr; }

    /// Reports whether the film was watched until it can be closed; also false if the scene ends first.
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
