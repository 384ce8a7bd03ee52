#include "engine/drawing/BatchShader.h"

#include <epoxy/gl.h>

#include <string>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/drawing/Batches.h"
#include "engine/drawing/Screen.h"
#include "engine/text/Numbers.h"

namespace {
// Depths go from 1, the background, down to -1. Each cover has one of its own, and shapes are halfway between
// those of the last cover before them and the next: exactly one step of 16 bits apart.
constexpr const char* k_coverVertexShader = R"(#version 300 es
layout(location = 0) in vec3 place;
uniform vec2 canvas;
void main() {
    gl_Position = vec4(place.xy / canvas * 2.0 - 1.0, 1.0 - place.z * 4.0 / 65535.0, 1);
}
)";
constexpr const char* k_coverFragmentShader = R"(#version 300 es
void main() {}
)";

constexpr const char* k_vertexShader = R"(#version 300 es
layout(location = 0) in vec4 place;
layout(location = 1) in vec4 color;
layout(location = 2) in ivec4 tint;  // and the number of covers
uniform vec2 canvas;
out vec2 at;
out vec4 tone;
flat out ivec3 change;
void main() {
    gl_Position = vec4(place.xy / canvas * 2.0 - 1.0, 1.0 - (float(tint.w) + 0.5) * 4.0 / 65535.0, 1);
    at = place.zw;
    tone = color;
    change = tint.xyz;
}
)";

// All colours are premultiplied with their alpha, so turning, greying and scaling them needs no division.
constexpr const char* k_fragmentShader = R"(
precision highp float;
precision highp int;
uniform sampler2D picture;
in vec2 at;
in vec4 tone;
flat in ivec3 change;
out vec4 result;

// Keeps the luminance, so that things which change their hue several times a second don't flash.
vec3 Turned(vec3 color, float angle) {
    const vec3 grey = vec3(0.57735027);
    vec3 turned =
        color * cos(angle) + cross(grey, color) * sin(angle) + grey * dot(grey, color) * (1.0 - cos(angle));
    return turned + dot(color - turned, vec3(0.2126, 0.7152, 0.0722));
}

void main() {
    vec4 texel = texture(picture, at, -k_sharpness);
    vec4 color = texel * tone;
    if (change.y == k_flat) {
        color = texel.a * tone;
    } else if (change != ivec3(0, 1000, 1000)) {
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

unsigned Link(const std::string& vertexShader, const std::string& fragmentShader) {
    unsigned program = glCreateProgram();
    for (unsigned shader :
         {Compile(GL_VERTEX_SHADER, vertexShader), Compile(GL_FRAGMENT_SHADER, fragmentShader)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    return program;
}

template <class T>
void Send(const std::vector<T>& corners) {
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(T)), corners.data(), GL_STREAM_DRAW);
}
}  // namespace

BatchShader::BatchShader() : m_card(Screen::CardNumber()) {
    m_program = Link(k_vertexShader, "#version 300 es\n#define k_flat " + std::to_string(Batches::k_flat) +
                                         "\n#define k_sharpness " + FixedText(Batches::k_sharpness, 1) +
                                         k_fragmentShader);
    m_canvasSize = glGetUniformLocation(m_program, "canvas");

    using Corner = Batches::Corner;
    glGenVertexArrays(1, &m_inputs);
    glBindVertexArray(m_inputs);
    glGenBuffers(1, &m_corners);
    glBindBuffer(GL_ARRAY_BUFFER, m_corners);
    auto offset = [](size_t bytes) { return reinterpret_cast<const void*>(bytes); };
    for (unsigned input : {0, 1, 2}) glEnableVertexAttribArray(input);
    glVertexAttribPointer(0, 4, GL_FLOAT, false, sizeof(Corner), offset(offsetof(Corner, pixel)));
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), offset(offsetof(Corner, color)));
    glVertexAttribIPointer(2, 4, GL_SHORT, sizeof(Corner), offset(offsetof(Corner, hue)));
    glGenBuffers(1, &m_indices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);

    m_coverProgram = Link(k_coverVertexShader, k_coverFragmentShader);
    m_coverCanvasSize = glGetUniformLocation(m_coverProgram, "canvas");
    glGenVertexArrays(1, &m_coverInputs);
    glBindVertexArray(m_coverInputs);
    glGenBuffers(1, &m_coverCorners);
    glBindBuffer(GL_ARRAY_BUFFER, m_coverCorners);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(Batches::CoverCorner), nullptr);
}

BatchShader::~BatchShader() {
    if (m_card != Screen::CardNumber()) return;
    for (unsigned program : {m_program, m_coverProgram}) glDeleteProgram(program);
    for (unsigned inputs : {m_inputs, m_coverInputs}) glDeleteVertexArrays(1, &inputs);
    for (unsigned buffer : {m_corners, m_indices, m_coverCorners}) glDeleteBuffers(1, &buffer);
}

/// Two triangles for each four corners, always the same.
void BatchShader::IndexCorners(size_t count) {
    if (count <= m_indexed) return;
    m_indexed = 2 * count;
    std::vector<uint32_t> indices;
    for (uint32_t corner = 0; corner < m_indexed; corner += 4)
        for (uint32_t each : {0, 1, 2, 0, 2, 3}) indices.push_back(corner + each);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
}

void BatchShader::DrawCovers(const Batches& frame) {
    glUseProgram(m_coverProgram);
    glUniform2f(m_coverCanvasSize, frame.canvas.x, frame.canvas.y);
    glBindVertexArray(m_coverInputs);
    glBindBuffer(GL_ARRAY_BUFFER, m_coverCorners);
    Send(frame.coverCorners);
    glColorMask(false, false, false, false);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(frame.coverCorners.size()));
    glColorMask(true, true, true, true);
}

void BatchShader::Draw(const Batches& frame) {
    if (frame.corners.empty()) return;
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);  // a card that rounds down may give a cover and its own picture the same depth
    DrawCovers(frame);
    glDepthMask(false);
    glUseProgram(m_program);
    glUniform2f(m_canvasSize, frame.canvas.x, frame.canvas.y);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(m_inputs);
    IndexCorners(frame.corners.size());
    glBindBuffer(GL_ARRAY_BUFFER, m_corners);
    Send(frame.corners);
    size_t begin = 0;
    for (const Batches::Batch& batch : frame.batches) {
        glBindTexture(GL_TEXTURE_2D, batch.texture);
        // Six indices for every four corners.
        glDrawElements(GL_TRIANGLES, GLsizei((batch.end - begin) / 4 * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(begin / 4 * 6 * sizeof(uint32_t)));
        begin = batch.end;
    }
    glDepthMask(true);  // so that it can be cleared
}
