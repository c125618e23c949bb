/*
 * Takes a bet in two steps. BetsPanel shows the two lords of one match with a button for each, and
 * back() opens BetsBuyPanel with the existing bet or a new one. That dialog asks for the number of
 * tokens, sends the request and closes without waiting for the reply. When the tournament reports
 * the bet, BetsPanel draws its buttons again. findBet() looks the bet up each time instead of
 * keeping a pointer, so that buttons, refusals and the next dialog follow the current bets.
 */
#include "Tournament/BetsPanel.h"

#include "Item/CountSelector.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(BetsPanel, "Competition.BetsPanel");
REGISTER_DIALOG(BetsBuyPanel, "Competition.BetsBuyPanel");

// ---------------------------------------------------------------- BetsPanel: choice of a lord

void BetsPanel::initNode() {
    observe(tournament());
    using namespace CompetitionCalendar;
    need<Label>("title").setString(
        CompetitionTimeConfig::of(tournament().getServerType(), stageOf(m_args.level, KnockoutPart::kBets))
            ->stage_name);
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("Competition_BetsPanel_1"));
    const auto match = tournament().getBattleRank().getMatch(m_args.level, m_args.index);
    // The order of the two lords ties them to the nodes: m_players[0] belongs to "side1" and
    // "player1". This must be filled before refresh(), because findBet() reads both ids.
    m_players = {match.first.player, match.second.player};
    for (size_t i = 0; i < m_players.size(); ++i) {
        const CompetitionBracket::Player& player = m_players[i];
        const std::string number = std::to_string(i + 1);
        auto& portrait = need<Sprite>("player" + number);
        setPlayerIconNodeImage(portrait, player.icon, player.name);
        const Node& side = need("side" + number);
        side.need<Label>("name").setString(player.name);
        // The portrait isn't part of the side node, so it is added to the area that "look" reacts
        // to.
        side.need("look").addTouchArea(portrait);
        side.need("look").onTap([id = player.id] { g_scene->openDialog("Player.RoleInfoPanel", {{"id", id}}); });
    }
    refresh();
}

const CompetitionBet* BetsPanel::findBet() const {
    return tournament().getBetInfoWithRoleIds({m_players[0].id, m_players[1].id}, m_args.level);
}

void BetsPanel::refresh() {
    constexpr float kBesideTokens = 190, kWide = 322, kRim = 14, kFoot = 12;  // positions and widths of the buttons
    const CompetitionBet* bet = findBet();
    for (size_t i = 0; i < m_players.size(); ++i) {
        const Node& side = need("side" + std::to_string(i + 1));
        // Without a bet, both flags are false and both sides look alike. With a bet on the first
        // lord, side 1 is marked and offers more tokens, while side 2 hides its token text and its
        // button grows from 190 to 322 to fill that room.
        const bool isBacked = bet && bet->roleId == m_players[i].id, isOther = bet && !isBacked;
        side.need("chosen").setVisible(isBacked);
        side.need("tips").setVisible(!isOther);
        side.need<Label>("tips").setString(Serialize::format("Competition_tokens", tournament().getBetNumLeft(),
                                                             CompetitionManager::getMaxBetBuyNum()));
        auto& button = side.need<Button>("button");
        button.setContentSize({isOther ? kWide : kBesideTokens, button.getContentSize().height});
        button.setPlacement({.right = kRim, .bottom = kFoot});
        button.setString(Serialize::text(isBacked ? "Competition_addBet" : "Competition_back"));
        button.setKind(isBacked ? Button::Kind::Primary : Button::Kind::Secondary);
        onTapIf(button, [this, id = m_players[i].id] { return getRefusal(id); }, [this, i] { back(m_players[i]); });
    }
}

// An empty text means that the player may bet. The other lord is checked first, so that reason is
// given even if no tokens are left either.
std::string BetsPanel::getRefusal(int64_t playerId) const {
    if (const CompetitionBet* bet = findBet(); bet && bet->roleId != playerId)
        return Serialize::text("Competition_cantChange");
    return tournament().getBetNumLeft() > 0 ? "" : Serialize::text("Competition_noTokens");
}

void BetsPanel::back(const CompetitionBracket::Player& player) {
    const CompetitionBet* bet = findBet();
    // An existing bet is passed on whole, so that its order goes with it and tokens are added to
    // it. A new bet gets only what identifies the lord and the match; its betType is the level of
    // the match, which buy() later compares with the current stage.
    g_scene->openDialog<BetsBuyPanel>({.bet = bet ? *bet
                                                  : CompetitionBet{.roleId = player.id,
                                                                   .roleName = player.name,
                                                                   .betType = m_args.level,
                                                                   .index = m_args.index,
                                                                   .battleIndex = tournament().getBattleIndex()}});
}

// ---------------------------------------------------------------- BetsBuyPanel: number of tokens

void BetsBuyPanel::initNode() {
    need<Label>("text").setRichText(Serialize::format("Competition_buyFor", Label::escape(m_bet.roleName)));
    // Every count that the selector reports goes to showCount(), which renews the returns and the
    // price.
    need<CountSelector>("selector").start(tournament().getBetNumLeft(), [this](int64_t count) { showCount(count); });
    need("Button").onTap([this] { buy(); });
}

void BetsBuyPanel::showCount(int64_t count) {
    // Works with the count chosen now; tokens already on the bet aren't included in these returns.
    const auto [right, rightItem] = CompetitionManager::getSucessBetReturn(count);
    const auto [wrong, wrongItem] = CompetitionManager::getFailBetReturn(count);
    need<Label>("tip").setRichText(Serialize::format("Competition_returns", right, rightItem, wrong, wrongItem));
    need<Button>("Button").setPrice(Theme::drawing("ingot"), std::to_string(CompetitionManager::getBetOneCost(count)));
}

void BetsBuyPanel::buy() {
    // The stage can change while the dialog is open, so it is checked again at the tap. A bet of
    // type 16 is refused when the state is 8, and any bet when it is 0; the dialog then stays
    // open.
    if (tournament().getBateState() == 0 || tournament().getBateState() != m_bet.betType) {
        g_scene->showTipByKey("Competition_noBetStage");
        return;
    }
    // Replaces the number in this copy, so for an existing bet the request carries the tokens
    // chosen now and not the sum.
    m_bet.betNum = static_cast<int>(need<CountSelector>("selector").getCount());
    tournament().onBetPlayerRequest(m_bet);
    close();
}
