#include "engine/drawing/Texture.h"

#include <epoxy/gl.h>

#include <vector>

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

Texture::Texture(int width, int height)
    : m_width(width), m_height(height), m_card(Screen::IsOpen() ? Screen::CardNumber() : 0) {
    if (!m_card) return;
    glGenTextures(1, &m_name);
    // The painter binds what it needs before it draws, so any unit will do.
    glBindTexture(GL_TEXTURE_2D, m_name);
}

Texture::Texture(Image image) : Texture(image.Width(), image.Height()) {
    if (!m_card) return;
    image.Prepare();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    int level = 0;
    auto upload = [&](const Image& copy) {
        glTexImage2D(GL_TEXTURE_2D, level++, GL_RGBA8, copy.Width(), copy.Height(), 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, copy.Row(0));
    };
    upload(image);
    for (const Image& copy : image.Copies()) upload(copy);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, level - 1);
    SetParameters(Canvas::IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
}

Shared<Texture> Texture::MakeCoverage(int width, int height) {
    auto texture = Shared<Texture>::Own(new Texture(width, height));
    if (!texture->m_card) return texture;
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
