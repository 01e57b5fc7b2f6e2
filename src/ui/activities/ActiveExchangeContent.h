#pragma once

#include "src/ui/activities/rows/ActivityPart.h"

namespace game {

/// The form that sends an exchange code to the back office. What a code brings comes from the game
/// server; here the player only reads whether it was good.
class ActiveExchangeContent : public ActivityPart {
public:
    ActiveExchangeContent();

private:
    void onEdited(engine::EditBox& box, engine::EditEvent event);
    void sendCode();

    /// Shows the code that will be sent.
    engine::Text& mKey;
    engine::EditBox& mBox;
    /// What the back office is still to answer for.
    std::string mSentCode;
};

}  // namespace game
