#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Dialog.h"
#include "Login/LoginServer.h"
#include "NodeView.h"
#include "TerrTabGroupBehaviour.h"

class Sprite;

// Shows the picture of a server's state. If the picture is missing, the badge shows a word instead.
void showServerState(Sprite& badge, ServerState state);

// A server in ServerListPanel.
class ServerItemView : public NodeView {
public:
    using ServerPtr = std::shared_ptr<LoginServer>;
    ServerItemView() { fileName = "LoginScene/NodeUI/ZoneNode"; }
    void setModel(ServerPtr server);
    void setSelectHandler(std::function<void(ServerPtr)> handler) { m_onSelect = std::move(handler); }

protected:
    void initNode() override;

private:
    ServerPtr m_server;
    std::function<void(ServerPtr)> m_onSelect;
};

// The dialog in which the player chooses a game server (选择服务器). It shows one group of servers at a time. The first
// two tabs contain the servers on which he has a role and the recommended ones, each further tab up to ten servers.
class ServerListPanel : public Dialog {
public:
    using ServerPtr = std::shared_ptr<LoginServer>;
    struct Args {
        std::function<void(ServerPtr)> selectHandler;
    };
    explicit ServerListPanel(Args args) : m_args(std::move(args)) { fileName = "LoginScene/NodeUI/SelectBigZoneUI"; }

protected:
    void initNode() override;

private:
    void showGroup(int groupId);
    void addTab(const std::string& caption, std::vector<ServerPtr> servers);
    void selectTab(size_t index);
    void select(const ServerPtr& server);

    struct Tab {
        std::shared_ptr<Node> node;
        std::vector<ServerPtr> servers;
    };
    Args m_args;
    TerrTabGroupBehaviour m_groups;
    std::vector<Tab> m_tabs;
    std::vector<std::shared_ptr<ServerItemView>> m_cells;
};
