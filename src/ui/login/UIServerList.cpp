/*
 * Lists the game servers by zones of ten and hands the chosen one to the login screen. The
 * downloaded answer becomes serverlist, which must be filled before the zones are built; picking a
 * zone rebuilds the list of servers, and picking a server marks its button and fills selectServer.
 * Nothing is stored or passed on until onStart. Zones are slices of serverlist by position, with
 * zone 0 for the recommended ones.
 */
#include "src/ui/login/UIServerList.h"

#include <algorithm>

#include "engine/net/HttpClient.h"
#include "src/base/NodeHelpers.h"
#include "src/base/Tips.h"
#include "src/base/config.h"
#include "src/ui/common/Notices.h"
#include "src/ui/login/UILoginEnter.h"
#include "src/ui/stack/UIMgr.h"

namespace game {

using namespace engine;

namespace {

// Counted from the front of serverlist, which is sorted by id: the four lowest ids are recommended
// and marked as new.
constexpr std::size_t NewServers = 4;
constexpr std::size_t ZoneSize = 10;
constexpr Color Grey{150, 144, 132};
constexpr Color LightGrey{214, 206, 190};
constexpr Color White{255, 255, 255};

// Must stand above the looks below: objects of one file are initialised in the order of their
// definition, and their paths are built from it.
const std::string Folder = "res/ui/UIServerList/";

/// How a button of either list looks when it is chosen and when it is not.
struct ButtonLook {
    std::string picture;
    Color title;
};
const ButtonLook ZoneNormal{Folder + "btn_server_normal.png", Grey};
const ButtonLook ZoneFocus{Folder + "btn_server_focus.png", White};
const ButtonLook ItemNormal{Folder + "btn_item_normal.png", LightGrey};
const ButtonLook ItemFocus{Folder + "btn_item_focus.png", White};

void setLook(Button& button, const ButtonLook& look) {
    button.setNormalPicture(look.picture);
    button.setTitleColor(look.title);
}

}  // namespace

void UIServerList::onEnter() {
    UIBase::onEnter();
    mZones = widget<ListView>("LVServer");
    mServers = widget<ListView>("LVServerItem");
    whenTapped("BtnCancel", [this] { close(); });
    whenTapped("BtnStart", [this] { onStart(); });
    lastLogin = ServerEntry::loadLast();
    const std::string address = the<Config>().serverListUrl();
    // Without an address the empty answer takes the same road as a failed download, and the player
    // gets the same notice.
    if (address.empty()) return onServers("");
    addCaption("正在获取服务器列表…");
    the<HttpClient>().post(address, whileAlive(this, [this](const HttpAnswer& answer) {
                               // The screen may still exist without running; then the answer is
                               // dropped.
                               if (isRunning()) onServers(answer.isGood() ? answer.body : "");
                           }));
}

void UIServerList::onServers(const std::string& answer) {
    mServers->removeAllItems();
    auto list = ServerEntry::readList(answer);
    if (!list) {
        showRedNotice("服务器列表获取失败，请稍后再试", LongTip);
        return;
    }
    serverlist = std::move(*list);
    // Name and address come from the fresh list, where it still has that id.
    if (lastLogin) lastLogin = lastLogin->asIn(serverlist);
    showZones();
}

void UIServerList::showZones() {
    mZones->removeAllItems();
    addZone(0, "推荐区");
    // Rounds up, so a last zone that is not full counts: 23 servers give (23 + 9) / 10 = 3 zones,
    // titled 1-10, 11-20 and 21-30. An empty list leaves the recommended zone alone.
    const std::size_t zones = (serverlist.size() + ZoneSize - 1) / ZoneSize;
    for (std::size_t zone = 1; zone <= zones; ++zone) {
        addZone(static_cast<int>(zone), std::to_string((zone - 1) * ZoneSize + 1) + "-" +
                                            std::to_string(zone * ZoneSize) + "区");
    }
    selectZone(dynamic_cast<Button&>(*mZones->item(0)), 0);
}

void UIServerList::addZone(int zone, const std::string& title) {
    auto button = make<Button>(ZoneNormal.picture);
    button->setTitle(title);
    button->setTitleSize(25);
    setLook(*button, ZoneNormal);
    button->setTouchEnabled(true);
    addCallBackToGUIButton(button.get(), [this, zone](Widget& touched) {
        selectZone(dynamic_cast<Button&>(touched), zone);
    });
    mZones->append(button);
}

void UIServerList::selectZone(Button& button, int zone) {
    // All buttons are reset before the chosen one is marked, and that one ignores touches so that
    // its zone is not built again.
    for (const auto& other : mZones->items()) {
        other->setTouchEnabled(true);
        setLook(dynamic_cast<Button&>(*other), ZoneNormal);
    }
    button.setTouchEnabled(false);
    setLook(button, ZoneFocus);
    if (zone == 0) {
        showRecommended();
    } else {
        showZone(zone);
    }
}

void UIServerList::showRecommended() {
    mServers->removeAllItems();
    if (lastLogin) {
        addCaption("最近登录:");
        auto button = serverButton(*lastLogin, isNewServer(lastLogin->name));
        auto row = make<Panel>(Size{mServers->contentSize().width, button->contentSize().height});
        button->setPosition({button->contentSize().width / 2, button->contentSize().height / 2});
        Button* const added = row->add(button);
        mServers->append(row);
        // The last server is chosen from the beginning, so the start button confirms it without
        // another tap.
        selectServerButton(*added, *lastLogin);
    }
    addCaption("推荐服务器:");
    addServers(0, std::min(NewServers, serverlist.size()));
}

void UIServerList::showZone(int zone) {
    mServers->removeAllItems();
    // Zone 2 begins at index 10; with 14 servers it ends before 14, not 20.
    const std::size_t first = (static_cast<std::size_t>(zone) - 1) * ZoneSize;
    addServers(first, std::min(first + ZoneSize, serverlist.size()));
}

void UIServerList::addCaption(const std::string& text) {
    const auto label = createLabel(text, 22, Grey);
    label->setAnchor({0, 0.5f});
    label->setPosition({4, 20});
    auto row = make<Panel>(Size{mServers->contentSize().width, 40});
    row->addChild(label);
    mServers->append(row);
}

void UIServerList::addServers(std::size_t first, std::size_t last) {
    std::shared_ptr<Panel> row;
    for (std::size_t i = first; i < last; ++i) {
        const auto button = serverButton(serverlist[i], i < NewServers);
        const Size size = button->contentSize();
        // Counted from the start of the slice: even ones open a row on the left, odd ones fill its
        // right side. Three servers take two rows, the second half empty.
        const bool left = (i - first) % 2 == 0;
        if (left) {
            row = make<Panel>(Size{mServers->contentSize().width, size.height});
            mServers->append(row);
        }
        const float right = row->contentSize().width - size.width / 2;
        button->setPosition({left ? size.width / 2 : right, size.height / 2});
        row->addChild(button);
    }
}

std::shared_ptr<Button> UIServerList::serverButton(const ServerEntry& entry, bool isNew) {
    auto button = make<Button>(ItemNormal.picture);
    button->setName("btn");
    button->setTitle(entry.name);
    button->setTitleSize(22);
    setLook(*button, ItemNormal);
    button->setTouchEnabled(true);
    const Size size = button->contentSize();
    constexpr float MarkWidth = 48;
    // Leaves room for the dot and the mark: a button 280 wide gives its title 184.
    button->titleText().setFitWidth(size.width - 2 * MarkWidth);
    auto dot = createImage(Folder + "img_green.png");
    dot->setPosition({28, size.height / 2});
    button->addChild(dot, 1);
    if (isNew) {
        auto mark = createImage(Folder + "img_new.png");
        mark->setPosition({size.width - 26, size.height - 26});
        button->addChild(mark, 1);
    }
    // The entry is captured as a copy, so the button does not depend on serverlist or lastLogin.
    addCallBackToGUIButton(button.get(), [this, entry](Widget& touched) {
        selectServerButton(dynamic_cast<Button&>(touched), entry);
    });
    return button;
}

void UIServerList::selectServerButton(Button& button, const ServerEntry& entry) {
    for (const auto& row : mServers->items()) {
        for (const auto& child : row->children()) {
            auto* other = dynamic_cast<Button*>(child.get());
            // Captions lie in the same list, and their rows hold a label instead of a button.
            if (other == nullptr) continue;
            other->setTouchEnabled(true);
            setLook(*other, ItemNormal);
        }
    }
    button.setTouchEnabled(false);
    setLook(button, ItemFocus);
    selectServer = entry;
}

bool UIServerList::isNewServer(const std::string& name) const {
    // With fewer than four servers the range stops at the list's end.
    const auto end = serverlist.begin() + std::min(NewServers, serverlist.size());
    return std::any_of(serverlist.begin(), end,
                       [&](const ServerEntry& e) { return e.name == name; });
}

void UIServerList::onStart() {
    // Without a choice the server stays that was chosen before.
    if (selectServer) {
        ServerEntry::storeLast(*selectServer);
        if (auto* login = the<UIMgr>().get<UILoginEnter>()) login->updateTextServer(*selectServer);
    }
    close();
}

}  // namespace game
