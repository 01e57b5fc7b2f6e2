/*
 * Implements the renderer interface with empty drawing and clipping calls, but keeps the state
 * that is set and hands it back unchanged, so a subclass that overrides one drawing call can read
 * the current transform from mState.
 */
#pragma once

#include "engine/scene/Renderer.h"

/// Draws nothing; tests override what they want to hear of.
class SilentRenderer : public engine::Renderer {
public:
    void setState(const State& state) override { mState = state; }
    const State& state() const override { return mState; }
    void picture(const std::shared_ptr<engine::Texture>&, const engine::Rect&,
                 const engine::Rect&) override {}
    void rectangle(const engine::Rect&, engine::Color, float) override {}
    void triangles(const std::shared_ptr<engine::Texture>&, const Corner*, int) override {}
    void pushClip(const engine::Rect&, bool) override {}
    void popClip() override {}
    void frame(engine::Node&) override {}

protected:
    State mState;
};
