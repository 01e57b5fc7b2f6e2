#pragma once

#include <optional>
#include <string>

#include "engine/input/Touches.h"
#include "engine/scene/Node.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"
#include "src/net/Requests.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

/// Base of every window: a layer over the whole screen that builds its layout when it enters a
/// scene, takes every touch its widgets leave, and asks the server in its own name. When it leaves
/// the scene its pending answers and event subscriptions go with it.
///
/// A screen looks up its widgets in its own `onEnter`, after calling this one's. Most screens have
/// a `refresh` that draws them anew from what the client knows. docs/screens.md shows a whole one.
class UIBase : public engine::Node {
public:
    /// The layout is named after the screen: that of UIBag is "res/ui/UIBag.json".
    UIBase();
    /// Another layout; none, when empty, for a screen that builds its own nodes.
    explicit UIBase(std::string resPath);

    /// The class name, by which everybody names a screen.
    std::string getType() const { return className(); }

    /// Off the screen stack at once and out of the scene with the next step.
    virtual void close();

    /// The layout's top widget; none before the screen has entered.
    engine::Widget* root = nullptr;

protected:
    void onEnter() override;
    /// Enters once more with the packaged layout if the one that failed was downloaded. A screen
    /// that is left without any layout closes.
    void onEnterFailed() override;
    void onExit() override;
    void onCleanup() override { dealloc(); }
    /// Runs once after the screen has left for good.
    virtual void dealloc() {}
    /// True claims the touch. Overridden only by screens that let touches through.
    virtual bool onTouch(const engine::Touch&) { return true; }

    /// Asks the server; the answer comes to `answer` unless the screen has left by then. False
    /// if nothing went out: there is no line, or the same request is still unanswered.
    bool send(int number, const engine::Value& payload = {}, GnetMgr::Callback answer = {});
    /// The same with a lambda, which captures what the request is about; see `Requests`.
    bool ask(int number, const engine::Value& payload, Requests::Answer answer) {
        return mRequests.send(number, payload, std::move(answer));
    }
    /// For what the screen shows: asks again until there is an answer.
    void fetch(int number, const engine::Value& payload, Requests::Answer answer) {
        mRequests.fetch(number, payload, std::move(answer));
    }

    /// What a tap on the layout's widget of that name does.
    void whenTapped(std::string_view name, std::function<void()> tapped) const;
    /// Lets the guide look for a step that waits for this screen. Entering does so before the
    /// screen's own `onEnter` has built anything.
    void tellGuide() const;

    /// The layout's widget of that name and kind. A layout without it is an error.
    template <class T = engine::Widget>
    T* widget(std::string_view name) const {
        return partOf<T>(root, name);
    }

    /// Set before `onEnter` of this class runs: entering does not tell the guide.
    bool isNotCheckIfOpenGuide = false;

private:
    std::string layoutPath() const { return mResPath.value_or("res/ui/" + getType() + ".json"); }

    const std::optional<std::string> mResPath;
    std::shared_ptr<engine::TouchHandler> mTouches;
    Requests mRequests;
};

}  // namespace game
