#pragma once

#include <string>

#include "engine/base/Callback.h"
#include "src/ui/UIBase.h"

namespace game {

/// What the operator has to say about a new version.
class UIUpdateNotice : public UIBase {
public:
    explicit UIUpdateNotice(std::string notice)
        : UIBase("res/ui/UIUpdateNotice.json"), mNotice(std::move(notice)) {}

protected:
    void onEnter() override;

private:
    const std::string mNotice;
};

/// Asks the back office for the notice until one was shown or there was no answer; then no more
/// until the program starts again.
class UpdateNotice : public engine::Owner {
public:
    void isOpenUpdateNotice();

private:
    void onAnswer(const std::string& body);

    bool mAsking = true;
};

}  // namespace game
