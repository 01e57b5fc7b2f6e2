#pragma once

#include <memory>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Services.h"
#include "engine/data/Value.h"
#include "engine/scene/Node.h"

namespace game {

/// What a question box asks. Every field may be left as it is.
struct ConfirmContent {
    enum ShowType { TextOnly = 0, ItemAndText = 1, OwnNode = 2 };

    int showType = TextOnly;
    std::string textContent{};
    struct {
        std::string itemIcon;
        std::string itemName;
    } imgItem{};
    /// A node of the caller's, shown in place of the text.
    std::shared_ptr<engine::Node> userDefinedLayout{};
    engine::Point userDefinedLayoutAnchorPoint{0.5f, 0.5f};
    engine::Point userDefinedLayoutPosition{568, 367};
    bool isConfirmEnabled = true;
    bool isCancelEnabled = true;
    /// Above 0: the box cancels and closes itself after so many seconds.
    double delayTime = 0;
    /// Nothing else matters until it is answered: the box stays on top of whatever opens, also on
    /// another scene, and later questions are not asked.
    bool isUrgent = false;
};

/// What the floors below the screens may ask of them. A screen is named by its class name; whoever
/// needs more of an open screen than this declares a small interface beside the caller and asks
/// with `openScreen`. Nobody keeps what is handed out: a screen may be gone with the next step.
class Screens {
public:
    virtual ~Screens() = default;

    /// Whether the player has a screen or a question before him.
    virtual bool isAnyOpen() const = 0;
    /// The open screen of this type that was opened first, or none.
    virtual engine::Node* getUIByType(const std::string& type) = 0;
    /// Opens the screen of this type; `arguments` as that screen takes them.
    virtual engine::Node* openByType(const std::string& type,
                                     const engine::Value& arguments = {}) = 0;
    /// For what an answer opens: in place of a former one, and once the town is shown if it is
    /// still loading. Nothing covers a fight that the player has entered since he asked.
    virtual void openInTown(const std::string& type, const engine::Value& arguments = {}) = 0;
    /// Closes it when it is open.
    virtual void closeIfOpen(const std::string& type) = 0;
    virtual void closeAll() = 0;
    /// A question; with a skip key that the player has ticked, `ok` is called at once instead.
    virtual void openConfirm(const std::string& title, const ConfirmContent& content,
                             engine::Callback<> ok = {}, engine::Callback<> cancel = {},
                             const std::string& skipKey = "") = 0;
    /// Takes back the question that stands open: what it is about has been decided.
    virtual void closeConfirm() = 0;
    /// Back to the login screen; the line is closed unless it is to be kept.
    virtual void openLoginAgain(bool keepConnection) = 0;
};

/// The open screen of this type, as the interface that the caller wants of it; none when it is not
/// open or does not offer that.
template <class Interface>
Interface* openScreen(const std::string& type) {
    if (!engine::Services::has<Screens>()) return nullptr;
    return dynamic_cast<Interface*>(engine::the<Screens>().getUIByType(type));
}

}  // namespace game
