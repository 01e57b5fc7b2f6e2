#include "engine/layout/Layouts.h"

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
Value read(const std::string& path, Layouts::Form form) {
    const std::string content = the<Files>().read(path);
    if (form == Layouts::Form::Text) return readJson(content).value_or(Value());
    try {
        return unpackMessage(content);
    } catch (const Error&) {
        return {};
    }
}

}  // namespace

std::shared_ptr<Widget> Layouts::load(const std::string& path) {
    const std::size_t dot = path.rfind('.');
    const std::string ending = dot == std::string::npos ? "" : path.substr(dot + 1);
    if (ending == "json") return load(path, Form::Text);
    if (ending == "bin") return load(path, Form::Binary);
    return nullptr;
}

std::shared_ptr<Widget> Layouts::load(const std::string& path, Form form) {
    const auto built = mBuilt.find(path);
    if (built != mBuilt.end()) return built->second->clone();

    const Value layout = mRead.contains(path) ? mRead[path] : read(path, form);
    if (layout.isNothing()) log::complain("there is no readable layout " + path);
    const auto root = layout.isNothing() ? nullptr : buildWidgets(layout, path);
    if (!root) return the<Files>().fallBack(path) ? load(path, form) : nullptr;
    mRead[path] = layout;
    root->setPosition({});
    if (mBuilt.empty()) the<Director>().post(whileAlive(this, [this] { mBuilt.clear(); }));
    mBuilt.emplace(path, root);
    return root->clone();
}

void Layouts::clear() {
    mRead.clear();
    mBuilt.clear();
}

}  // namespace engine
