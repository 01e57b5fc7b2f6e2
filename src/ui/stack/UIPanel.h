#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Value.h"
#include "engine/scene/Node.h"
#include "src/base/NodeHelpers.h"
#include "src/base/NotifyMgr.h"
#include "src/net/GnetMgr.h"
#include "src/net/Requests.h"
#include "src/net/msgno.h"
#include "src/net/protocolno.h"
#include "src/net/results.h"

namespace game {

/// A piece of the screen that is a class of its own: a tab's view, a description, a bar, and with
/// more to it a whole window (`UIBase`). It builds its layout when it enters a scene and asks the
/// server in its own name. When it leaves, its pending answers and event subscriptions go with it,
/// so a late answer never touches a tab that is gone.
///
///     mView = widget("viewHolder")->add(make<UISociatyOfMine>());    // a Weak<UIPanel>
///     if (mView) mView->close();
///
/// A panel looks up its widgets in its own `onEnter`, after calling this one's.
class UIPanel : public engine::Node {
public:
    /// The layout is named after the class: that of UIBag is "res/ui/UIBag.json".
    UIPanel();
    /// Another layout; none, when empty, for a panel that builds its own nodes.
    explicit UIPanel(std::string resPath);

    /// The class name, by which everybody names a screen.
    std::string getType() const { return className(); }

    /// At once; what is removed stays whole until the running handler has returned.
    virtual void close() { removeFromParent(); }

    /// The layout's top widget; none before the panel has entered.
    engine::Widget* root = nullptr;
    /// The layout's widget of that name and kind. A layout without it is an error.
    template <class T = engine::Widget>
    T* widget(std::string_view name) const {
        return partOf<T>(root, name);
    }

protected:
    void onEnter() override;
    /// Enters once more with the packaged layout if the one that failed was downloaded. A panel
    /// that is left without any layout closes.
    void onEnterFailed() override;
    void onExit() override;

    /// Asks the server; the answer comes to `answer` unless the panel has left by then. False
    /// if nothing went out: there is no line, or the same request is still unanswered.
    bool send(int number, const engine::Value& payload = {}, GnetMgr::Callback answer = {});
    /// The same with a lambda, which captures what the request is about; see `Requests`.
    bool ask(int number, const engine::Value& payload, Requests::Answer answer) {
        return mRequests.send(number, payload, std::move(answer));
    }
    /// Whether what it has asked with that number is unanswered.
    bool isAsking(int number) const { return mRequests.isWaiting(number); }
    /// For what the panel shows: asks again until there is an answer.
    void fetch(int number, const engine::Value& payload, Requests::Answer answer) {
        mRequests.fetch(number, payload, std::move(answer));
    }

    /// What a tap on the layout's widget of that name does.
    void whenTapped(std::string_view name, std::function<void()> tapped) const;

private:
    std::string layoutPath() const { return mResPath.value_or("res/ui/" + getType() + ".json"); }

    const std::optional<std::string> mResPath;
    Requests mRequests;
};

}  // namespace game
