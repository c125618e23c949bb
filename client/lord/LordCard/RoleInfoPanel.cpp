#include <optional>

#include "Dialog.h"
#include "LordCard/BaseInfoNode.h"

namespace {
// The second page of the card. It only says that results are in the battle reports.
struct RoleBattleNode : NodeView {
    RoleBattleNode() { fileName = "MenuScene/NodeUI/RoleBattle"; }
};
}  // namespace

// A lord's card (君主信息), for the player's own lord and for others.
class RoleInfoPanel : public Dialog, public FriendObserver {
public:
    struct Args {
        int64_t id = 0;
        FIELDS(id);
    };
    explicit RoleInfoPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/RoleInformationMain"; }

    void onGetFriendDetail(const msg::msgs10907& reply) override {
        // The reply can belong to an earlier request, for example for a card that was closed.
        if (reply.friend_detail().id() != m_args.id || m_card) return;
        m_card = reply;
        need("qieye").setVisible(m_args.id == GamePlayer::instance().getPlayerID());
        selectTabButton("base");
    }

protected:
    void initNode() override {
        observe(FriendManager::instance());
        need("qieye").setVisible(false);
        for (const auto& [button, page] : {std::pair("qieye.teb1", "base"), std::pair("qieye.teb2", "battle")})
            addTabButton(page, need(button), [this, page] { return m_card && openTabNode(page) != nullptr; });
        if (m_args.id > 0) FriendManager::instance().onGetFriendDetailRequest(m_args.id);
    }
    std::shared_ptr<Node> createTabNode(const std::string& name) override {
        if (name == "base") return create<BaseInfoNode>(*m_card);
        return create<RoleBattleNode>();
    }

private:
    const Args m_args;
    std::optional<msg::msgs10907> m_card;
};
REGISTER_DIALOG(RoleInfoPanel, "Player.RoleInfoPanel");
