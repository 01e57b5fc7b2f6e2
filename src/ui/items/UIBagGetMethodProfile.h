#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "src/ui/common/lists/RowList.h"
#include "src/ui/stack/UIPanel.h"

namespace game {

struct ItemSource;

/// The panel of a pop-up that lists where an item can be had, each place with a button that leads
/// there once it is open to the role. The pop-up stays below what opens.
class UIBagGetMethodProfile : public UIPanel {
public:
    struct Way {
        std::string name;
        bool isOpen = false;
        std::function<void()> go{};
        /// Of one that is closed.
        std::string whenOpen{};
    };
    /// Where `itemId` can be had. A kind or a level that is unknown gives a way that is closed.
    static Way wayTo(const ItemSource& source, int itemId = 0);

    explicit UIBagGetMethodProfile(int itemId);

protected:
    void onEnter() override;

private:
    std::vector<Way> mWays;
    std::optional<RowList> mRows;
};

}  // namespace game
