/*
 * Lists the best lords of the arena, with the player's own row apart from the list. The own row is
 * built at once from local data, while the list stays empty until the manager answers the request
 * through onGetArenaRank(). Both use the same row view, which keeps a copy of its lord because a
 * later tap needs it.
 */
#include "Arena/ArenaManager.h"
#include "Arena/ArenaPlayerInfoPanel.h"
#include "Elements/Rows.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The first fifty places of the arena (竞技场排行), and the player's own.
class ArenaRankListPanel : public Dialog, public ArenaObserver {
public:
    ArenaRankListPanel() { fileName = "MenuScene/NodeUI/ArenaMainRanking"; }
    void onGetArenaRank(const std::vector<BasePlayer>& players) override;

protected:
    void initNode() override;
};
REGISTER_DIALOG(ArenaRankListPanel, "Arena.ArenaRankListPanel");

class ArenaRankListItemView : public NodeView {
public:
    ArenaRankListItemView() { fileName = "MenuScene/NodeUI/ArenaMainRankingItem"; }
    void setModel(const BasePlayer& player, int place);

protected:
    void initNode() override;

private:
    bool isMine() const { return m_player.getId() == GamePlayer::instance().getPlayerID(); }
    BasePlayer m_player;
};
REGISTER_VIEW(ArenaRankListItemView, "Arena.ArenaRankListItemView");

void ArenaRankListItemView::setModel(const BasePlayer& player, int place) {
    // Has to come first, because isMine() reads m_player. Otherwise the row would be marked by the
    // lord it held before.
    m_player = player;
    need<RankRow>("see").setPlace(place, isMine());
    auto& icon = need<Sprite>("icon");
    setPlayerIconNodeImage(icon, player.getIcon(), player.getName());
    setPlayerEffectNodeTo(icon, player.getEffect());
    auto& name = need<Label>("name");
    name.setString(player.getName());
    name.setColorId(isMine() ? "G2" : "A0");
    need<Label>("level").setString(Serialize::format("Arena_RankList_level", player.getLevel()));
    // A power of 0 counts as having no defence, and a text replaces the number.
    need<Label>("fightnum")
        .setString(player.getPower() > 0 ? Serialize::format("Arena_RankList_power", player.getPower())
                                         : Serialize::text("Arena_noDefence"));
}

void ArenaRankListItemView::initNode() {
    const auto see = [this](const Touch&) {
        // Only a real lord other than the player has details to open. Guards have the id 0 and get
        // a tip, as does the player's own row, with a different text.
        if (m_player.getId() > 0 && !isMine()) return void(g_scene->openDialog<ArenaPlayerInfoPanel>({m_player}));
        g_scene->showTips(Serialize::text(isMine() ? "Arena_RankList_1" : "Arena_RankList_2"));
    };
    // The touch isn't swallowed, so the scroll view around the row can receive it too.
    need("see").setTouch({.onEnded = see, .isSwallow = false, .isScale = false});
}

void ArenaRankListPanel::initNode() {
    constexpr int kPlaces = 50;
    // Observing comes before the request at the end, so that the answer can't be missed.
    observe(ArenaManager::instance());
    onGetArenaRank({});
    const GamePlayer& player = GamePlayer::instance();
    // A BasePlayer takes its data from a record, so the player's own data is put into a message
    // first. The place isn't part of it and goes to setModel() separately.
    msg::msgcompetitive self;
    self.set_role_id(player.getPlayerID());
    self.set_name(player.getRoleName());
    self.set_icon(player.getIcon());
    self.set_effect(player.getEffect());
    self.set_level(player.getLevel());
    self.set_power(ArenaManager::powerOf(ArenaManager::instance().getDefence()));
    auto& row = need("own").add(create<ArenaRankListItemView>());
    row.setPlacement({});
    row.setModel(BasePlayer(self), ArenaManager::instance().getRankIndex());
    ArenaManager::instance().onGetArenaRankInfoRequest(1, kPlaces);
}

void ArenaRankListPanel::onGetArenaRank(const std::vector<BasePlayer>& players) {
    showRows<ArenaRankListItemView>(need("tray.ScrollView"), players);
}
