/*
 * Loads layouts and hands out copies of the trees built from them. A path is looked up first among
 * the trees of this step, then among the parsed values, and only then read from its file. A
 * downloaded file that can't be read or built, or that lacks names or tags of the packaged one, is
 * given up through `Files::fallBack`, and the loading starts over.
 */
#include "engine/layout/Layouts.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/data/Json.h"
#include "engine/data/MessagePack.h"
#include "engine/file/Files.h"
#include "engine/layout/LayoutBuilder.h"
#include "engine/scene/Director.h"

namespace engine {
namespace {

// Nothing when the file is missing or broken.
Value parse(const std::string& content, Layouts::Form form) {
    // Both forms report a broken file in the same way, as a value that is nothing.
    if (form == Layouts::Form::Text) return readJson(content).value_or(Value());
    try {
        return unpackMessage(content);
    } catch (const Error&) {
        return {};
    }
}

void collectMarks(const Value& node, std::vector<std::string>& marks) {
    // A button named "ok" with tag 7 gives "button ok" and "button tag 7". On an image the same
    // name would not match.
    const std::string kind = node["kind"].text() + " ";
    if (node.has("name")) marks.push_back(kind + node["name"].text());
    if (node.has("tag")) marks.push_back(kind + "tag " + node["tag"].text());
    for (const auto& [place, child] : node["children"].entries()) collectMarks(child, marks);
}

// All names and tags of a layout, by which code looks up its widgets, each behind their kind.
std::vector<std::string> marksOf(const Value& layout) {
    std::vector<std::string> marks;
    collectMarks(layout, marks);
    // `set_difference` needs both lists sorted. It also counts: a mark that is packaged twice and
    // downloaded once is lacking once.
    std::ranges::sort(marks);
    return marks;
}

// A downloaded layout has to have what the program finds in the packaged one.
bool isWhole(const Value& layout, const std::string& path, Layouts::Form form) {
    if (!the<Files>().isDownloaded(path)) return true;
    std::vector<std::string> lacking;
    std::ranges::set_difference(marksOf(parse(the<Files>().readPackaged(path), form)),
                                marksOf(layout), std::back_inserter(lacking));
    for (const std::string& mark : lacking) log::complain("layout " + path + " lacks " + mark);
    return lacking.empty();
}

}  // namespace

std::shared_ptr<Widget> Layouts::load(const std::string& path) {
    const std::size_t dot = path.rfind('.');
    const std::string ending = dot == std::string::npos ? "" : path.substr(dot + 1);
    // The ending is compared as written, so "JSON" builds nothing.
    if (ending == "json") return load(path, Form::Text);
    if (ending == "bin") return load(path, Form::Binary);
    return nullptr;
}

std::shared_ptr<Widget> Layouts::load(const std::string& path, Form form) {
    const auto built = mBuilt.find(path);
    // Found by path alone, whatever the form. The caller gets a copy, so its changes don't reach
    // the kept tree.
    if (built != mBuilt.end()) return built->second->clone();

    const bool isKnown = mRead.contains(path);
    const Value layout = isKnown ? mRead[path] : parse(the<Files>().read(path), form);
    if (layout.isNothing()) log::complain("there is no readable layout " + path);
    const auto root = layout.isNothing() ? nullptr : buildWidgets(layout, path);
    // A layout that is known has passed the comparison before and is not compared again.
    if (!root || (!isKnown && !isWhole(layout, path, form))) {
        return the<Files>().fallBack(path) ? load(path, form) : nullptr;
    }
    mRead[path] = layout;
    root->setPosition({});
    // Asked before the tree is added, so the clearing is posted once for the first tree and not
    // for each one.
    if (mBuilt.empty()) the<Director>().post(whileAlive(this, [this] { mBuilt.clear(); }));
    mBuilt.emplace(path, root);
    return root->clone();
}

void Layouts::clear() {
    // Both have to go: a tree left from this step would still be copied after its file has
    // changed.
    mRead.clear();
    mBuilt.clear();
}

}  // namespace engine
