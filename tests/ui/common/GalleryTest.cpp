/*
 * Sets up dialogs, counters, notices and grid cells in various forms and takes pictures of them.
 * Each test fills the scene and ends in show, which waits, looks for one text and takes the
 * picture. Dialogs come through UIMgr, notices through Tips, and cells are added to the scene by
 * hand.
 */
#include "engine/draw/ColorBox.h"
#include "engine/widget/RichText.h"
#include "src/state/bag/DTBag.h"
#include "src/ui/common/Grids.h"
#include "src/ui/common/UIUpDown.h"
#include "tests/play/ScreenTest.h"

using namespace engine;

namespace game {
namespace {

/// What every screen is made of, in all its forms, to be looked at together:
/// PICTURES=pictures ui_tests --gtest_filter='Gallery*'
class GalleryTest : public ScreenTest {
protected:
    GalleryTest() {
        scene->add(make<Picture>("res/scene/town/whole.png"), -1)->setPosition({568, 320});
    }

    /// Only `text` has to be readable; the picture is for people.
    void show(const std::string& picture, const std::string& text) {
        play("wait 0.5\nexpect text " + text + "\npicture " + picture);
    }
};

TEST_F(GalleryTest, Questions) {
    auto& screens = the<UIMgr>();
    // The key UITask adds the check box to the question.
    screens.openConfirm("", {.textContent = "刷新任务需要花费20元宝，是否刷新？"}, {}, {},
                        "UITask");
    show("confirm-text.png", "刷新任务需要花费20元宝，是否刷新？");

    ConfirmContent item{.showType = ConfirmContent::ItemAndText,
                        .textContent = "强化成功率只有35%，失败后装备等级归零。确定要继续强化吗？"};
    const auto& sword = *the<Tables>().TB_equipment.begin();
    item.imgItem = {std::string(sword.icon), std::string(sword.name)};
    screens.openConfirm("", item);
    show("confirm-item.png", item.textContent);

    ConfirmContent own{.showType = ConfirmContent::OwnNode};
    // A ready-made node takes the place of the plain text, so that one sentence can have pieces in
    // different colours.
    const auto text = make<RichText>();
    text->addText("花费 ", {}, 255, 24);
    text->addText("500元宝", {250, 193, 9}, 255, 24);
    text->addText(" 学习该技能？", {}, 255, 24);
    own.userDefinedLayout = text;
    screens.openConfirm("", own);
    show("confirm-own.png", "500元宝");

    screens.openConfirm(
        "", {.textContent = "与服务器断开连接，请重新登录。", .isCancelEnabled = false});
    show("confirm-no-cancel.png", "与服务器断开连接");
    screens.openConfirm("", {.textContent = "世界BOSS已被击败，奖励已通过邮件发放。",
                             .isConfirmEnabled = false,
                             .isCancelEnabled = false});
    show("confirm-notice.png", "奖励已通过邮件发放");
}

TEST_F(GalleryTest, Counts) {
    // Setting the range moves the field to its upper end, hence the 99 looked for.
    the<UIMgr>().open<UIUpDown>()->setRange(1, 99);
    show("count.png", "99");
    the<UIMgr>().close();
    the<UIMgr>().open<UIUpDown>(UIUpDown::PriceLine{"翻牌次数", 10})->setInitVal(12);
    // 12 pieces at 10 each make the 120.
    show("count-price.png", "120元宝");
}

TEST_F(GalleryTest, Loading) {
    the<UIMgr>().openLoading();
    the<UIMgr>().setLoadingPercent(62.5);
    show("loading.png", "62%");
}

TEST_F(GalleryTest, LostCopy) {
    the<UIMgr>().openByType("UIFail");
    play("wait 2");
    show("fail.png", "回城");
}

TEST_F(GalleryTest, Skeleton) {
    the<UIMgr>().openByType("UIXXXX");
    show("skeleton.png", "标题");
}

TEST_F(GalleryTest, Notices) {
    auto& tips = the<Tips>();
    tips.showRoleTips({{"能量值不够", colors::Red}}, 4);
    tips.showRoleTips({{"已报名"}}, 4);
    tips.showRoleTips({{"你穿上了"}, {"[青锋剑]", {0, 128, 255}}}, 4);
    tips.showRoleTips({{"公会名称控制在7个字符以内，请重新输入一个更短的名称", colors::Yellow}}, 4);
    for (const char* name : {"【回气丹】", "500金币", "【玄铁】"}) {
        tips.showObtainItemTips({{"获得 "}, {name, {0, 255, 0}}}, 5);
    }
    tips.showObtainItemTips(
        {{"对"}, {"山寨大当家铁头陀", {255, 102, 255}}, {"断肢成功，获得额外的战利品一份"}}, 5);
    show("notices.png", "已报名");
}

TEST_F(GalleryTest, Cells) {
    // A plain ground, added first so that the cells lie over it.
    scene->addChild(make<ColorBox>(Color{40, 32, 28}, 255, Director::DesignSize));
    const Tables& tables = the<Tables>();
    std::vector<std::shared_ptr<Picture>> cells;
    for (int quality = 1; quality <= 6; ++quality) {
        int shown = 0;
        for (const auto& row : tables.TB_equipment) {
            // The increment stands behind the ||, so only rows of this quality are counted. Their
            // first cell has level 1 and step 0, the third level 3 and step 2; the fourth shows
            // max_strengthen with step 3 and ends the loop.
            if (row.quality != quality || shown++ == 4) continue;
            const int level = shown == 4 ? row.max_strengthen : shown;
            cells.push_back(
                getBagGrid({.itemID = row.id, .itemStr = level, .itemStep = shown - 1}));
            if (shown == 4) break;
        }
        shown = 0;
        for (const auto& row : tables.TB_propsItem) {
            if (row.quality != quality) continue;
            // Counts run 1, 401, 801, 1201; the last is over 999 and gives the 999+ looked for at
            // the end.
            cells.push_back(getBagGrid({.itemID = row.id, .itemCount = 1 + 400 * shown}));
            if (++shown == 4) break;
        }
    }
    for (const auto& row : tables.TB_propsItem) {
        if (row.item_type != "DEBRIS") continue;
        cells.push_back(getBagGrid({.itemID = row.id, .itemCount = 7}));
        break;
    }
    for (const int kind : {1, 2, 3, 4, 5, 9, 10})
        cells.push_back(getResGrid(kind, {.itemCount = 12500}));
    cells.push_back(getSoulGrid({.itemID = (*tables.TB_soul.begin()).id, .itemCount = 3}));
    cells.push_back(getBagGrid({.itemID = 999}));
    constexpr int Columns = 10;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        // Ten cells to a row, filled from the top left: cell 23 is in column 3 of row 2, counted
        // from 0, at x 70 + 330 = 400 and y 580 - 212 = 368.
        cells[i]->setPosition({70 + 110.0f * static_cast<float>(i % Columns),
                               580 - 106.0f * static_cast<float>(i / Columns)});
        scene->addChild(cells[i]);
    }
    show("cells.png", "999+");
}

}  // namespace
}  // namespace game
