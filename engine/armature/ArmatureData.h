#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace engine {

/// How a bone stands in its parent at one moment, and what it shows.
struct BonePose {
    Point place;
    float angle = 0;  // degrees, clockwise
    float scaleX = 1;
    float scaleY = 1;
    float opacity = 1;
    int display = 0;

    /// So much of the way to `next`. It turns the shorter way round, whatever full turns the angles
    /// count, and shows what it shows here.
    BonePose towards(const BonePose& next, float part) const;
};

/// Everything about a figure that its copies share: pictures, bones and movements, as read from a
/// file. It never changes, so any number of figures can play from it, each on its own.
struct ArmatureData {
    struct Picture {
        Rect part;     // pixels of the sheet, from its top-left corner
        Point corner;  // where its top-left corner lies, seen from the joint
        Size size;     // design units
    };
    /// What a bone can show. The outline lies under all pictures of its layer.
    struct Display {
        int picture = -1;
        int outline = -1;
        bool glow = false;
    };
    struct Bone {
        std::string name;
        int parent = -1;  // always before the bone itself
        std::vector<Display> displays;
    };
    struct Piece {
        int bone = 0;
        bool outline = false;
    };
    struct Event {
        int frame = 0;
        std::string text;
    };
    struct Movement {
        std::string name;
        int frames = 1;
        bool loops = false;
        double blendSeconds = 0;
        std::vector<Event> events;  // by frame

        BonePose pose(int bone, int frame) const;

    private:
        friend class ArmatureReader;
        /// One number over time; a single value when it never changes.
        struct Channel {
            int first = 0;
            bool changes = false;
        };
        static constexpr int Channels = 7;
        float value(const Channel& channel, int frame) const {
            return mValues[static_cast<std::size_t>(channel.first + (channel.changes ? frame : 0))];
        }

        std::vector<Channel> mChannels;  // seven a bone
        std::vector<float> mValues;
    };

    std::string name;
    std::string sheet;  // the path of the picture that holds all parts
    double framesPerSecond = 30;
    Size size;
    Point anchor;  // where in its box the figure stands
    std::vector<Picture> pictures;
    std::vector<Bone> bones;
    std::vector<Piece> order;  // from back to front
    std::vector<Movement> movements;

    /// -1 when there is none of that name.
    int movementIndex(std::string_view movement) const;
    int boneIndex(std::string_view bone) const;
};

/// The figures in a file's `content`; `path` tells where their pictures lie. Throws an Error that
/// names what is wrong with it.
std::vector<std::shared_ptr<const ArmatureData>> readArmatures(std::string_view content,
                                                               std::string_view path);

/// How the `ArmatureCache` reads a file, on any thread. A test may give out what it has read before.
class FigureReader {
public:
    virtual ~FigureReader() = default;
    virtual std::vector<std::shared_ptr<const ArmatureData>> read(std::string_view content,
                                                                  std::string_view path) {
        return readArmatures(content, path);
    }
};

}  // namespace engine
