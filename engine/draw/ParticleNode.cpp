#include "engine/draw/ParticleNode.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/Log.h"
#include "engine/base/Parsing.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/draw/Parallax.h"
#include "engine/draw/TextureCache.h"
#include "engine/file/Files.h"

namespace engine {

struct ParticleStyle {
    std::shared_ptr<Texture> texture;
    float rate = 0;
    int most = 0;
    float seconds = 0;
    Point life, area, angle, speed, gravity, size, endSize, spin;
    Color color, endColor;
    float opacity = 1, endOpacity = 1;
    Blend blend = Blend::Normal;
    ParticleNode::PositionKind kind = ParticleNode::PositionKind::Free;
};

namespace {

/// One for all, so that no two fires flicker alike.
struct ParticleChance : Random {};

/// More than this many at once nobody can tell apart, and a phone can't draw them.
constexpr int MostParticles = 2000;
constexpr float Radians = std::numbers::pi_v<float> / 180;

/// Both bounds, or one number for both.
Point bounds(const Value& value, Point otherwise) {
    if (value.isNothing()) return otherwise;
    if (!value.isTable()) {
        const auto both = static_cast<float>(value.number());
        return {both, both};
    }
    return {static_cast<float>(value[1].number()), static_cast<float>(value[2].number())};
}

std::shared_ptr<const ParticleStyle> readStyle(const std::string& path) {
    auto style = std::make_shared<ParticleStyle>();
    const auto read = readJson(the<Files>().read(path));
    if (!read || !read->isTable()) {
        if (the<Files>().fallBack(path)) return readStyle(path);
        log::complain("no such particles, or broken ones: " + path);
        return style;
    }
    const Value& data = *read;
    style->texture = the<TextureCache>().get(data["texture"].text());
    style->rate = static_cast<float>(std::clamp(data["rate"].number(20), 0.0, 1e5));
    style->most =
        static_cast<int>(std::clamp<std::int64_t>(data["most"].whole(200), 0, MostParticles));
    style->seconds = static_cast<float>(data["seconds"].number());
    style->life = bounds(data["life"], {1, 1});
    style->area = bounds(data["area"], {});
    style->angle = bounds(data["angle"], {0, 360});
    style->speed = bounds(data["speed"], {});
    style->gravity = bounds(data["gravity"], {});
    style->size = bounds(data["size"], {16, 16});
    style->endSize = bounds(data["endSize"], {-1, -1});
    style->spin = bounds(data["spin"], {});
    style->color = colorOf(data["color"].text()).value_or(Color{});
    style->endColor = colorOf(data["endColor"].text()).value_or(style->color);
    style->opacity = static_cast<float>(data["opacity"].number(255) / 255);
    style->endOpacity = static_cast<float>(data["endOpacity"].number(0) / 255);
    if (data["blend"].text() == "additive") style->blend = Blend::Additive;
    if (data["position"].text() == "grouped") style->kind = ParticleNode::PositionKind::Grouped;
    return style;
}

float mix(float from, float to, float part) {
    return from + (to - from) * part;
}

Color mix(Color from, Color to, float part) {
    const auto channel = [part](float one, float other) {
        return static_cast<std::uint8_t>(std::lround(mix(one, other, part)));
    };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b)};
}

}  // namespace

ParticleNode::ParticleNode(const std::string& path) : mStyle(readStyle(path)), mKind(mStyle->kind) {
    mParticles.reserve(mStyle->most);
}

ParticleNode::~ParticleNode() = default;

float ParticleNode::within(Point bounds) {
    return mix(bounds.x, bounds.y, static_cast<float>(the<ParticleChance>().real()));
}

Transform ParticleNode::toGround() const {
    const Node* ground = this;
    while (ground->parent() != nullptr &&
           dynamic_cast<const Parallax*>(ground->parent()) == nullptr)
        ground = ground->parent();
    return ground->worldTransform().inverse() * worldTransform();
}

void ParticleNode::add(const Transform& start) {
    const ParticleStyle& style = *mStyle;
    const Point inside = {within({-style.area.x / 2, style.area.x / 2}),
                          within({-style.area.y / 2, style.area.y / 2})};
    const float angle = within(style.angle) * Radians;
    const float speed = within(style.speed);
    const Point end = inside + Point{std::sin(angle), std::cos(angle)} * speed;
    const float size = within(style.size);
    const float endSize = within(style.endSize);
    const Point place = start.apply(inside);
    mParticles.push_back({place, start.apply(end) - place, 0, within(style.life), size,
                          endSize < 0 ? size : endSize, 0, within(style.spin)});
}

void ParticleNode::advance(double seconds) {
    const auto passed = static_cast<float>(seconds);
    for (Particle& particle : mParticles) {
        particle.age += passed;
        particle.speed += mStyle->gravity * passed;
        particle.place += particle.speed * passed;
        particle.angle += particle.spin * passed;
    }
    std::erase_if(mParticles,
                  [](const Particle& particle) { return !(particle.age < particle.life); });

    mSeconds += passed;
    if (mStyle->seconds > 0 && mSeconds > mStyle->seconds) return;
    mOwed = std::min(mOwed + mStyle->rate * passed, static_cast<float>(mStyle->most));
    if (mOwed < 1) return;
    const Transform start = mKind == PositionKind::Free ? toGround() : Transform{};
    for (; mOwed >= 1; mOwed -= 1)
        if (count() < mStyle->most) add(start);
}

void ParticleNode::draw(Renderer& renderer) {
    if (mParticles.empty() || !mStyle->texture) return;
    const Renderer::State own = renderer.state();
    const Transform fromGround = mKind == PositionKind::Free ? toGround().inverse() : Transform{};
    const Size picture = mStyle->texture->size();
    Renderer::State state = own;
    state.blend = mStyle->blend;
    for (const Particle& particle : mParticles) {
        const float part = particle.age / particle.life;
        const Point place = fromGround.apply(particle.place);
        const float sine = std::sin(particle.angle * Radians);
        const float cosine = std::cos(particle.angle * Radians);
        state.transform = own.transform * Transform{cosine, -sine, sine, cosine, place.x, place.y};
        state.opacity = own.opacity * mix(mStyle->opacity, mStyle->endOpacity, part);
        state.color = own.color * mix(mStyle->color, mStyle->endColor, part);
        renderer.setState(state);
        const float size = mix(particle.size, particle.endSize, part);
        renderer.picture(mStyle->texture, {0, 0, picture.width, picture.height},
                         {-size / 2, -size / 2, size, size});
    }
    renderer.setState(own);
}

}  // namespace engine
