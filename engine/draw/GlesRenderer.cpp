#include "engine/draw/GlesRenderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cstddef>
#include <future>
#include <map>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/ShaderCache.h"
#include "engine/scene/Director.h"

namespace engine {

namespace {

constexpr const char* UsualVertex = R"(
attribute vec2 place;
attribute vec2 pixel;
attribute vec4 tint;
uniform vec4 projection;
varying vec2 at;
varying vec4 colour;
void main() {
    gl_Position = vec4(place * projection.xy + projection.zw, 0.0, 1.0);
    at = pixel;
    colour = tint;
}
)";
// Medium precision cannot tell the pixels of a landscape apart, and software draws slower with it.
constexpr const char* UsualFragment = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
uniform sampler2D picture;
varying vec2 at;
varying vec4 colour;
void main() { gl_FragColor = texture2D(picture, at) * colour; }
)";

enum Attribute : GLuint { PlaceAttribute, PixelAttribute, TintAttribute };

struct CardTexture {
    GLuint id = 0;
    std::weak_ptr<void> context;
    ~CardTexture() {
        if (!context.expired()) glDeleteTextures(1, &id);
    }
};

/// Half of each channel, in the order the card wants: red in the highest bits.
std::vector<std::uint16_t> in4444(const std::vector<std::uint8_t>& bytes) {
    std::vector<std::uint16_t> packed(bytes.size() / 4);
    const auto nibble = [](std::uint8_t channel) { return (channel * 15 + 127) / 255; };
    for (std::size_t i = 0; i < packed.size(); ++i) {
        const std::uint8_t* p = bytes.data() + i * 4;
        packed[i] = static_cast<std::uint16_t>(nibble(p[0]) << 12 | nibble(p[1]) << 8 |
                                               nibble(p[2]) << 4 | nibble(p[3]));
    }
    return packed;
}

void send(const Sheet& sheet, int x, int y, const Pixels& pixels) {
    const bool full = sheet.format == TextureFormat::Rgba8888;
    const auto packed = full ? std::vector<std::uint16_t>() : in4444(pixels.bytes);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, pixels.width, pixels.height, GL_RGBA,
                    full ? GL_UNSIGNED_BYTE : GL_UNSIGNED_SHORT_4_4_4_4,
                    full ? static_cast<const void*>(pixels.bytes.data()) : packed.data());
}

/// Of the texture that is bound.
void setFiltered(bool isFiltered) {
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, isFiltered ? GL_LINEAR : GL_NEAREST);
}

/// The same picture with its outermost pixels repeated round it.
Pixels withBorder(const Pixels& inner) {
    Pixels outer = Pixels::transparent(inner.width + 2, inner.height + 2);
    for (int y = 0; y < outer.height; ++y) {
        const int fromY = std::clamp(y - 1, 0, inner.height - 1);
        const std::uint8_t* from = inner.bytes.data() + std::size_t{4} * fromY * inner.width;
        std::uint8_t* to = outer.bytes.data() + std::size_t{4} * y * outer.width;
        std::copy_n(from, 4, to);
        std::copy_n(from, 4 * inner.width, to + 4);
        std::copy_n(from + 4 * (inner.width - 1), 4, to + 4 * (inner.width + 1));
    }
    return outer;
}

/// A large file that nobody has read ahead, or it would have its patches.
bool isSlowToRead(const Texture& texture) {
    constexpr float LeastPixels = 256 * 256;
    const Size size = texture.size();
    return !texture.file().empty() && !texture.patches() && size.width * size.height >= LeastPixels;
}

GLuint compile(const std::string& name, GLenum kind, const std::string& text) {
    const GLuint shader = glCreateShader(kind);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        std::array<char, 1024> why{};
        glGetShaderInfoLog(shader, why.size(), nullptr, why.data());
        log::complain("broken shader " + name + ": " + why.data());
    }
    return shader;
}

/// The largest area of the design's shape in the middle of the window.
struct Area {
    int x, y, width, height;
};
Area areaIn(int width, int height) {
    constexpr Size design = Director::DesignSize;
    const float scale = std::min(width / design.width, height / design.height);
    const int w = static_cast<int>(design.width * scale + 0.5f);
    const int h = static_cast<int>(design.height * scale + 0.5f);
    return {(width - w) / 2, (height - h) / 2, w, h};
}

}  // namespace

GlesRenderer::GlesRenderer() {
    glGenBuffers(1, &mVertexBuffer);
    glGenBuffers(1, &mIndexBuffer);
    mPrograms.push_back(build("usual", UsualVertex, UsualFragment));
}

GlesRenderer::~GlesRenderer() {
    glDeleteBuffers(1, &mVertexBuffer);
    glDeleteBuffers(1, &mIndexBuffer);
    for (const Program& program : mPrograms) glDeleteProgram(program.id);
}

void GlesRenderer::setWindowSize(int width, int height) {
    mResized |= width != mWidth || height != mHeight;
    mWidth = width;
    mHeight = height;
}

GlesRenderer::Program GlesRenderer::build(const std::string& name, const std::string& vertex,
                                          const std::string& fragment) {
    Program program{glCreateProgram(), -1};
    for (const GLuint shader :
         {compile(name, GL_VERTEX_SHADER, vertex), compile(name, GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program.id, shader);
        glDeleteShader(shader);
    }
    glBindAttribLocation(program.id, PlaceAttribute, "place");
    glBindAttribLocation(program.id, PixelAttribute, "pixel");
    glBindAttribLocation(program.id, TintAttribute, "tint");
    glLinkProgram(program.id);
    GLint good = 0;
    glGetProgramiv(program.id, GL_LINK_STATUS, &good);
    if (!good) {
        log::complain("shader can't be linked: " + name);
        glDeleteProgram(program.id);
        return {};
    }
    program.projection = glGetUniformLocation(program.id, "projection");
    return program;
}

const GlesRenderer::Program& GlesRenderer::program(int shader) {
    while (static_cast<int>(mPrograms.size()) <= shader) {
        const auto& source = the<ShaderCache>().source(static_cast<int>(mPrograms.size()));
        mPrograms.push_back(build(source.name, source.vertex, source.fragment));
    }
    return mPrograms[shader].id != 0 ? mPrograms[shader] : mPrograms.front();
}

void GlesRenderer::upload(Texture& texture) {
    const auto& place = *static_cast<const Sheets::Place*>(texture.onCard.get());
    Sheet& sheet = *place.sheet;
    bind(sheet);
    if (sheet.shared)
        send(sheet, place.area.x - 1, place.area.y - 1, withBorder(texture.pixels()));
    else
        texture.forEachBand([&](int top, const Pixels& band) { send(sheet, 0, top, band); });
    texture.releasePixels();
}

// The frame waits for its pictures, so the slow ones are read side by side, and sent last.
void GlesRenderer::uploadChanged() {
    constexpr std::size_t MostReadings = 6;
    std::map<Texture*, std::future<void>> readings;
    for (const auto& texture : sheets().changed()) {
        if (readings.size() < MostReadings && isSlowToRead(*texture))
            readings[texture.get()] =
                std::async(std::launch::async, [texture = texture.get()] { texture->pixels(); });
    }
    for (const auto& texture : sheets().changed()) {
        if (!readings.contains(texture.get())) upload(*texture);
    }
    for (auto& [texture, reading] : readings) {
        reading.get();
        upload(*texture);
    }
}

void GlesRenderer::bind(Sheet& sheet) {
    if (sheet.onCard) {
        glBindTexture(GL_TEXTURE_2D, static_cast<const CardTexture*>(sheet.onCard.get())->id);
        return;
    }
    const auto texture = std::make_shared<CardTexture>();
    texture->context = mContext;
    glGenTextures(1, &texture->id);
    glBindTexture(GL_TEXTURE_2D, texture->id);
    sheet.onCard = texture;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    const bool full = sheet.format == TextureFormat::Rgba8888;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, sheet.width, sheet.height, 0, GL_RGBA,
                 full ? GL_UNSIGNED_BYTE : GL_UNSIGNED_SHORT_4_4_4_4, nullptr);
    if (sheet.shared) send(sheet, 0, 0, {4, 4, std::vector<std::uint8_t>(64, 255)});
}

void GlesRenderer::paint() {
    mPainted = hasChanged() || mResized;
    if (!mPainted) return;
    mResized = false;
    uploadChanged();
    drawFrame();
}

void GlesRenderer::drawFrame() {
    const auto& [vertices, indices, batches] = collected();
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    if (batches.empty()) return;

    const Area area = areaIn(mWidth, mHeight);
    glViewport(area.x, area.y, area.width, area.height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(area.x, area.y, area.width, area.height);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindBuffer(GL_ARRAY_BUFFER, mVertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)),
                 vertices.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mIndexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                 static_cast<GLsizeiptr>(indices.size() * sizeof(std::uint16_t)), indices.data(),
                 GL_STREAM_DRAW);
    for (const GLuint attribute : {PlaceAttribute, PixelAttribute, TintAttribute})
        glEnableVertexAttribArray(attribute);

    const auto pointAt = [](GLuint attribute, GLint size, GLenum type, std::size_t offset) {
        glVertexAttribPointer(attribute, size, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    const Program* used = nullptr;
    std::int64_t base = -1;
    for (const Batch& batch : batches) {
        if (batch.base != base) {
            base = batch.base;
            const std::size_t start = batch.base * sizeof(Vertex);
            pointAt(PlaceAttribute, 2, GL_FLOAT, start + offsetof(Vertex, place));
            pointAt(PixelAttribute, 2, GL_FLOAT, start + offsetof(Vertex, texture));
            pointAt(TintAttribute, 4, GL_UNSIGNED_BYTE, start + offsetof(Vertex, r));
        }
        if (const Program& wanted = program(batch.shader); &wanted != used) {
            used = &wanted;
            glUseProgram(wanted.id);
            constexpr Size design = Director::DesignSize;
            glUniform4f(wanted.projection, 2 / design.width, 2 / design.height, -1, -1);
        }
        if (batch.shortcuts.isSolid) {
            glDisable(GL_BLEND);
        } else {
            glEnable(GL_BLEND);
        }
        bind(*batch.sheet);
        setFiltered(!batch.shortcuts.isUnscaled || area.width != Director::DesignSize.width);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.count), GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(batch.first * sizeof(std::uint16_t)));
    }
}

Pixels GlesRenderer::lastFrame() {
    // The window may have handed its picture to the screen already, so it is drawn once more.
    drawFrame();
    const Area area = areaIn(mWidth, mHeight);
    Pixels read = Pixels::transparent(area.width, area.height);
    const std::size_t row = std::size_t{4} * area.width;
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE,
                 read.bytes.data());
    Pixels upright = read;
    for (int y = 0; y < area.height; ++y)
        std::copy_n(read.bytes.data() + (area.height - 1 - y) * row, row,
                    upright.bytes.data() + y * row);
    // What is seen is opaque, whatever the blending left in the alpha channel.
    for (std::size_t i = 3; i < upright.bytes.size(); i += 4) upright.bytes[i] = 255;
    return upright;
}

}  // namespace engine
