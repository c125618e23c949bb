/*
 * Lets the player pick a server in two steps: a group, then a tab inside that group. The panel
 * builds the group tabs once, and showGroup sorts the servers of the chosen group into lists,
 * rebuilds the side tabs from them and fills the slot with the suggested server. selectTab then
 * shows the list of one tab as ServerItemView cells, which it reuses between tabs. A tap on a cell
 * ends in select, which passes the server to the handler from the arguments and closes the dialog.
 */
#include "Login/ServerListPanel.h"

#include <algorithm>

#include "Login/LoginManager.h"
#include "Login/ServerZoomConfig.h"
#include "Serialize.h"
#include "platform/Canvas.h"
#include "platform/Palette.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ServerListPanel, "Login.ServerListPanel");
REGISTER_VIEW(ServerItemView, "Login.ServerItemView");

namespace {
// Draws a word on a small coloured plate.
std::shared_ptr<Texture> makeBadge(const std::string& word, Color ground, Color ink, Size size) {
    // Captures copies, because the texture receives this lambda while `word` is only a reference
    // to the caller's string.
    const auto draw = [=](Canvas& canvas) {
        canvas.roundBox(0, 0, size.width, size.height, 4);
        canvas.fillVerticalGradient(0, size.height, {mix(ground, kWhite, 0.1f), mix(ground, kBlack, 0.25f)});
        // The half-pixel inset keeps the one-pixel stroke, which is centred on its path, inside
        // the plate.
        canvas.roundBox(0.5f, 0.5f, size.width - 1, size.height - 1, 4);
        canvas.stroke({ink, 0.45f}, 1);
        canvas.text(word, size.width / 2, size.height / 2, std::min(15.f, size.height - 5), ink,
                    {.font = Font::SB, .align = 0.5f});
    };
    return std::make_shared<Texture>(Texture::Layers{draw}, size);
}
}  // namespace

void showServerState(Sprite& badge, ServerState state) {
    using namespace Palette;
    // The numeric value of ServerState picks the row, so the order of the rows must match the
    // enum.
    constexpr struct {
        const char* word;
        Color ground, text;
    } kLooks[] = {
        {"畅通", jade1, lit}, {"爆满", cinnabar1, lit}, {"维护", lacquer4, text2}, {"拥堵", rgb(0x9A6B1F), lit}};
    const size_t index = static_cast<size_t>(state);
    // A value outside the table leaves the badge unchanged. A negative one becomes a huge size_t
    // and fails here too.
    if (index < std::size(kLooks))
        badge.setImage(LoginUtil::getServerStateImage(state),
                       makeBadge(kLooks[index].word, kLooks[index].ground, kLooks[index].text, badge.getContentSize()));
}

// ---------------------------------------------------------------- a server

void ServerItemView::setModel(ServerPtr server) {
    // The new pointer is stored before the comparison. The same server again needs no redraw, and
    // a null server leaves the nodes as they are but makes taps do nothing.
    if (std::exchange(m_server, server) == server || !server) return;
    auto& mark = need<Sprite>("new");
    mark.setImage("LoginScene/new.png", makeBadge("新", Palette::cinnabar2, Palette::lit, mark.getContentSize()));
    mark.setVisible(server->isRecommand());
    const bool isOpen = server->getState() != ServerState::kMaintenance;
    const std::string area = Serialize::format("Login_servers_area", server->getIndexInGroup());
    // For a closed server no second colour tag follows, so the name stays grey like the area. The
    // name is escaped so that its characters can't act as tags.
    need<Label>("name").setRichText((isOpen ? "<A2>" : "<Gray>") + area + (isOpen ? "<A0> " : " ") +
                                    Label::escape(server->getName()));
    showServerState(need<Sprite>("state"), server->getState());
}

void ServerItemView::initNode() {
    setTouch({.onEnded =
                  [this](const Touch&) {
                      // A cell without a server or handler ignores the tap.
                      if (m_onSelect && m_server) m_onSelect(m_server);
                  },
              .isScale = false});
}

// ---------------------------------------------------------------- the list

void ServerListPanel::initNode() {
    const auto config = LoginUtil::getGroupConfig();
    const ServerPtr selected = LoginManager::instance().getLoginServer();
    const int defaultGroup = selected ? selected->getGroup() : kLoginDefaultGroupId;
    // The shorter column limits the count, so neither vector is read past its end. Without a
    // config there are no groups.
    const size_t groups = config ? std::min(config->name.size(), config->text.size()) : 0;
    // The first missing node ends the loop, so the layout must number its tabs from fenye1 without
    // gaps.
    for (size_t i = 0;; ++i) {
        auto* tab = find<TabButton>("tabs.fenye" + std::to_string(i + 1));
        if (!tab) break;
        tab->setVisible(groups > 1 && i < groups);  // the tabs are hidden if there is only one group
        if (!tab->isVisible()) continue;
        const int id = config->name[i];
        tab->setString(config->text[i]);
        // showGroup returns nothing, so the comma operator supplies the callback's result.
        m_groups.addTabButton(id, *tab, [this, id] { return showGroup(id), true; });
    }
    // With fewer than two groups no tab was registered, so the group is shown directly.
    if (groups > 1)
        m_groups.selectTabButton(defaultGroup);
    else
        showGroup(defaultGroup);
}

void ServerListPanel::showGroup(int groupId) {
    constexpr size_t kNumPerTab = 10;
    std::vector<ServerPtr> all, recommended, own;
    for (const ServerPtr& server : LoginManager::instance().getServerListWithSort()) {
        if (server->getGroup() != groupId) continue;
        all.push_back(server);
        if (server->isRecommand()) recommended.push_back(server);
        if (server->hasRole()) own.push_back(server);
    }
    // The current login server wins if it belongs to this group. Otherwise the last entry of the
    // first non-empty list is taken: own, recommended, then all. An empty group gives null.
    ServerPtr last = LoginManager::instance().getLoginServer();
    if (!last || last->getGroup() != groupId)
        last = !own.empty()           ? own.back()
               : !recommended.empty() ? recommended.back()
               : !all.empty()         ? all.back()
                                      : nullptr;

    // Both are emptied together, because addTab takes the index of a new tab from the size of
    // m_tabs.
    need<ScrollView>("typelist").clear();
    m_tabs.clear();
    addTab(Serialize::text("Login_servers_own"), own);
    addTab(Serialize::text("Login_servers_recommended"), recommended);
    // Adds the pages from the highest down. With 23 servers there are (23 + 9) / 10 = 3 pages,
    // captioned 21 to 23, 11 to 20 and 1 to 10. An empty group adds none.
    for (size_t page = (all.size() + kNumPerTab - 1) / kNumPerTab; page > 0; --page) {
        const size_t first = (page - 1) * kNumPerTab, end = std::min(first + kNumPerTab, all.size());
        addTab(Serialize::format("Login_servers_range", first + 1, end),
               {all.begin() + static_cast<ptrdiff_t>(first), all.begin() + static_cast<ptrdiff_t>(end)});
    }

    // A new account gets the recommended server here.
    need<Label>("lastZone.caption")
        .setString(Serialize::text(last && last->hasRole() ? "Login_servers_last" : "Login_servers_recommended"));
    // The slot is emptied first, or cells would pile up with each change of group.
    Node& slot = need("lastZone.zone");
    slot.removeAllChildren();
    if (last) {
        auto& cell = slot.add(create<ServerItemView>());
        cell.setModel(last);
        cell.setSelectHandler([this](const ServerPtr& server) { select(server); });
        cell.setPosition(slot.getContentSize().width / 2, slot.getContentSize().height / 2);
    }
    // Opens the recommended tab. Index 1 is valid even for an empty group, since the first two
    // tabs are added unconditionally.
    selectTab(1);
}

void ServerListPanel::addTab(const std::string& caption, std::vector<ServerPtr> servers) {
    auto tab = std::make_shared<TabButton>(caption, TabButton::Kind::Side, Size{116, 54});
    // The index is captured before push_back, so it equals the position that the tab gets below.
    tab->onTap([this, index = m_tabs.size()] { selectTab(index); });
    need<ScrollView>("typelist").pushNode(tab, {116, 61});
    m_tabs.push_back({tab, std::move(servers)});
}

void ServerListPanel::selectTab(size_t index) {
    for (size_t i = 0; i < m_tabs.size(); ++i) setButtonSelected(*m_tabs[i].node, i == index);
    // The index isn't checked, so callers must pass one that exists in m_tabs.
    const std::vector<ServerPtr>& servers = m_tabs[index].servers;
    auto& grid = need<ScrollView>("zoneScrollView");
    // Cells are only reused when the list doesn't shrink. Going from 3 to 10 servers keeps 3 cells
    // and creates 7; going back discards all 10 and creates 3.
    if (m_cells.size() > servers.size()) {
        grid.clear();
        m_cells.clear();
    }
    for (size_t i = 0; i < servers.size(); ++i) {
        if (i == m_cells.size()) {
            m_cells.push_back(create<ServerItemView>());
            m_cells.back()->setSelectHandler([this](const ServerPtr& server) { select(server); });
            grid.pushNode(m_cells.back(), {256, 70}, 3);
        }
        m_cells[i]->setModel(servers[i]);
    }
}

void ServerListPanel::select(const ServerPtr& server) {
    // Without a handler a tap has no effect and the dialog stays open.
    if (!m_args.selectHandler) return;
    m_args.selectHandler(server);
    close();
}
