#pragma once

#include <string>
#include <vector>

#include "engine/draw/BatchRenderer.h"

namespace engine {

struct Pixels;

/// Paints with OpenGL ES 2 into the context that is current on this thread. The design area keeps
/// its shape and is as large as fits; the rest is a black border.
class GlesRenderer : public BatchRenderer {
public:
    GlesRenderer();
    ~GlesRenderer() override;

    /// The window's size in its own pixels.
    void setWindowSize(int width, int height);
    /// False when the last frame looked like the one before, and the window shows it already.
    bool hasPainted() const { return mPainted; }
    Pixels lastFrame();

protected:
    void paint() override;

private:
    struct Program {
        unsigned id = 0;
        int projection = -1;
    };
    static Program build(const std::string& name, const std::string& vertex,
                         const std::string& fragment);
    const Program& program(int shader);
    void upload(Texture& texture);
    void uploadChanged();
    /// Makes the sheet's texture the current one; creates it at the first time.
    void bind(Sheet& sheet);
    void drawFrame();

    /// Ends with the graphics context; textures that end later have nothing to free.
    std::shared_ptr<void> mContext = std::make_shared<char>();
    std::vector<Program> mPrograms;
    unsigned mVertexBuffer = 0;
    unsigned mIndexBuffer = 0;
    int mWidth = 0;
    int mHeight = 0;
    bool mResized = true;
    bool mPainted = false;
};

}  // namespace engine
