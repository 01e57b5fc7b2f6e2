#pragma once

#include <functional>
#include <vector>

namespace game {

/// Binds every message that the server may send unasked to its handler, anew at each login, because
/// a logout forgets them all. The modules that hold the handlers live on the floors above; each
/// offers its `registerMsg`, and the program's start adds them all in one place, in the order that
/// counts.
class ProtocolMgr {
public:
    /// `registerMsg` calls `the<GnetMgr>().reg(...)` for the module's messages and brings the
    /// module back to what it knows before a login.
    void add(std::function<void()> registerMsg) { mModules.push_back(std::move(registerMsg)); }
    void init();

private:
    std::vector<std::function<void()>> mModules;
};

}  // namespace game
