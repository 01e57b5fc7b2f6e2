#include "src/tables/Screening.h"

#include "src/tables/Tables.h"

namespace game {

ScreenedText getScreeningMsg(const std::string& text) {
    ScreenedText screened{false, text};
    for (const ScreeningRow* row : engine::the<Tables>().TB_screening.inOrder()) {
        const ScreenedText next = getScreeningMsg(screened.text, row->screening);
        screened = {screened.found || next.found, next.text};
    }
    return screened;
}

}  // namespace game
