#include "engine/drawing/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <utility>
#include <vector>

#include "engine/core/MainThread.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Screen.h"

namespace {
void SetParameters(GLint shrinking) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinking);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}
}  // namespace

Texture::Texture(int width, int height) : m_width(width), m_height(height) {}

void Texture::MakeName(unsigned card) const {
    m_card = card;
    glGenTextures(1, &m_name);
    // The painter binds its textures before drawing, so this doesn't disturb it.
    glBindTexture(GL_TEXTURE_2D, m_name);
}

Texture::Texture(Image image) : Texture(image.Width(), image.Height()) {
    CardAccess access;
    if (!access.Number() && mainthread::IsCurrent()) return;
    image.Prepare();
    if (access.Number()) {
        MakeName(access.Number());
        Send(image);
    } else {
        m_unsent = std::make_unique<Image>(std::move(image));
    }
}

void Texture::Send(const Image& image) const {
    // A picture of a single pixel has no smaller copy.
    int possible = int(std::bit_width(unsigned(std::max(m_width, m_height))));
    int levels = std::min(int(image.Copies().size()) + 1, possible);
    glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, m_width, m_height);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    for (int level = 0; level < levels; ++level) {
        const Image& copy = level ? image.Copies()[size_t(level - 1)] : image;
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, copy.Width(), copy.Height(), GL_RGBA, GL_UNSIGNED_BYTE,
                        copy.Row(0));
    }
    SetParameters(Canvas::IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
}

unsigned Texture::Name() const {
    if (m_unsent && Screen::IsOpen()) {
        MakeName(Screen::CardNumber());
        Send(*std::exchange(m_unsent, nullptr));
    }
    return m_name;
}

Shared<Texture> Texture::MakeWhite() {
    Image white(1, 1);
    std::fill_n(white.Row(0), 4, 255);
    return Make<Texture>(std::move(white));
}

Shared<Texture> Texture::MakeCoverage(int width, int height) {
    auto texture = Shared<Texture>::Own(new Texture(width, height));
    if (!Screen::IsOpen()) return texture;
    texture->MakeName(Screen::CardNumber());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    std::vector<uint8_t> nothing(size_t(width) * size_t(height));
    glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, nothing.data());
    for (GLenum part :
         {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    SetParameters(GL_LINEAR);
    return texture;
}

Texture::~Texture() {
    if (m_name && m_card == Screen::CardNumber()) glDeleteTextures(1, &m_name);
}

void Texture::Write(int x, int y, int width, int height, const void* pixels) {
    if (!m_name) return;
    glBindTexture(GL_TEXTURE_2D, m_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RED, GL_UNSIGNED_BYTE, pixels);
}
