#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>

#include "engine/armature/Armature.h"

namespace game {

/// The figure that the designers list under this id, loaded now if it was not before; none when
/// there is no such figure. Nobody has to release it: its file goes with the scene.
std::shared_ptr<engine::Armature> createArmature(const std::string& armatureId);
/// The same for a figure that no table lists, by its file and its name in there.
std::shared_ptr<engine::Armature> createArmature(const std::string& file, const std::string& name);

/// Reads the file in the background, calls `make` unless `owner` has ended, and gives the file back.
/// What was made of it stays whole, and takes its pictures along when it goes.
void whenFigureIsRead(const engine::Owner* owner, const std::string& file,
                      std::function<void()> make);

/// The files of figures that were asked for on the spot. Each is held once, however many figures
/// are made of it, until the next change of scene.
class FigureFiles {
public:
    void hold(const std::string& file);
    void releaseAll();

    /// A file that is on loan is not held meanwhile, so that it goes when the loan ends.
    void beginLoan(const std::string& file) { mOnLoan.insert(file); }
    void endLoan(const std::string& file) { (void)mOnLoan.extract(file); }

private:
    std::set<std::string> mFiles;
    std::multiset<std::string> mOnLoan;
};

}  // namespace game
