#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// An atlas file: "NAME.json" says where each sprite lies in "NAME.png" beside it. The pixels are read when
/// the atlas is bound.
class SpriteAtlas : public Object {
public:
    SpriteAtlas(std::string folder, std::string name)
        : m_folder(std::move(folder)), m_name(std::move(name)) {}

    const std::string& Name() const { return m_name; }
    /// Gives the sprites of a tag, those named now and later, their pictures; over another atlas in place.
    /// Reads on a worker. False, with one line in the log, when the atlas is damaged: the sprites then keep
    /// what they had.
    Task<bool> BindTo(std::string tag);
    /// The tags that were bound last from this atlas lose their pictures, but for those that get others just
    /// now: the screen would be empty meanwhile.
    void Unbind();

private:
    std::string m_folder, m_name;
};

/// Atlases bind late: the first use of a sprite whose tag is not bound asks for its atlas.
struct AtlasRequests {
    /// Binds the tag to an atlas, now or again later.
    using Answer = Callback<void(Shared<SpriteAtlas>)>;
    /// One call for each tag; those that were used before come at once, also when another listener, which
    /// this one replaces, has answered them.
    static void Listen(Callback<void(std::string tag, Answer answer)> listener);
    /// Binds each tag to the atlas of its name in a folder: enough for tests and tools.
    static void AnswerFrom(std::string folder);
};

/// Hooks the requests into the frame.
void RegisterBundles();
