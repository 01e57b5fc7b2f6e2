#pragma once

#include <vector>

#include "src/state/growth/CacheRefineSoul.h"
#include "src/ui/bag/BagActions.h"
#include "src/ui/common/lists/ChoiceList.h"

namespace game {

/// The sky book's page of demon refining. A class brings out its formulas in the place of the
/// classes; a formula that is learned makes a piece out of one chosen piece and souls, or so many
/// of a material.
class RefiningPage : public engine::Owner {
public:
    /// `choiceCell` is copied for each piece that the player may give.
    RefiningPage(engine::Widget& page, const engine::Widget& choiceCell);

    void refresh() { createLianYaoList(); }

private:
    void whenTapped(std::string_view name, std::function<void()> tapped) const;
    void showList(bool isOut) const;
    void createLianYaoList();

    void createLianYaoRightPage(const FireMonRow& formula);
    void showMaterial();
    void showPrice(const FireMonRow& formula) const;
    void showSoul(int number, int soulId, std::int64_t count) const;
    void setFirstMaterialItem(int piece);
    void setCount(int count);

    void askForPiece();
    std::shared_ptr<engine::Widget> getSelectMaterialLayer(
        const std::vector<ForgeCandidate>& pieces);
    void refine();

    engine::Widget& mPage;
    const engine::Widget& mChoiceCell;
    ChoiceList mCells;
    int mClass = 1;
    std::vector<const FireMonRow*> mFormulas;
    /// None only while the right page, with all buttons that need one, is hidden.
    const FireMonRow* mFormula = nullptr;
    int nCurrentLianHuaCount = 1;
    /// The one that is given, whose strength is on view.
    PointedItem mPiece;
    /// Which of the pieces is marked in the question, from 0.
    int selectIndex = 0;
};

}  // namespace game
