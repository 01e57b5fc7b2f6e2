#pragma once

#include <string>

#include "src/ui/stack/UIBase.h"

namespace game {

struct PlotFlash;
struct PlotInterlude;

/// What a cut-scene shows above the map: a line with its speaker to the left or right, an
/// interlude on a background of its own, and a colour over everything.
class PlotDialogue : public UIBase {
public:
    PlotDialogue() : UIBase("res/ui/Plot.json") {}

    /// Speakers are rows of TB_npc, "-1" the hero. One without a portrait is only heard.
    void ask(const std::string& speaker, const std::string& line);
    void answer(const std::string& speaker, const std::string& line);
    void aside(const std::string& line);
    /// Stays until the next one; an empty text at opacity 0 clears it.
    void interlude(const PlotInterlude& interlude);
    /// Takes the colour at once, and fades from its present opacity.
    void changerRenderTexture(const PlotFlash& flash);
    /// The line and its speaker.
    void setDialogueBgVisible(bool isVisible);
    /// To the cut-scene below. Else a touch closes the talk of `npcDialogue`.
    void letTouchesThrough() { mTakesTouches = false; }

    /// The plain form of a talk in town: a line, and one button for the NPC's screen or quest.
    void npcDialogue(const engine::Value& message);

protected:
    void onEnter() override;
    bool onTouch(const engine::Touch& touch) override;

private:
    void say(const std::string& left, const std::string& right, const std::string& line);
    void offer(const std::string& pictures, std::function<void()> deed);

    engine::Panel* target = nullptr;
    bool mTakesTouches = true;
    bool mIsNpcTalk = false;
};

}  // namespace game
