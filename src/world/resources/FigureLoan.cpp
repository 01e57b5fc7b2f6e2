/*
 * Reads armature files in the background, counts those still awaited to know when the callbacks
 * may run, and gives every borrowed file back on destruction.
 */
#include "src/world/resources/FigureLoan.h"

#include <utility>

#include "engine/armature/ArmatureCache.h"
#include "engine/base/Services.h"
#include "engine/draw/TextureCache.h"
#include "engine/scene/Scheduler.h"
#include "src/tables/Tables.h"
#include "src/world/resources/Figures.h"

namespace game {

using namespace engine;

FigureLoan::~FigureLoan() {
    if (mFiles.empty() || !Services::has<FigureFiles>()) return;
    for (const std::string& file : mFiles) {
        the<FigureFiles>().endLoan(file);
        the<ArmatureCache>().remove(file);
    }
    // By then the nodes that show them are gone too.
    the<Scheduler>().once([] { the<TextureCache>().purge(); }, 0);
}

void FigureLoan::borrow(const std::vector<std::string>& armatureIds, std::function<void()> ready) {
    mWaiting.push_back(std::move(ready));
    // The call itself counts as one, so files that arrive during the loop cannot bring the count
    // to zero too early; the closing `arrive` takes it back.
    ++mOnTheirWay;
    for (const std::string& id : armatureIds) {
        const ArmatureRow* row = the<Tables>().TB_armature.find(id);
        if (row == nullptr || !mFiles.insert(row->armatureFile).second) continue;
        ++mOnTheirWay;
        the<ArmatureCache>().addInBackground(row->armatureFile,
                                             whileAlive(this, [this] { arrive(); }));
        the<FigureFiles>().beginLoan(row->armatureFile);
    }
    arrive();
}

void FigureLoan::arrive() {
    if (--mOnTheirWay > 0) return;
    // The list is emptied first, so a callback may borrow again without changing what is being
    // walked.
    for (const auto& ready : std::exchange(mWaiting, {})) ready();
}

}  // namespace game
