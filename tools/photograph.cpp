#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <vector>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Clock.h"
#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/draw/BatchRenderer.h"
#include "engine/draw/ClipBox.h"
#include "engine/draw/ColorBox.h"
#include "engine/draw/ParticleNode.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/TileMapNode.h"
#include "engine/file/Files.h"
#include "engine/layout/Layouts.h"
#include "engine/platform/Window.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Text.h"

// Photographs what designers make, without opening the game: layouts, figures in any pose,
// pictures, particles and tile maps, one alone or many on sheets with their names. `./look` calls
// it.

using namespace engine;

namespace {

constexpr Size Screen = Director::DesignSize;
/// All of the screen, for what has its place in the middle.
constexpr Rect AroundMiddle = {-Screen.width / 2, -Screen.height / 2, Screen.width, Screen.height};
/// Sheets have as many rows as columns. With four and at twice the screen's size, a layout is shown
/// at half its own.
constexpr int MostRows = 4;
constexpr int MostOnSheet = MostRows * MostRows;
constexpr float NameHeight = 18;
/// So long a scene lives before its picture: lists are laid out, and slow particles have filled it.
constexpr double SecondsToLive = 8;
constexpr Color Ground = {74, 80, 92};
constexpr Color Cell = {52, 57, 67};

/// Something to be photographed. Made only when its turn comes, since a folder may hold thousands.
struct Subject {
    std::string name;
    std::function<std::shared_ptr<Node>()> make;
    /// What has to be seen of it, in its parent's units; all of it when empty.
    Rect bounds = {};
    float largestScale = 1;
};

/// Where `node` would be drawn, in its parent's units.
Rect boundsOf(const std::shared_ptr<Node>& node) {
    const Size size = node->contentSize();
    if (size == Screen) return {0, 0, size.width, size.height};
    // What lies off the screen is not drawn, so it is looked at from far away.
    constexpr float far = 0.1f;
    const auto distance = make<Node>();
    distance->setScale(far);
    distance->setPosition({Screen.width / 2, Screen.height / 2});
    distance->addChild(node);
    BatchRenderer renderer;
    renderer.frame(*distance);
    distance->removeChild(node.get());
    if (renderer.vertices().empty()) return {};
    Point low = renderer.vertices().front().place, high = low;
    for (const auto& vertex : renderer.vertices()) {
        low = {std::min(low.x, vertex.place.x), std::min(low.y, vertex.place.y)};
        high = {std::max(high.x, vertex.place.x), std::max(high.y, vertex.place.y)};
    }
    return {(low.x - Screen.width / 2) / far, (low.y - Screen.height / 2) / far,
            (high.x - low.x) / far, (high.y - low.y) / far};
}

Rect both(const Rect& a, const Rect& b) {
    const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.width, b.x + b.width) - x,
            std::max(a.y + a.height, b.y + b.height) - y};
}

/// The subject in the middle of `box`, made smaller where needed; none when it shows nothing.
std::shared_ptr<Node> fitted(const Subject& subject, const Rect& box) {
    const auto node = subject.make();
    if (!node) return nullptr;
    const Rect bounds = subject.bounds.width > 0 ? subject.bounds : boundsOf(node);
    const float scale = std::min({subject.largestScale, box.width / std::max(bounds.width, 1.0f),
                                  box.height / std::max(bounds.height, 1.0f)});
    auto holder = make<Node>();
    holder->setScale(scale);
    holder->setPosition({box.x + box.width / 2 - (bounds.x + bounds.width / 2) * scale,
                         box.y + box.height / 2 - (bounds.y + bounds.height / 2) * scale});
    holder->addChild(node);
    return holder;
}

std::shared_ptr<Armature> posed(const std::string& figure, const std::string& movement, int frame) {
    auto made = the<ArmatureCache>().create(figure);
    if (made) {
        made->play(movement);
        made->standAtFrame(frame);
    }
    return made;
}

/// The path of every file below `folder` that `wanted` accepts, from the package's folder on.
std::vector<std::string> filesBelow(
    const std::filesystem::path& package, const std::string& folder,
    const std::function<bool(const std::filesystem::path&)>& wanted) {
    std::vector<std::string> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(package / folder))
        if (entry.is_regular_file() && wanted(entry.path()))
            found.push_back(entry.path().lexically_relative(package).generic_string());
    std::ranges::sort(found);
    return found;
}

bool isLayout(const std::filesystem::path& file) {
    return file.extension() == ".json" &&
           file.generic_string().find("res/ui/") != std::string::npos;
}

bool isFigure(const std::filesystem::path& file) {
    return file.extension() == ".export";
}

bool isSeen(const std::filesystem::path& file) {
    const auto ending = file.extension();
    return isLayout(file) || isFigure(file) || ending == ".png" || ending == ".jpg" ||
           ending == ".tmx" || ending == ".plist";
}

/// Particles. Those that end begin so late that the last are still young in the picture.
class Thrown : public Node {
public:
    explicit Thrown(std::string path) : mPath(std::move(path)) {}

protected:
    void onEnter() override {
        const Value style = readJson(the<Files>().read(mPath)).value_or(Value());
        const double seconds = style["seconds"].number();
        const Value& life = style["life"];
        // A burst is a lump at first.
        const double spread = (life.isTable() ? life[1] : life).number(1) / 4;
        const double wait = seconds > 0 ? SecondsToLive - seconds - spread : 0;
        runAction(act::sequence(act::wait(std::max(wait, 0.0)),
                                act::call([this] { add(make<ParticleNode>(mPath)); })));
    }

private:
    const std::string mPath;
};

Subject subjectOf(const std::string& path) {
    const std::filesystem::path file = path;
    const auto make = [path, file]() -> std::shared_ptr<Node> {
        if (isLayout(file)) return the<Layouts>().load(path);
        if (file.extension() == ".tmx") return engine::make<TileMapNode>(path);
        if (file.extension() == ".plist") return engine::make<Thrown>(path);
        if (!isFigure(file)) return engine::make<Sprite>(path);
        the<ArmatureCache>().add(path);
        const auto figure = posed(file.stem(), "", 0);
        // Many effects begin with nothing.
        if (figure) figure->standAtFrame(figure->frameCount(figure->currentMovement()) / 3);
        return figure;
    };
    // Nothing has been thrown yet that could be measured.
    const bool isThrown = file.extension() == ".plist";
    return {file.filename(), make, isThrown ? AroundMiddle : Rect()};
}

/// A figure in one pose, in the poses of one movement, or once in each of its movements.
std::vector<Subject> poses(const std::filesystem::path& package, const std::string& name,
                           const std::string& movement, const std::string& frame) {
    for (const std::string& path : filesBelow(package, "res", isFigure))
        if (std::filesystem::path(path).stem() == name) the<ArmatureCache>().add(path);
    const auto figure = posed(name, "", 0);
    if (!figure || (!movement.empty() && !figure->hasMovement(movement))) return {};

    std::vector<std::pair<std::string, int>> wanted;
    if (!frame.empty()) {
        int number = 0;
        std::from_chars(frame.data(), frame.data() + frame.size(), number);
        wanted.emplace_back(movement, number);
    } else if (!movement.empty()) {
        const int count = figure->frameCount(movement);
        const int shown = std::min(count, MostOnSheet);
        for (int i = 0; i < shown; ++i) wanted.emplace_back(movement, i * count / shown);
    } else {
        for (const std::string& each : figure->movements())
            wanted.emplace_back(each, figure->frameCount(each) / 3);
    }

    Rect bounds;
    std::vector<Subject> subjects;
    for (const auto& [of, at] : wanted) {
        const Rect here = boundsOf(posed(name, of, at));
        bounds = subjects.empty() ? here : both(bounds, here);
        subjects.push_back({name + " " + of + " " + std::to_string(at),
                            [name, of = of, at = at] { return posed(name, of, at); }});
    }
    // All poses alike in size and place, so that they can be compared.
    for (Subject& subject : subjects) {
        subject.bounds = bounds;
        subject.largestScale = 2;
    }
    return subjects;
}

std::vector<Subject> subjectsFor(const std::filesystem::path& package,
                                 const std::vector<std::string>& words) {
    const auto word = [&words](std::size_t i) { return i < words.size() ? words[i] : ""; };
    if (word(0) == "figure") return poses(package, word(1), word(2), word(3));
    if (std::filesystem::is_regular_file(package / word(0))) return {subjectOf(word(0))};
    const bool all = word(0) == "all";
    if (!all && !std::filesystem::is_directory(package / word(0))) return {};
    std::vector<Subject> subjects;
    for (const std::string& path :
         filesBelow(package, all ? "res" : word(0), [all](const std::filesystem::path& file) {
             return all ? isLayout(file) || isFigure(file) : isSeen(file);
         }))
        subjects.push_back(subjectOf(path));
    return subjects;
}

/// Pictures that lie outside the package. Only downloads are found there, so they pass for some.
std::vector<Subject> takenBefore(const std::filesystem::path& folder) {
    const auto downloads = the<Files>().createDownloadDir();
    std::filesystem::copy(folder, downloads);
    std::vector<Subject> subjects;
    for (const std::string& path : filesBelow(downloads, "", isSeen)) {
        subjects.push_back(subjectOf(path));
        subjects.back().bounds = AroundMiddle;
    }
    return subjects;
}

bool photograph(Window& window, const std::shared_ptr<Scene>& scene,
                const std::filesystem::path& file) {
    auto& director = the<Director>();
    director.show(scene);
    director.run(SecondsToLive);
    window.draw(*scene);
    const bool written = window.capture(file.string());
    std::printf("%s%s\n", written ? "" : "can't write ", file.c_str());
    return written;
}

std::shared_ptr<Scene> emptyScene() {
    auto scene = make<Scene>();
    scene->addChild(make<ColorBox>(Ground, 255, Screen));
    return scene;
}

std::shared_ptr<Scene> sheet(const Subject* first, const Subject* last) {
    const int rows = static_cast<int>(std::ceil(std::sqrt(last - first)));
    const float width = Screen.width / rows, height = Screen.height / rows;
    constexpr float gap = 3;
    auto scene = emptyScene();
    for (int i = 0; first + i != last; ++i) {
        const Rect cell = {i % rows * width + gap, (rows - 1 - i / rows) * height + gap,
                           width - 2 * gap, height - 2 * gap};
        const Size inside = {cell.width, cell.height - NameHeight};
        auto* window = scene->add(make<ClipBox>(inside));
        window->setPosition({cell.x, cell.y + NameHeight});
        window->addChild(make<ColorBox>(Cell, 255, inside));
        auto* name = scene->add(make<Text>(first[i].name, 12.0f));
        name->setPosition({cell.x + cell.width / 2, cell.y + NameHeight / 2});
        if (auto shown = fitted(first[i], {0, 0, inside.width, inside.height}))
            window->addChild(std::move(shown));
    }
    return scene;
}

int run(const std::filesystem::path& package, const std::filesystem::path& pictures,
        const std::vector<std::string>& words) {
    const auto subjects =
        words[0] == "screens" ? takenBefore(pictures / "screens") : subjectsFor(package, words);
    if (subjects.empty()) {
        std::fprintf(stderr, "There is nothing to see under that name.\n");
        return 1;
    }
    const bool alone = subjects.size() == 1;
    const int scale = alone ? 1 : 2;
    const auto window = Window::open({.title = "photograph",
                                      .width = static_cast<int>(Screen.width) * scale,
                                      .height = static_cast<int>(Screen.height) * scale,
                                      .offscreen = true});
    if (!window) return 1;
    std::filesystem::create_directories(pictures);
    std::string name = std::filesystem::path(words[0]).replace_extension();
    for (std::size_t i = 1; i < words.size(); ++i) name += "-" + words[i];
    std::ranges::replace(name, '/', '-');

    if (alone) {
        const auto scene = emptyScene();
        if (auto shown = fitted(subjects[0], {0, 0, Screen.width, Screen.height}))
            scene->addChild(std::move(shown));
        return photograph(*window, scene, pictures / (name + ".png")) ? 0 : 1;
    }
    constexpr std::size_t perSheet = MostOnSheet;
    bool written = true;
    for (std::size_t i = 0; i < subjects.size(); i += perSheet) {
        const auto scene =
            sheet(subjects.data() + i, subjects.data() + std::min(i + perSheet, subjects.size()));
        const std::string number =
            subjects.size() > perSheet ? "-" + std::to_string(i / perSheet + 1) : "";
        written &= photograph(*window, scene, pictures / (name + number + ".png"));
    }
    return written ? 0 : 1;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 4) {
        std::fprintf(
            stderr,
            "photograph PACKAGE PICTURES all | screens | PATH | figure NAME [MOVEMENT [FRAME]]\n");
        return 2;
    }
    const std::filesystem::path package = arguments[1], pictures = arguments[2];
    Services::provide<Clock>(std::make_unique<SystemClock>());
    Services::provide(std::make_unique<Files>(package, pictures));
    const int result = run(package, pictures, {arguments + 3, arguments + count});
    std::filesystem::remove_all(the<Files>().createDownloadDir());
    Services::clear();
    return result;
}
