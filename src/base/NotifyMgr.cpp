/*
 * Keeps a list of callbacks for each name and hands every pushed event to them in turn. Since a
 * callback may change the lists while they are being walked, removal by owner or callback only
 * blanks an entry, and tidy takes the blanks out once no push of that list is running. The map and
 * each running push share the list, so it outlives its removal from the map.
 */
#include "src/base/NotifyMgr.h"

#include <typeinfo>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace game {

void NotifyMgr::reg(const std::string& name, Callback callback) {
    engine::check(static_cast<bool>(callback), "NotifyMgr:reg callback类型不为方法");
    auto& list = mLists[name];
    if (!list) list = std::make_shared<List>();
    list->callbacks.push_back(std::move(callback));
}

void NotifyMgr::push(const std::string& name, engine::Value data) {
    const auto found = mLists.find(name);
    if (found == mLists.end()) return;
    // Subscribers may drop the list and throw.
    struct Push {
        // The destructor also runs when a subscriber throws, so the count cannot stay raised. A
        // push of the same name from within a subscriber makes it 2; only the outer end, back at
        // 0, lets tidy sweep.
        NotifyMgr& mgr;
        const std::string& name;
        std::shared_ptr<List> list;
        Push(NotifyMgr& m, const std::string& n, std::shared_ptr<List> l)
            : mgr(m), name(n), list(std::move(l)) {
            ++list->pushes;
        }
        ~Push() {
            --list->pushes;
            mgr.tidy(name);
        }
    } running(*this, name, found->second);
    // The size is read anew and the callback copied, because a subscriber may add to the vector
    // and so move its elements.
    for (std::size_t i = 0; i < running.list->callbacks.size(); ++i) {
        const Callback callback = running.list->callbacks[i];
        callback({name, data});
    }
}

/// Takes out what was removed during a push or has lost its owner.
void NotifyMgr::tidy(const std::string& name) {
    const auto found = mLists.find(name);
    if (found == mLists.end() || found->second->pushes > 0) return;
    std::erase_if(found->second->callbacks, [](const Callback& callback) { return !callback; });
    if (found->second->callbacks.empty()) mLists.erase(found);
}

template <class Matches>
void NotifyMgr::remove(const std::string& name, const Matches& matches) {
    const auto found = mLists.find(name);
    if (found == mLists.end()) return;
    for (Callback& callback : found->second->callbacks) {
        if (matches(callback)) callback = {};
    }
    tidy(name);
}

template <class Matches>
void NotifyMgr::removeEverywhere(const Matches& matches) {
    for (auto next = mLists.begin(); next != mLists.end();) {
        // The iterator moves on and the name is copied first, since remove may erase this very
        // entry, key included.
        const std::string name = (next++)->first;
        remove(name, matches);
    }
}

void NotifyMgr::unreg(const std::string& name, const engine::Owner* owner) {
    remove(name, [owner](const Callback& callback) { return callback.owner() == owner; });
}

void NotifyMgr::unreg(const std::string& name, const Callback& callback) {
    remove(name, [&callback](const Callback& one) { return one == callback; });
}

void NotifyMgr::unregWithObj(const engine::Owner* owner) {
    // A null owner would match the ownerless callbacks of all names.
    engine::check(owner != nullptr, "NotifyMgr:unregWithObj obj为nil");
    removeEverywhere([owner](const Callback& callback) { return callback.owner() == owner; });
}

void NotifyMgr::unregWithCallback(const Callback& callback) {
    engine::check(static_cast<bool>(callback), "NotifyMgr:unregWithCallback callback类型不为方法");
    removeEverywhere([&callback](const Callback& one) { return one == callback; });
}

void NotifyMgr::unregWithName(const std::string& name) {
    // A push under way keeps walking its own list; a callback registered from now on goes into a
    // new one, which that push does not reach.
    mLists.erase(name);
}

void NotifyMgr::log(const std::string& name) const {
    engine::log::debug("NotifyMgr:log " + name);
    const auto found = mLists.find(name);
    if (found == mLists.end()) return;
    for (const Callback& callback : found->second->callbacks) {
        if (!callback) continue;
        const engine::Owner* owner = callback.owner();
        engine::log::debug("----------obj=" +
                           (owner != nullptr ? engine::demangled(typeid(*owner).name()) : "nil"));
    }
}

void NotifyMgr::logAll() const {
    engine::log::debug("NotifyMgr:logAll");
    for (const auto& [name, list] : mLists) log(name);
}

}  // namespace game
