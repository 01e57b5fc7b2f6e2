/*
 * Turns the text of a figure file into `ArmatureData` and works out bone poses from it.
 * `readArmatures` parses the text and gives each figure a reader of its own; a fault in one figure
 * throws and gives up the whole file. A reader goes from pictures to bones to movements, since the
 * later parts are checked against the earlier ones. The numbers of a movement lie in one flat
 * list, and its channels say where each run begins, in the fixed order that `pose` counts on.
 */
#include "engine/armature/ArmatureData.h"

#include <charconv>
#include <cmath>

#include "engine/base/Errors.h"
#include "engine/data/Json.h"

namespace engine {

BonePose BonePose::towards(const BonePose& next, float part) const {
    const auto between = [part](float here, float there) { return here + (there - here) * part; };
    return {{between(place.x, next.place.x), between(place.y, next.place.y)},
            angle + std::remainder(next.angle - angle, 360.0f) * part,
            between(scaleX, next.scaleX),
            between(scaleY, next.scaleY),
            between(opacity, next.opacity),
            display};
}

// Bone 2 begins at channel 14. Nothing is checked here: `bone` has to be one of the figure's and
// `frame` between 0 and `frames` - 1.
BonePose ArmatureData::Movement::pose(int bone, int frame) const {
    const Channel* channels = &mChannels[static_cast<std::size_t>(bone * Channels)];
    const auto at = [&](int channel) { return value(channels[channel], frame); };
    return {{at(0), at(1)}, at(2), at(3), at(4), at(5), static_cast<int>(at(6))};
}

namespace {

// The first of several with the same name wins.
template <class List>
int indexByName(const List& list, std::string_view name) {
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (list[i].name == name) return static_cast<int>(i);
    }
    return -1;
}

}  // namespace

int ArmatureData::movementIndex(std::string_view name) const {
    return indexByName(movements, name);
}
int ArmatureData::boneIndex(std::string_view name) const {
    return indexByName(bones, name);
}

/// Reads one figure. Everything that is used as an index later is checked here, once.
class ArmatureReader {
public:
    ArmatureReader(const Value& source, std::string_view path) : mSource(source) {
        mData.name = source["name"].text();
        check(!mData.name.empty(), "a figure without a name");
        // Keeps the folder of the file: "figures/hero.json" gives "figures/". Without a slash
        // `rfind` gives `npos`, and adding 1 wraps to 0, so the folder is empty.
        mData.sheet = std::string(path.substr(0, path.rfind('/') + 1)) + source["picture"].text();
        mData.framesPerSecond = within(source["rate"], 1, 120, "rate");
        mData.size = {real(source["size"][1]), real(source["size"][2])};
        mData.anchor = {real(source["anchor"][1]), real(source["anchor"][2])};
    }

    // Works once for a reader, as the data is moved out at the end. Pictures come before bones
    // because displays name pictures by index; bones come before the order and the movements,
    // which both need their number.
    std::shared_ptr<const ArmatureData> read() {
        for (const auto& [key, picture] : mSource["pictures"].entries()) readPicture(picture);
        for (const auto& [key, bone] : mSource["bones"].entries()) readBone(bone);
        check(!mData.bones.empty(), "a figure without bones");
        for (const auto& [key, piece] : mSource["order"].entries()) {
            // A 0 in second place marks the outline of the bone, another number its picture.
            mData.order.push_back(
                {index(piece[1], mData.bones.size(), "order"), piece[2].whole() == 0});
        }
        for (const auto& [key, movement] : mSource["movements"].entries()) readMovement(movement);
        check(!mData.movements.empty(), "a figure without movements");
        return std::make_shared<const ArmatureData>(std::move(mData));
    }

private:
    static float real(const Value& value) {
        const double number = value.number();
        // Also refuses NaN, for which each comparison is false.
        check(std::abs(number) < 1e6, "a number out of range");
        return static_cast<float>(number);
    }
    static double within(const Value& value, double low, double high, const char* what) {
        const double number = value.number();
        check(number >= low && number <= high, std::string(what) + " out of range");
        return number;
    }
    static int index(const Value& value, std::size_t count, const char* what) {
        const std::int64_t number = value.whole(-1);
        // Compared in 64 bits before it is narrowed, so that a huge number cannot wrap round into
        // the range.
        check(number >= 0 && number < static_cast<std::int64_t>(count),
              std::string(what) + " out of range");
        return static_cast<int>(number);
    }

    void readPicture(const Value& source) {
        const Value& part = source["part"];
        const auto scale = static_cast<float>(within(source["scale"], 0.01, 100, "scale"));
        const Rect box{real(part[1]), real(part[2]), real(part[3]), real(part[4])};
        // The scale is pixels per design unit: a part 100 pixels wide at scale 2 is 50 units wide.
        // Its lower limit keeps the division away from zero.
        mData.pictures.push_back({box,
                                  {real(source["at"][1]), real(source["at"][2])},
                                  {box.width / scale, box.height / scale}});
    }

    void readBone(const Value& source) {
        ArmatureData::Bone bone;
        bone.name = source["name"].text();
        // A parent is checked against the bones read so far, so bone 3 can hang on 0, 1 or 2 only.
        // That rules out circles and lets one pass from first to last meet each parent before its
        // children. A negative number means no parent.
        if (source["parent"].whole(-1) >= 0)
            bone.parent = index(source["parent"], mData.bones.size(), "parent");
        for (const auto& [key, display] : source["displays"].entries()) {
            ArmatureData::Display shown;
            shown.picture = index(display["picture"], mData.pictures.size(), "picture");
            // The outline may be left out and stays -1; the picture may not.
            if (!display["outline"].isNothing()) {
                shown.outline = index(display["outline"], mData.pictures.size(), "outline");
            }
            shown.glow = display["glow"].flag();
            bone.displays.push_back(shown);
        }
        mData.bones.push_back(std::move(bone));
    }

    void readMovement(const Value& source) {
        ArmatureData::Movement movement;
        movement.name = source["name"].text();
        movement.frames = static_cast<int>(within(source["frames"], 1, 10000, "frames"));
        movement.loops = source["loop"].flag();
        movement.blendSeconds = within(source["blend"], 0, 10, "blend");
        for (const auto& [key, event] : source["events"].entries()) {
            const int frame =
                index(event["frame"], static_cast<std::size_t>(movement.frames), "event");
            // Events on the same frame are allowed and keep the order of the file.
            check(movement.events.empty() || movement.events.back().frame <= frame,
                  "events out of order");
            movement.events.push_back({frame, event["text"].text()});
        }
        // Goes by the figure's bones and not by the tracks, so that each bone gets its channels.
        // Tracks are counted from 1, bones from 0.
        for (std::size_t bone = 0; bone < mData.bones.size(); ++bone) {
            const Value& track = source["bones"][bone + 1];
            // These seven calls have to keep the order in which `pose` reads the channels, and
            // their number has to match `Channels`. An empty text gives the standard: 1 for scales
            // and opacity, 0 for the rest.
            readChannel(movement, track["x"], 0);
            readChannel(movement, track["y"], 0);
            readChannel(movement, track["a"], 0);
            readChannel(movement, track["sx"], 1);
            readChannel(movement, track["sy"], 1);
            readChannel(movement, track["o"], 1);
            readChannel(movement, track["v"], 0);
        }
        mData.movements.push_back(std::move(movement));
    }

    /// Numbers with blanks between them: one for the whole movement or one a frame.
    static void readChannel(ArmatureData::Movement& movement, const Value& source, float standard) {
        const std::size_t first = movement.mValues.size();
        const std::string text = source.text();
        const char* at = text.data();
        const char* const end = at + text.size();
        while (at != end) {
            float number = 0;
            // `from_chars` skips no blanks, so a text that begins with one is refused. It does
            // accept "inf" and "nan", which the limit then turns away.
            const auto [after, error] = std::from_chars(at, end, number);
            check(error == std::errc() && std::abs(number) < 1e6f, "broken numbers in a movement");
            movement.mValues.push_back(number);
            at = after;
            while (at != end && *at == ' ') ++at;
        }
        if (movement.mValues.size() == first) movement.mValues.push_back(standard);
        const std::size_t count = movement.mValues.size() - first;
        // With 30 frames, 1 or 30 numbers pass and 29 throw. This is what lets `value` add the
        // frame to `first` without a check.
        check(count == 1 || count == static_cast<std::size_t>(movement.frames),
              "a movement with a gap");
        movement.mChannels.push_back({static_cast<int>(first), count > 1});
    }

    const Value& mSource;
    ArmatureData mData;
};

std::vector<std::shared_ptr<const ArmatureData>> readArmatures(std::string_view content,
                                                               std::string_view path) {
    const std::optional<Value> file = readJson(content);
    check(file.has_value(), "no figure file");
    std::vector<std::shared_ptr<const ArmatureData>> figures;
    for (const auto& [key, figure] : (*file)["figures"].entries()) {
        // The reader only refers to the parsed value, which lives until the loop is over; the
        // finished figure has copies of its texts.
        figures.push_back(ArmatureReader(figure, path).read());
    }
    check(!figures.empty(), "a file without figures");
    return figures;
}

}  // namespace engine
