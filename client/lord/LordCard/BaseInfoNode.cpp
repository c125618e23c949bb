/*
 * Shows one lord's page from the server's reply, which the constructor copies into m_detail and
 * m_group. A lord found in MatchNpcConfig gets his name, level, icon, city count and heroes from
 * that table before anything is drawn. initNode then fills the parts that stay the same while the
 * page is open and connects the buttons. refresh fills those that can change, and for the player's
 * own lord it first reads them again from GamePlayer. Observers call it, or refreshRelationBtn
 * alone, when the player's attributes or the friend list change. m_isOwn decides between the `own`
 * and the `other` half of the layout.
 */
#include "LordCard/BaseInfoNode.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Elements/Marks.h"
#include "Item/ItemNode.h"
#include "Login/LoginManager.h"
#include "Looks/LookPictures.h"
#include "Looks/LordLook.h"
#include "Looks/PlayerPictures.h"
#include "LordCard/RoleHeroPanel.h"
#include "Match/MatchTier.h"
#include "Queues/QueueRenamePanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchNpcConfig.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/lord/PlayerTables.h"

namespace {

constexpr int kTitles = 4;  // titles that can be won in matches
constexpr float kStripText = 188;

// Sets the bar to part / whole in percent, for example 30 of 120 gives 25. A whole of 0 gives an
// empty bar and not a division by zero.
void setBar(ProgressBar& bar, double part, double whole) {
    bar.setPercent(whole > 0 ? static_cast<float>(part / whole * 100) : 0);
}

}  // namespace

// m_isOwn reads m_detail, which works because the class declares m_detail first and members are
// initialised in that order.
BaseInfoNode::BaseInfoNode(const msg::msgs10907& card)
    : m_detail(card.friend_detail()),
      m_group(card.role_group()),
      m_isOwn(m_detail.id() == GamePlayer::instance().getPlayerID()) {
    fileName = "MenuScene/NodeUI/RoleInformation";
    // Must run before initNode, which reads the matches and heroes from m_detail.
    takeNpc();
}

// Takes the data of a computer-controlled lord from MatchNpcConfig if he is in this table.
void BaseInfoNode::takeNpc() {
    const auto npc = MatchNpcConfig::find(m_detail.id());
    // The row counts only if its id is the one asked for; for other lords the server's data stays
    // as it is.
    if (!npc || npc->id != m_detail.id()) return;
    m_detail.set_name(npc->name);
    m_detail.set_level(npc->level);
    m_detail.set_icon(npc->icon);
    m_detail.mutable_battle_info()->set_city_num(std::ssize(npc->cityid));
    // The table's heroes replace those of the reply. Without this they would be appended to them.
    m_detail.clear_hero_list();
    for (const int id : npc->card_list) {
        msg::msghero& hero = *m_detail.add_hero_list();
        hero.set_type_id(id);
        hero.set_level(1);
        // A hero without a row in HeroConfig stays in the list, with the quality field unset.
        if (const auto row = HeroConfig::find(id)) hero.set_quality(row->quality);
    }
}

void BaseInfoNode::initNode() {
    need("own").setVisible(m_isOwn);
    need("other").setVisible(!m_isOwn);
    const auto post = FamilyPowerConfig::find(m_group.group_title());
    // A group id of 0 means that the lord has no legion. With a legion, the title from
    // FamilyPowerConfig follows its name; if the table has no row for the title, the name stands
    // alone.
    need<Label>("position")
        .setString(m_group.group_id() > 0 ? m_group.group_name() + (post ? post->title : "")
                                          : Serialize::text("Role_none"));
    ViewUtil::shrinkToWidth(need("position"), kStripText);
    need<Label>("qufuname").setString(LoginManager::instance().getServerAreaName(m_detail.server_id(), true));
    showMatches();
    // Nodes of the `other` half are filled just for other lords. The `own` half is filled in
    // refresh, since experience and looks can change while the page is open.
    if (!m_isOwn) showHeroes();
    initButtons();
}

void BaseInfoNode::refreshNode() {
    observe(GamePlayer::instance());
    observe(FriendManager::instance());
    refresh();
}

// Brings the changeable parts up to date. For the own lord, m_detail must be overwritten before
// the labels below read it, or they would show the values from the time of the request. For other
// lords the reply's values are shown again.
void BaseInfoNode::refresh() {
    if (m_isOwn) {
        m_detail.set_name(GamePlayer::instance().getRoleName());
        m_detail.set_icon(GamePlayer::instance().getIcon());
        m_detail.set_level(GamePlayer::instance().getLevel());
        showExperience();
        showLooks();
    }
    need<Label>("tips").setString(m_detail.name());
    constexpr float kBesideRename = 118;
    // The own name gets less room, because the rename button stands beside it.
    ViewUtil::shrinkToWidth(need("tips"), m_isOwn ? kBesideRename : kStripText);
    need<Label>("level").setString(std::to_string(m_detail.level()));
    constexpr float kLarge = 1.3f;
    need<Art>("icon").setArt(getPlayerFigure(m_detail.icon(), kLarge));
    refreshRelationBtn();
}

// The changes concern the player himself, so a card of another lord ignores them. The own card
// redraws whichever attribute has changed.
void BaseInfoNode::onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) {
    if (m_isOwn) refresh();
}

void BaseInfoNode::showMatches() {
    const msg::msgbattleinfo& info = m_detail.battle_info();
    const auto set = [this](const char* name, const std::string& text) { need<Label>(name).setString(text); };
    // The rank is kept within 1 to kMaxMatchRankLv, so that a lord whose rank is still 0 is shown
    // with tier 1 and the table lookup below gets a tier in range.
    const int64_t tier = std::clamp<int64_t>(info.cur_rank_level(), 1, kMaxMatchRankLv);
    const int needed = MatchTier::rowOf(tier).score;
    MatchTier::showBadge(need<Badge>("maquisicon"), tier);
    set("maquis", MatchTier::nameOf(tier));
    set("starnum", "X" + std::to_string(info.cur_star()));
    set("nextoffice", tier < kMaxMatchRankLv ? MatchTier::nameOf(tier + 1) : Serialize::text("Role_highest"));
    // At the highest tier there is no next one to show: the name lookup with tier + 1 is skipped
    // above and the node is hidden here.
    need("next").setVisible(tier < kMaxMatchRankLv);
    set("jifen", std::to_string(info.score()) + "/" + std::to_string(needed));
    setBar(need<ProgressBar>("jifenbar"), static_cast<double>(info.score()), needed);
    set("score", fmt::format("{:.2f}", info.pingfen()));
    set("kas", fmt::format("{}/{}/{}", info.kill(), info.assist(), info.city_num()));
    set("battletimes", std::to_string(info.match_num()));
    set("conwin", std::to_string(info.max_continue_win_num()));
    set("win", std::to_string(info.win_num()));
    set("junzhuwin", std::to_string(info.master_win_num()));
    set("max_maquis", MatchTier::nameOf(info.max_rank_level()));
    // At least 1, so that a lord without matches gets 0.00% and no division by zero. With 3 wins
    // in 8 matches the rate is 37.50%.
    const auto matches = static_cast<double>(std::max<int64_t>(info.match_num(), 1));
    set("winlv", fmt::format("{:.2f}%", 100 * static_cast<double>(info.win_num()) / matches));
    for (int id = 1; id <= kTitles; ++id) {
        Node& title = need("chenghao" + std::to_string(id));
        // The reply lists titles by id, and a title that isn't in the list counts as won 0 times.
        // Its medal is then gray.
        const auto won = std::ranges::find(info.title_num_list(), id, &msg::msgtitlenum::title_id);
        const int64_t count = won == info.title_num_list().end() ? 0 : won->title_num();
        title.need<Label>("num").setString("×" + std::to_string(count));
        title.need("medal").setGray(count <= 0);
        HelpTips::explainOnTap(title, Serialize::text("RoleInformation_evaluate"));
    }
}

void BaseInfoNode::showExperience() {
    const GamePlayer& player = GamePlayer::instance();
    // Null at the highest level, and also if the table has no row for the next level. Then the
    // label shows the experience without a goal, and the bar gets 1 of 1, which is full.
    const auto next =
        player.getLevel() < GamePlayer::kMaxLevel ? RoleLevelConfig::find(player.getLevel() + 1) : nullptr;
    const std::string exp = std::to_string(player.getExp());
    need<Label>("own.exp").setString(next ? exp + "/" + std::to_string(next->exp) : exp);
    setBar(need<ProgressBar>("own.expbar"), next ? static_cast<double>(player.getExp()) : 1,
           next ? static_cast<double>(next->exp) : 1);
}

void BaseInfoNode::showLooks() {
    // Kinds start at 1 and include kCount, and the layout needs a node `own.worn<kind>` for each
    // of them. initButtons runs over the same range.
    for (int kind = 1; kind <= static_cast<int>(PlayerEffectType::kCount); ++kind) {
        const auto type = static_cast<PlayerEffectType>(kind);
        showLookSmall(need("own.worn" + std::to_string(kind) + ".item"), type, wornLook(type));
    }
}

void BaseInfoNode::showHeroes() {
    need<Label>("other.count").setString(std::to_string(m_detail.hero_list_size()));
    // Sorts pointers, so the messages aren't copied and the order in m_detail stays. They point
    // into m_detail and are used just within this method.
    std::vector<const msg::msghero*> heroes;
    for (const msg::msghero& hero : m_detail.hero_list()) heroes.push_back(&hero);
    // The negated quality puts the best heroes first; among equals the lower type id comes first.
    std::ranges::sort(heroes, {}, [](const auto* hero) { return std::pair(-hero->quality(), hero->type_id()); });
    // The layout sets the number of cells: the loop ends at the first number without a node. Cells
    // beyond the last hero are hidden. Heroes beyond the last cell don't appear here, but the
    // count above includes them and the tap on the list shows them.
    for (size_t place = 1; Node* cell = find("other.hero" + std::to_string(place)); ++place) {
        cell->setVisible(place <= heroes.size());
        if (place > heroes.size()) continue;
        const msg::msghero& hero = *heroes[place - 1];
        auto& item = dynamic_cast<ItemNode&>(*cell);
        item.initHero(static_cast<int>(hero.type_id()), static_cast<int>(hero.level()), 0,
                      static_cast<int>(hero.quality()));
        // The tap is meant for `other.checkherolist`, which opens the whole list, and not for the
        // single hero.
        item.setTouchEnable(false);
    }
}

// ---------------------------------------------------------------- buttons

void BaseInfoNode::initButtons() {
    need("own.changeicon").onTap([] { g_scene->openDialog("Player.ChangeIconPanel"); });
    for (int kind = 1; kind <= static_cast<int>(PlayerEffectType::kCount); ++kind) {
        // Captures kind by value, since the loop variable is gone when the player taps. It is
        // passed on as the tab to open.
        need("own.worn" + std::to_string(kind)).onTap([kind] {
            g_scene->openDialog("Player.ChangeIconPanel", {{"tab", kind}});
        });
    }
    need("own.changename").onTap([] {
        constexpr int kLongest = 7, kPrice = 200;
        const std::string title = Serialize::text("Role_rename");
        g_scene->openDialog<QueueRenamePanel>(
            {.title = title,
             .maxLength = kLongest,
             .cost = kPrice,
             .desc = title,
             .renameHandler = [](const auto& name) { GamePlayer::instance().onModifyPlayerNameRequest(name); }});
    });
    // Builds the list at the tap from m_detail, so a computer-controlled lord shows the heroes
    // from his table. Stars are whole groups of kPhases in starlv; a group that is begun but not
    // complete adds no star.
    need("other.checkherolist").onTap([this] {
        RoleHeroPanel::Args args;
        for (const msg::msghero& hero : m_detail.hero_list()) {
            args.heroes.push_back({.heroId = static_cast<int>(hero.type_id()),
                                   .level = static_cast<int>(hero.level()),
                                   .stars = static_cast<int>(hero.starlv() / HeroUtil::kPhases),
                                   .quality = static_cast<int>(hero.quality())});
        }
        g_scene->openDialog<RoleHeroPanel>(std::move(args));
    });
    need("other.addfriend").onTap([this] { befriend(); });
    need("other.addblacklist").onTap([this] { FriendManager::instance().onAddBlackFriendRequest(m_detail.id()); });
}

// Sets the two buttons for another lord by his relation to the player. A friend can be talked to,
// someone else can be asked, and the button looks disabled while a request to him is noted in
// FriendManager. Both buttons disappear for a blocked friend. It runs on each redraw and on each
// change of the friend list.
void BaseInfoNode::refreshRelationBtn() {
    if (m_isOwn) return;
    const Friend* known = FriendManager::instance().getFriend(m_detail.id());
    const bool isFriend = known && known->isFriend(), isBlocked = isFriend && known->isBlackFriend();
    need<Button>("other.addfriend").setString(Serialize::text(isFriend ? "Role_talk" : "Role_befriend"));
    need<Button>("other.addfriend").setEnabledLook(isFriend || !FriendManager::instance().hasAsked(m_detail.id()));
    need("other.addfriend").setVisible(!isBlocked);
    need("other.addblacklist").setVisible(!isBlocked);
}

// One button has two uses, as its text says: it sends a request to a lord who isn't a friend and
// opens the chat with one who is. The relation is looked up again at the tap, so it is current
// even if it has changed since the page was drawn.
void BaseInfoNode::befriend() {
    const Friend* known = FriendManager::instance().getFriend(m_detail.id());
    if (!known || !known->isFriend() || known->isBlackFriend())
        FriendManager::instance().onApplyAddFriendRequest(m_detail.id());
    else if (g_scene->getDialog("FriendPanel"))
        g_scene->showTipByKey("Role_friendsOpen");
    else
        g_scene->openDialog("Friend.FriendPanel", {{"tabIndex", "friend"}, {"defaultFriendId", m_detail.id()}});
}
