#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/Errors.h"
#include "src/base/Screens.h"
#include "src/ui/stack/UIBase.h"
#include "src/world/scene/GameScene.h"
#include "src/world/scene/SceneScreens.h"

namespace game {

class UIConfirm;
class UILoading;

/// The windows on the current scene: a stack of open screens, one question box and the loading
/// screen. Screens are nodes of the scene; the stack only keeps them in the order they were opened.
/// What is closed leaves the stack at once and the scene with the next step, so that a button's
/// handler ends on a living screen.
class UIMgr : public Screens, public SceneScreens, public engine::Owner {
public:
    enum ZOrder { LoadingZ = 0, HudZ = 10, ScreenZ = 100, TipsZ = 101, UrgentZ = 10000 };

    /// Pushed when the last open screen has been closed.
    static constexpr const char* AllClosedEvent = "onAllScreensClosed";

    using ScreenMaker = std::function<std::shared_ptr<UIBase>(const engine::Value& arguments)>;
    /// Lets `type` be opened by its name, from data and from floors below.
    void addScreenType(const std::string& type, ScreenMaker maker);
    /// The same for a class that is made from a `Value` or from nothing.
    template <class T>
    void addScreenType() {
        addScreenType(engine::demangled(typeid(T).name()),
                      [](const engine::Value& arguments) -> std::shared_ptr<UIBase> {
                          if constexpr (std::is_constructible_v<T, const engine::Value&>) {
                              return engine::make<T>(arguments);
                          } else {
                              return engine::make<T>();
                          }
                      });
    }
    std::vector<std::string> screenTypes() const;

    void registerMsg();

    // Scenes
    void initMain(GameScene* scene) override;
    void initTipsLayer(GameScene& scene) override;
    using LayerMaker = std::function<std::shared_ptr<engine::Node>(int sceneType)>;
    /// Makes the HUD of a map.
    void setHudMaker(LayerMaker maker) { mHudMaker = std::move(maker); }
    /// Makes the layer for floating notices that every scene has.
    void setTipsMaker(LayerMaker maker) { mTipsMaker = std::move(maker); }
    /// The HUD of the current scene, or none.
    engine::Node* getUIMain() const;

    // Screens
    template <class T, class... Args>
    T* open(Args&&... args) {
        auto screen = engine::make<T>(std::forward<Args>(args)...);
        show(screen);
        return screen.get();
    }
    engine::Node* openByType(const std::string& type, const engine::Value& arguments = {}) override;
    void openInTown(const std::string& type, const engine::Value& arguments = {}) override;
    /// Made and put on the stack, but added to no scene: for containers that hold screens.
    std::shared_ptr<UIBase> getOpenUILayer(const std::string& type,
                                           const engine::Value& arguments = {});
    /// Of what darkens all below a window, only the topmost is seen; false when there is none. For
    /// screens that load their layout only after they have been opened.
    bool layVeils();
    /// Closes the top screen, if there is one.
    void close();
    void closeWithUI(UIBase* uiLayer);
    /// The one of this type that was opened first; an error when none is open.
    void closeWithType(const std::string& type);
    void closeIfOpen(const std::string& type) override;
    /// If that screen is open, it closes with all that lies above it. Whoever is led there again
    /// would find it covered, or hearing the server in the new one's stead.
    void makeRoomFor(const std::string& type);
    void closeAll() override;
    int getUICount() const { return static_cast<int>(uiLayers.size()); }
    UIBase* getUIByType(const std::string& type) override;
    /// The same by class: `the<UIMgr>().get<UIBag>()`.
    template <class T>
    T* get() {
        for (const auto& open : uiLayers) {
            if (auto* found = dynamic_cast<T*>(open.get())) return found;
        }
        return nullptr;
    }
    UIBase* getTopUI() const { return uiLayers.empty() ? nullptr : uiLayers.back().get(); }
    /// "NULL" when nothing is open.
    std::string getTopUIType() const;
    /// Lists the open screens in the debug output.
    void logUILayers(const std::string& tag) const;
    bool isExistUI() const { return !uiLayers.empty(); }
    bool isExistConfirm() const { return confirm != nullptr || mUrgent != nullptr; }
    /// Such as that of a lost line.
    bool isExistUrgent() const { return mUrgent != nullptr; }
    bool isAnyOpen() const override { return isExistUI() || isExistConfirm(); }
    /// The same, but an offer that waits unseen for its turn does not count.
    bool isAnyShown() const;
    bool isExistLoading() const { return loading != nullptr; }

    // Without purging textures
    void removeTopUI();
    void removeAllUI();
    void removeConfirm();
    void removeLoading();
    void removeAll();

    // The question box
    void openConfirm(const std::string& title, const ConfirmContent& content,
                     engine::Callback<> ok = {}, engine::Callback<> cancel = {},
                     const std::string& skipKey = "") override;
    /// Closes the box that is shown now, unless it is urgent.
    void closeConfirm() override { removeConfirm(); }
    /// Closes this box, whatever is shown by now.
    void closeConfirm(UIConfirm* dialog);
    /// Questions with this key answer themselves for the rest of the day, also after a restart, as
    /// long as it is this role who is asked.
    static void skipToday(const std::string& skipKey);

    // The loading screen
    void openLoading() override;
    void setLoadingPercent(double percent) override;

    // Screens that open when the next map has been shown
    void addReadyUI(const std::string& type, const engine::Value& arguments = {}) {
        uiReady.push_back({type, arguments});
    }
    void removeReadyUI(const std::string& type) {
        std::erase_if(uiReady, [&type](const auto& one) { return one.first == type; });
    }
    void clearReadyUI() { uiReady.clear(); }
    void openReadyUI() override;

    void openLoginAgain(bool keepConnection) override;
    /// The server's word that a copy has failed.
    void openCommonFail(const engine::Value& message);

private:
    static GameScene& scene();
    static bool isSkipped(const std::string& skipKey);
    std::shared_ptr<UIBase> makeByType(const std::string& type,
                                       const engine::Value& arguments) const;
    void show(const std::shared_ptr<UIBase>& screen);
    void showUrgent(GameScene& scene);
    void takeVeil(const UIBase& closed);

    std::vector<std::shared_ptr<UIBase>> uiLayers;
    std::shared_ptr<UIConfirm> confirm;
    /// Ends only with its answer, or with the way back to the login.
    std::shared_ptr<UIConfirm> mUrgent;
    std::shared_ptr<UILoading> loading;
    std::vector<std::pair<std::string, engine::Value>> uiReady;
    std::map<std::string, ScreenMaker> mMakers;
    LayerMaker mHudMaker;
    LayerMaker mTipsMaker;
};

}  // namespace game
