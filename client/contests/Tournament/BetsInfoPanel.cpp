/*
 * Lists the player's bets with the latest first and lets him add tokens to them. The panel draws
 * the bets that the tournament already knows, then requests them; the reply and each placed bet
 * lead back to refresh(). Each row keeps a copy of its bet, writes both possible returns and picks
 * its marks from the bet's state. The button of a row opens BetsBuyPanel with that copy.
 */
#include <algorithm>

#include "NodeView.h"
#include "Serialize.h"
#include "Tournament/BetsPanel.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

namespace {

// A row for one of the player's bets, with its result.
class BetsBuyItemView : public NodeView {
public:
    BetsBuyItemView() { fileName = "GameScene/NodeUI/CompetitionMyBetsItem"; }
    void setModel(const CompetitionBet& bet) {
        m_bet = bet;
        const auto write = [this](const char* label, const std::string& text) { need<Label>(label).setString(text); };
        write("name", bet.roleName);
        write("leixing", Serialize::text("Competition_bet" + std::to_string(bet.betType)));
        write("daoju", std::to_string(bet.betNum));
        // Both returns are worked out from the tokens of this bet alone. Each call gives two
        // parts, which are joined into one text.
        const auto [right, rightItem] = CompetitionManager::getSucessBetReturn(bet.betNum);
        const auto [wrong, wrongItem] = CompetitionManager::getFailBetReturn(bet.betNum);
        write("jifen1", right + rightItem);
        write("jifen2", wrong + wrongItem);
        showState();
    }

protected:
    void initNode() override {
        // m_bet is read at the time of the tap, so the handler set once here also fits a bet that
        // setModel() stores later.
        need("zhuwei").onTap([this] { g_scene->openDialog<BetsBuyPanel>({.bet = m_bet}); });
    }

private:
    // The button and the "limit" text never show together. An open bet that can't take more tokens
    // shows the text: one wording if its own betting stage is running now, another if it isn't. A
    // settled bet shows "won" or "lost" instead.
    void showState() {
        using State = CompetitionBet::State;
        const bool isOpen = m_bet.state == State::kbeforeFight;
        const bool isNow = tournament().getBateState() == m_bet.betType, canAdd = tournament().canAddTo(m_bet);
        need("zhuwei").setVisible(canAdd);
        need("limit").setVisible(isOpen && !canAdd);
        need<Label>("limit").setString(Serialize::text(isNow ? "Competition_betLimit" : "Competition_betWaits"));
        need("won").setVisible(m_bet.state == State::kFightWin);
        need("lost").setVisible(m_bet.state == State::kFightFail);
    }
    CompetitionBet m_bet;
};
REGISTER_VIEW(BetsBuyItemView, "Competition.BetsBuyItemView");

}  // namespace

// The list of the player's bets (我的竞猜) on the tournament that he looks at.
class BetsInfoPanel : public Dialog, public CompetitionObserver {
public:
    explicit BetsInfoPanel(Args = {}) { fileName = "GameScene/NodeUI/CompetitionMyBets"; }

protected:
    void initNode() override {
        observe(tournament());
        refresh();
        tournament().onGetBatInfoRequest();
    }
    void onGetBatInfo() override { refresh(); }
    void onBetPlayer(const CompetitionBet&) override { refresh(); }
    // Nothing is drawn here; the list changes when the reply calls onGetBatInfo().
    void onCompetionStageChange() override { tournament().onGetBatInfoRequest(); }

private:
    void refresh() {
        std::vector<CompetitionBet> bets = tournament().getBetInfo();
        // Sorts the panel's own vector. Bets with the same time keep the order in which the
        // tournament gave them, so that they don't change places between redraws.
        std::ranges::stable_sort(bets, std::greater(), &CompetitionBet::time);
        auto& list = need<ScrollView>("scrollView");
        showRows<BetsBuyItemView>(list, std::move(bets));
        fitToList(*m_csNode, list);
        need<Label>("tokens").setString(Serialize::format("Competition_tokens", tournament().getBetNumLeft(),
                                                          CompetitionManager::getMaxBetBuyNum()));
    }
};
REGISTER_DIALOG(BetsInfoPanel, "Competition.BetsInfoPanel");
