/*
 * Plays the game from a written script, one command a line, and answers with an empty text or with
 * what went wrong. First all commands are looked up, then they run in order until one gives a
 * problem. Those that act put touches and keys into the same services that real input uses and
 * move the game forward themselves, so time is counted in steps and not by a clock. Descriptions
 * of nodes are looked up among what is shown, and a command that needs a place waits for it as
 * long as the current patience allows.
 */
#include "engine/play/PlayerScript.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>
#include <sstream>
#include <utility>

#include "engine/base/Parsing.h"
#include "engine/base/Services.h"
#include "engine/input/Keys.h"
#include "engine/input/Touches.h"
#include "engine/play/Seen.h"
#include "engine/scene/Director.h"
#include "engine/widget/Widget.h"

namespace engine {
namespace {

/// What taps and drags; the fingers that a script holds down are numbered from 1.
constexpr int Finger = MouseFinger;

/// The first word and what follows it.
std::pair<std::string, std::string> cut(const std::string& line) {
    // Without a blank, npos is cut back to the size: the whole line is the word and the rest is
    // empty.
    const auto end = std::min(line.find_first_of(" \t"), line.size());
    return {line.substr(0, end), std::string(trimmed(std::string_view(line).substr(end)))};
}

std::optional<std::string> after(const std::string& beginning, const std::string& text) {
    // The blank has to be there, so "textbox" does not begin with "text".
    if (!text.starts_with(beginning + " ")) return std::nullopt;
    return std::string(trimmed(std::string_view(text).substr(beginning.size())));
}

std::vector<std::string> wordsOf(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

std::optional<double> numberOf(std::string_view text) {
    const auto number = numberIn<double>(text);
    // Infinity and NaN are turned away, since numbers here become step counts and places.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

/// What a description means: "text 确定", the name of a node, or that of its class.
std::vector<const Node*> find(const std::string& description) {
    const auto text = after("text", description);
    std::vector<const Node*> found;
    for (const Node* node : allShown()) {
        // A text needs only to contain the wanted words; a name has to fit exactly.
        const bool fits = text ? textOf(*node).find(*text) != std::string::npos
                               : node->name() == description || node->className() == description;
        if (fits) found.push_back(node);
    }
    return found;
}

bool isShown(const std::string& description) {
    return !find(description).empty();
}

}  // namespace

std::pair<PlayerScript::Command, std::string> PlayerScript::commandFor(const std::string& line) {
    const auto [word, rest] = cut(line);
    const auto [second, others] = cut(rest);
    const auto& helpers = mHelpers.commands;
    // Helpers come before the built-in commands, and two words before one, so a helper can replace
    // a command or only one form of it.
    if (helpers.contains(word + " " + second)) return {helpers.at(word + " " + second), others};
    if (helpers.contains(word)) return {helpers.at(word), rest};
    static const std::map<std::string, std::string (PlayerScript::*)(const std::string&)> commands =
        {{"tap", &PlayerScript::tap},         {"drag", &PlayerScript::drag},
         {"type", &PlayerScript::type},       {"press", &PlayerScript::press},
         {"hold", &PlayerScript::hold},       {"wait", &PlayerScript::wait},
         {"expect", &PlayerScript::expect},   {"patience", &PlayerScript::patience},
         {"picture", &PlayerScript::picture}, {"finger", &PlayerScript::finger},
         {"wheel", &PlayerScript::wheel},     {"mash", &PlayerScript::mash}};
    const auto found = commands.find(word);
    if (found == commands.end()) return {};
    return {std::bind_front(found->second, this), rest};
}

std::string PlayerScript::follow(const std::string& script) {
    struct Line {
        int number;
        std::string text;
        Command command;
        std::string rest;
    };
    std::vector<Line> lines;
    std::istringstream stream(script);
    std::string text;
    // All lines are checked before the first is followed: a long script should not fail at its end
    // for a misspelt word.
    for (int number = 1; std::getline(stream, text); ++number) {
        text = std::string(trimmed(text));
        // Skipped lines are counted as well, so the number fits the script as written.
        if (text.empty() || text[0] == '#') continue;
        const auto [command, rest] = commandFor(text);
        if (command == nullptr) {
            return "line " + std::to_string(number) + ": there is no command \"" + cut(text).first +
                   "\"";
        }
        lines.push_back({number, text, command, rest});
    }
    for (const Line& line : lines) {
        const std::string problem = line.command(line.rest);
        if (problem.empty()) continue;
        return "line " + std::to_string(line.number) + ", " + line.text + ": " + problem +
               whatIsShown();
    }
    return {};
}

// Time

void PlayerScript::step() {
    the<Director>().step();
    if (mHelpers.afterStep) mHelpers.afterStep();
}

void PlayerScript::steps(double seconds) {
    // Rounds to the nearest step: with steps of 0.02, 0.5 seconds are 25. Zero or less makes none.
    const auto count = std::lround(seconds / Director::StepSeconds);
    for (long i = 0; i < count; ++i) step();
}

bool PlayerScript::waitUntil(const std::function<bool()>& holds) {
    // Looks before the first step, so what already holds costs no time, and looks again after the
    // last one. Patience is in seconds of the game.
    for (double waited = 0; !holds(); waited += Director::StepSeconds) {
        if (waited >= mPatience) return false;
        step();
    }
    return true;
}

// Fingers

std::optional<Point> PlayerScript::placeOf(const std::string& description) {
    // Two numbers are a place and are taken as they are, without looking or waiting.
    const auto words = wordsOf(description);
    if (words.size() == 2) {
        const auto x = numberOf(words[0]), y = numberOf(words[1]);
        if (x && y) return Point{static_cast<float>(*x), static_cast<float>(*y)};
    }
    // "btnBuy 3": the third of that name, as one reads.
    std::string name = description;
    std::size_t which = 0;
    // After "text", a number is part of the wanted text: "text 3" looks for a 3.
    if (words.size() == 2 && words[0] != "text") {
        const auto number = numberOf(words[1]);
        if (number && *number >= 1 && *number <= 1000) {
            name = words[0];
            which = static_cast<std::size_t>(*number);
        }
    }
    std::optional<Point> place;
    waitUntil([&] {
        auto found = find(name);
        std::erase_if(found, [](const Node* node) { return !isWithinReach(*node); });
        // Goes on waiting until there are enough: "btnBuy 3" needs three within reach.
        if (found.empty() || found.size() < which) return false;
        if (which > 0) {
            // In design units y grows upwards, so the higher one comes first, then the one further
            // left: (50, 400), (100, 200), (300, 200).
            std::stable_sort(found.begin(), found.end(), [](const Node* one, const Node* other) {
                const Point a = middleOf(*one), b = middleOf(*other);
                return a.y != b.y ? a.y > b.y : a.x < b.x;
            });
        }
        // Without a number the one drawn last is meant, as it lies on top.
        const Node* const meant = which > 0 ? found[which - 1]
                                            : *std::max_element(found.begin(), found.end(),
                                                                [](const Node* a, const Node* b) {
                                                                    return a->isDrawnBefore(*b);
                                                                });
        place = middleOf(*meant);
        return true;
    });
    return place;
}

std::string PlayerScript::tap(const std::string& rest) {
    const auto place = placeOf(rest);
    if (!place) return "there is nothing like that to tap";
    // Waits while Touches says that a tap there would be missed, but taps in any case once
    // patience is over.
    waitUntil([&place] { return !the<Touches>().missesTap(*place); });
    the<Touches>().began(Finger, *place);
    // The finger stays down for one step, so that the game sees it before it lifts.
    step();
    the<Touches>().ended(Finger, *place);
    step();
    return {};
}

std::string PlayerScript::drag(const std::string& rest) {
    constexpr const char* Form = "write it like \"drag 100 100 to 300 100 in 0.5\"";
    // In "100 100 to 300 100 in 0.5" these are 7 and 18, so the end is the 7 characters from 11
    // on, "300 100", and the time begins at 22.
    const auto to = rest.find(" to "), in = rest.rfind(" in ");
    if (to == std::string::npos || in == std::string::npos || in < to) return Form;
    const auto seconds = numberOf(trimmed(rest.substr(in + 4)));
    if (!seconds) return Form;
    const auto from = placeOf(std::string(trimmed(rest.substr(0, to))));
    const auto end = placeOf(std::string(trimmed(rest.substr(to + 4, in - to - 4))));
    if (!from || !end) return "there is nothing like that to drag";

    // At least one move, so even 0 seconds reach the end. The last part is count / count, exactly
    // 1, whatever the rounding before it.
    const int count = std::max(1, static_cast<int>(std::lround(*seconds / Director::StepSeconds)));
    the<Touches>().began(Finger, *from);
    for (int i = 1; i <= count; ++i) {
        step();
        const float part = static_cast<float>(i) / static_cast<float>(count);
        the<Touches>().moved(Finger, *from + (*end - *from) * part);
    }
    // The last move has a step of its own before the finger lifts.
    step();
    the<Touches>().ended(Finger, *end);
    step();
    return {};
}

std::string PlayerScript::finger(const std::string& rest) {
    // The number may be left out, which means finger 1; a given one is brought into 1 to 10.
    const auto given = numberOf(cut(rest).first);
    const int number = static_cast<int>(std::clamp(given.value_or(1), 1.0, 10.0));
    const auto [deed, where] = cut(given ? cut(rest).second : rest);
    if (deed != "down" && deed != "move" && deed != "up") {
        return "write it like \"finger down 100 100\", \"finger 2 move btnOk\" or \"finger up\"";
    }
    // One comparison finds both mistakes: "down" needs a finger that is up, "move" and "up" need
    // one that is down.
    if (mFingers.contains(number) == (deed == "down")) {
        return deed == "down" ? "it is down already" : "it is not down";
    }
    if (deed == "up") {
        // Lifts where it was last and forgets it; until then it stays down through the commands
        // that follow.
        the<Touches>().ended(number, mFingers.extract(number).mapped());
    } else if (const auto place = placeOf(where)) {
        mFingers[number] = *place;
        if (deed == "down") {
            the<Touches>().began(number, *place);
        } else {
            the<Touches>().moved(number, *place);
        }
    } else {
        return "there is nothing like that to touch";
    }
    step();
    return {};
}

std::string PlayerScript::wheel(const std::string& rest) {
    const auto [amount, over] = cut(rest);
    const auto notches = numberOf(amount);
    const auto where = after("over", over);
    if (!notches || !where) return "write it like \"wheel 3 over listMail\"";
    const auto place = placeOf(*where);
    if (!place) return "there is nothing like that to point at";
    // Positive is the direction that Window gives for a wheel turned towards the user.
    the<Touches>().wheel(*place, static_cast<float>(*notches));
    step();
    return {};
}

// Keys

std::string PlayerScript::type(const std::string& rest) {
    if (the<Keys>().writer() == nullptr)
        return "nothing is being written in; tap an edit box first";
    the<Keys>().write(rest);
    step();
    return {};
}

std::string PlayerScript::press(const std::string& rest) {
    // These two go to the writing as edit keys; any other key is held for one step.
    if (rest == "enter" || rest == "backspace") {
        the<Keys>().edit(rest == "enter" ? EditKey::Enter : EditKey::Backspace);
        step();
        return {};
    }
    return hold(rest + " " + std::to_string(Director::StepSeconds));
}

std::string PlayerScript::hold(const std::string& rest) {
    auto words = wordsOf(rest);
    const auto seconds = words.empty() ? std::nullopt : numberOf(words.back());
    if (words.size() < 2 || !seconds) return "write it like \"hold w 1.5\" or \"hold w d 1.5\"";
    words.pop_back();
    // All keys are checked before the first is pressed, so a wrong one leaves none held down.
    for (std::string& key : words) {
        if (key == "space") key = " ";
        if (key.size() != 1) return "\"" + key + "\" is no key";
    }
    for (const std::string& key : words) the<Keys>().press(key[0]);
    steps(*seconds);
    for (const std::string& key : words) the<Keys>().release(key[0]);
    step();
    return {};
}

std::string PlayerScript::mash(const std::string& rest) {
    constexpr double SecondsAKey = 0.2;
    const std::string until = " until ";
    const auto end = rest.find(until);
    const auto keys = wordsOf(rest.substr(0, end));
    if (end == std::string::npos) return "write it like \"mash d j j until UILevelClearing\"";
    const std::string wanted(trimmed(rest.substr(end + until.size())));
    // Looks before each key, so nothing is pressed once it is there. "d j j" goes d, j, j, d and
    // so on; with a patience of 10, turn 50 gives up. The step after each release is not counted.
    for (std::size_t turn = 0; !isShown(wanted); ++turn) {
        if (static_cast<double>(turn) * SecondsAKey >= mPatience) return "it did not come";
        // There is at least one key: the rest comes trimmed, so " until " can't stand at its
        // beginning.
        const std::string problem =
            hold(keys[turn % keys.size()] + " " + std::to_string(SecondsAKey));
        if (!problem.empty()) return problem;
    }
    return {};
}

// Looking

std::string PlayerScript::wait(const std::string& rest) {
    if (const auto seconds = numberOf(rest)) {
        steps(*seconds);
        return {};
    }
    if (const auto wanted = after("for", rest)) {
        return waitUntil([&] { return isShown(*wanted); }) ? "" : "it did not come";
    }
    if (const auto unwanted = after("until gone", rest)) {
        return waitUntil([&] { return !isShown(*unwanted); }) ? "" : "it is still there";
    }
    return "write it like \"wait 2\", \"wait for UIBag\" or \"wait until gone text 加载中\"";
}

std::string PlayerScript::expect(const std::string& rest) {
    // Looks once and does not wait; "wait for" does that.
    if (const auto unwanted = after("no", rest)) return isShown(*unwanted) ? "it is there" : "";
    return isShown(rest) ? "" : "it is not there";
}

std::string PlayerScript::patience(const std::string& rest) {
    const auto seconds = numberOf(rest);
    if (!seconds) return "write it like \"patience 30\"";
    // Holds from the next line on. With 0 a condition is looked at once, without a step.
    mPatience = *seconds;
    return {};
}

std::string PlayerScript::picture(const std::string& rest) {
    // Without a helper the command passes, so the same script runs where no pictures are taken.
    if (!mHelpers.takePicture) return {};
    return mHelpers.takePicture(rest) ? "" : "the picture could not be taken";
}

}  // namespace engine
