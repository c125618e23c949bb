#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Dialog.h"
#include "Login/LoginServer.h"
#include "NodeView.h"
#include "TerrTabGroupBehaviour.h"

class Sprite;

// The badge of a server's state: its picture, else its word.
void showServerState(Sprite& badge, ServerState state);

// One server of the list.
class ServerItemView : public NodeView {
public:
    using ServerPtr = std::shared_ptr<LoginServer>;
    ServerItemView() { fileName = "LoginScene/NodeUI/ZoneNode"; }
    void setModel(ServerPtr server);
    void setSelectHandler(std::function<void(ServerPtr)> handler) { m_onSelect = std::move(handler); }

protected:
    void initTouchEvent() override;

private:
    ServerPtr m_server;
    std::function<void(ServerPtr)> m_onSelect;
};

// Picks the game server to enter: a group at a time, by tabs of ten servers.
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
