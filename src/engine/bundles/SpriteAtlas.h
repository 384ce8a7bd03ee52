#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// An atlas file: "NAME.json" lists where each sprite is in "NAME.png" next to it. The pixels are read
/// when the atlas is bound.
class SpriteAtlas : public Object {
public:
    SpriteAtlas(std::string folder, std::string name)
        : m_folder(std::move(folder)), m_name(std::move(name)) {}

    const std::string& Name() const { return m_name; }
    /// Gives a tag's sprites, including those named later, their pictures, replacing any other atlas in
    /// place. Reads on a worker, unless they already have these pictures. If the atlas is damaged, logs one
    /// line and returns false: the sprites then keep what they had.
    Task<bool> BindTo(std::string tag);
    /// Tags last bound to this atlas lose their pictures, except those that are just getting others:
    /// otherwise the screen would be empty in between.
    void Unbind();

private:
    std::string Path() const;  // without the endings of its two files

    std::string m_folder, m_name;
};

/// Atlases are bound late: the first use of a sprite whose tag isn't bound requests its atlas.
struct AtlasRequests {
    /// Binds the tag to an atlas; can be called now, and again later.
    using Answer = Callback<void(Shared<SpriteAtlas>)>;
    /// Called once per tag; for tags that are already in use, at once, even if a previous listener, which
    /// this one replaces, has answered them.
    static void Listen(Callback<void(std::string tag, Answer answer)> listener);
    /// Binds each tag to the atlas with that name in a folder: enough for tests and tools.
    static void AnswerFrom(std::string folder);
};

/// Hooks the requests into the frame.
void RegisterBundles();
