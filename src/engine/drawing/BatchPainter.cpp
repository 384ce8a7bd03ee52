#include "engine/drawing/BatchPainter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/core/Errors.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Texture.h"

namespace {
constexpr int k_units = 16;             // textures that every card can use at once
constexpr int k_cornersAtOnce = 65536;  // what two-byte indices reach
constexpr int k_mostCorners = 24;       // that one shape can have after clipping
// Pictures are drawn smaller than they are; cut paper wants its edges sharper than the card's own choice.
const std::string k_sharper = "-0.6";
constexpr float k_hueSteps = 100, k_factorSteps = 1000;

constexpr const char* k_vertexShader = R"(#version 300 es
layout(location = 0) in vec4 place;
layout(location = 1) in vec4 color;
layout(location = 2) in ivec4 tint;
uniform vec2 canvas;
out vec2 at;
out vec4 tone;
flat out ivec4 change;
void main() {
    gl_Position = vec4(place.xy / canvas * 2.0 - 1.0, 0, 1);
    at = place.zw;
    tone = color;
    change = tint;
}
)";

// Colours are multiplied by their alpha throughout, so turning, greying and scaling them needs no division.
constexpr const char* k_fragmentShader = R"(
in vec4 tone;
out vec4 result;

vec3 Turned(vec3 color, float angle) {
    const vec3 grey = vec3(0.57735027);
    return color * cos(angle) + cross(grey, color) * sin(angle) + grey * dot(grey, color) * (1.0 - cos(angle));
}

void main() {
    vec4 color = Texel() * tone;
    if (change.xyz != ivec3(0, 1000, 1000)) {
        float saturation = float(change.y) / 1000.0, value = float(change.z) / 1000.0;
        vec3 turned = Turned(color.rgb, radians(float(change.x) / 100.0));
        float light = dot(turned, vec3(0.299, 0.587, 0.114));
        vec3 changed = mix(vec3(light), turned, saturation) * value;
        // Black can't be scaled to white, so a value of 10 adds what is missing.
        changed += color.a * max(value - 1.0, 0.0) / 9.0;
        color.rgb = clamp(changed, 0.0, color.a);
    }
    result = color;
}
)";

unsigned Compile(GLenum kind, const std::string& text) {
    unsigned shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint works = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (works) return shader;
    char why[1000] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    throw Error(std::string("the shader doesn't compile: ") + why);
}

/// Shaders can't choose a texture by a number that changes, so each gets a line of its own.
std::string FragmentShader() {
    std::string text =
        "#version 300 es\nprecision highp float;\nprecision highp int;\nuniform sampler2D textures[" +
        std::to_string(k_units) +
        "];\nin vec2 at;\nflat in ivec4 change;\nvec4 Texel() {\n    switch (change.w) {\n";
    for (int unit = 0; unit < k_units; ++unit) {
        std::string number = std::to_string(unit);
        text += "        case " + number + ": return texture(textures[" + number + "], at, " + k_sharper + ");\n";
    }
    return text + "    }\n    return vec4(0);\n}\n";
}

int16_t Steps(float value, float steps) {
    return int16_t(std::clamp(value * steps, -32000.f, 32000.f));
}

Painter::Corner Between(const Painter::Corner& a, const Painter::Corner& b, float share) {
    return {a.world + (b.world - a.world) * share, a.texture + (b.texture - a.texture) * share,
            Lerp(a.color, b.color, share)};
}
}  // namespace

BatchPainter::BatchPainter() : m_screen(Canvas::ScreenNumber()) {
    m_vertices.reserve(k_cornersAtOnce);
    m_program = glCreateProgram();
    std::string fragment = FragmentShader() + k_fragmentShader;
    for (unsigned shader :
         {Compile(GL_VERTEX_SHADER, k_vertexShader), Compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(m_program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(m_program);
    glUseProgram(m_program);
    int units[k_units];
    for (int unit = 0; unit < k_units; ++unit) units[unit] = unit;
    glUniform1iv(glGetUniformLocation(m_program, "textures"), k_units, units);
    m_canvasSize = glGetUniformLocation(m_program, "canvas");

    glGenVertexArrays(1, &m_array);
    glBindVertexArray(m_array);
    glGenBuffers(1, &m_corners);
    glBindBuffer(GL_ARRAY_BUFFER, m_corners);
    auto offset = [](size_t bytes) { return reinterpret_cast<const void*>(bytes); };
    for (unsigned input : {0, 1, 2}) glEnableVertexAttribArray(input);
    glVertexAttribPointer(0, 4, GL_FLOAT, false, sizeof(Vertex), offset(offsetof(Vertex, pixel)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), offset(offsetof(Vertex, color)));
    glVertexAttribIPointer(2, 4, GL_SHORT, sizeof(Vertex), offset(offsetof(Vertex, hue)));

    // Two triangles for each four corners, always the same.
    std::vector<uint16_t> indices;
    for (int corner = 0; corner < k_cornersAtOnce; corner += 4)
        for (int each : {0, 1, 2, 0, 2, 3}) indices.push_back(uint16_t(corner + each));
    glGenBuffers(1, &m_indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 2), indices.data(), GL_STATIC_DRAW);

    Image white(1, 1);
    std::fill_n(white.Row(0), 4, 255);
    m_white = Make<Texture>(white);
}

BatchPainter::~BatchPainter() {
    if (m_screen != Canvas::ScreenNumber()) return;
    glDeleteProgram(m_program);
    glDeleteVertexArrays(1, &m_array);
    glDeleteBuffers(1, &m_corners);
    glDeleteBuffers(1, &m_indices);
}

void BatchPainter::Show(Rect world, Vector2 canvas) {
    if (canvas.x != m_canvas.x || canvas.y != m_canvas.y) Flush();
    m_canvas = canvas;
    m_view = {world.x, world.y};
    m_scale = world.height > 0 ? canvas.y / world.height : 0;
    m_isClipping = false;
}

void BatchPainter::Flush() {
    if (m_vertices.empty()) return;
    glUseProgram(m_program);
    glUniform2f(m_canvasSize, m_canvas.x, m_canvas.y);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (size_t unit = 0; unit < m_textures.size(); ++unit) {
        glActiveTexture(GL_TEXTURE0 + GLenum(unit));
        glBindTexture(GL_TEXTURE_2D, m_textures[unit]);
    }
    glBindVertexArray(m_array);
    glBindBuffer(GL_ARRAY_BUFFER, m_corners);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_vertices.size() * sizeof(Vertex)), m_vertices.data(),
                 GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, GLsizei(m_vertices.size() / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    ++m_drawCalls;
    m_vertices.clear();
    m_textures.clear();
}

int BatchPainter::UnitOf(const Texture& texture) {
    auto found = std::find(m_textures.begin(), m_textures.end(), texture.Name());
    if (found != m_textures.end()) return int(found - m_textures.begin());
    if (m_textures.size() == k_units) Flush();
    m_textures.push_back(texture.Name());
    return int(m_textures.size()) - 1;
}

void BatchPainter::Picture(const Texture& texture, Rect area, Rect place, const Matrix& matrix,
                           const Tint& tint) {
    Vector2 origin = ToPixels(matrix.Point({place.x, place.y}));
    Vector2 right = Vector2(matrix.x) * (place.width * m_scale),
            up = Vector2(matrix.y) * (place.height * m_scale);
    float left = area.x, top = area.y, far = area.x + area.width, bottom = area.y + area.height;
    Add(texture,
        {{origin, {left, bottom}, {}},
         {origin + right, {far, bottom}, {}},
         {origin + right + up, {far, top}, {}},
         {origin + up, {left, top}, {}}},
        tint);
}

void BatchPainter::Corners(const Texture& texture, const Corner (&corners)[4], const Tint& tint) {
    Corner placed[4];
    for (int i = 0; i < 4; ++i)
        placed[i] = {ToPixels(corners[i].world), corners[i].texture, corners[i].color};
    Add(texture, placed, tint);
}

void BatchPainter::Clip(const std::optional<Rect>& world) {
    m_isClipping = bool(world);
    if (!world) return;
    Vector2 corner = ToPixels({world->x, world->y});
    m_clip = {corner.x, corner.y, world->width * m_scale, world->height * m_scale};
}

const Texture& BatchPainter::White() {
    return *m_white;
}

void BatchPainter::Add(const Texture& texture, const Corner (&corners)[4], const Tint& tint) {
    Vertex common{};
    common.hue = Steps(std::remainder(tint.hue, 360.f), k_hueSteps);
    common.saturation = Steps(tint.saturation, k_factorSteps);
    common.value = Steps(tint.value, k_factorSteps);
    if (m_vertices.size() + k_mostCorners > k_cornersAtOnce) Flush();
    common.unit = int16_t(UnitOf(texture));

    if (m_isClipping) {
        Vector2 least = corners[0].world, most = least;
        for (const Corner& corner : corners) {
            least = {std::min(least.x, corner.world.x), std::min(least.y, corner.world.y)};
            most = {std::max(most.x, corner.world.x), std::max(most.y, corner.world.y)};
        }
        float right = m_clip.x + m_clip.width, top = m_clip.y + m_clip.height;
        if (most.x <= m_clip.x || most.y <= m_clip.y || least.x >= right || least.y >= top) return;
        if (least.x < m_clip.x || least.y < m_clip.y || most.x > right || most.y > top) {
            AddClipped({corners[0], corners[1], corners[2]}, common, tint.color);
            AddClipped({corners[0], corners[2], corners[3]}, common, tint.color);
            return;
        }
    }
    for (const Corner& corner : corners) AddVertex(corner, common, tint.color);
}

void BatchPainter::AddClipped(const Corner (&triangle)[3], const Vertex& common, const Color& color) {
    std::vector<Corner> shape(triangle, triangle + 3);
    // One edge of the clipping rectangle after the other cuts the shape; `inside` is the distance from the
    // edge.
    auto cut = [&](auto inside) {
        std::vector<Corner> rest;
        for (size_t i = 0; i < shape.size(); ++i) {
            const Corner &from = shape[i], &to = shape[(i + 1) % shape.size()];
            float a = inside(from.world), b = inside(to.world);
            if (a >= 0) rest.push_back(from);
            if ((a >= 0) != (b >= 0)) rest.push_back(Between(from, to, a / (a - b)));
        }
        shape.swap(rest);
    };
    cut([&](Vector2 p) { return p.x - m_clip.x; });
    cut([&](Vector2 p) { return m_clip.x + m_clip.width - p.x; });
    cut([&](Vector2 p) { return p.y - m_clip.y; });
    cut([&](Vector2 p) { return m_clip.y + m_clip.height - p.y; });
    // A fan of pieces with four corners each; the last one may repeat a corner.
    for (size_t i = 1; i + 1 < shape.size(); i += 2)
        for (size_t corner : {size_t(0), i, i + 1, std::min(i + 2, shape.size() - 1)})
            AddVertex(shape[corner], common, color);
}

void BatchPainter::AddVertex(const Corner& corner, const Vertex& common, const Color& color) {
    Vertex& vertex = m_vertices.emplace_back(common);
    vertex.pixel = corner.world;
    vertex.texture = corner.texture;
    float alpha = Clamp01(corner.color.a * color.a);
    auto byte = [](float part) { return uint8_t(part * 255 + 0.5f); };
    vertex.color[0] = byte(Clamp01(corner.color.r * color.r) * alpha);
    vertex.color[1] = byte(Clamp01(corner.color.g * color.g) * alpha);
    vertex.color[2] = byte(Clamp01(corner.color.b * color.b) * alpha);
    vertex.color[3] = byte(alpha);
}
