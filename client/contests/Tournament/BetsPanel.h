#pragma once

#include <vector>

#include "Dialog.h"
#include "Tournament/CompetitionManager.h"

// The dialog for bets (竞猜) on a match that hasn't been fought yet. The player chooses one of the two lords. He can
// add tokens to this bet later, but he can't choose the other lord.
class BetsPanel : public Dialog, public CompetitionObserver {
public:
    struct Args {
        int level = 16, index = 1;  // the match in the bracket, see CompetitionBracket
        FIELDS(level, index);
    };
    explicit BetsPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/CompetitionBets"; }

protected:
    void initNode() override;
    void onBetPlayer(const CompetitionBet&) override { refresh(); }
    void onGetBatInfo() override { refresh(); }

private:
    const CompetitionBet* findBet() const;
    void refresh();
    std::string getRefusal(int64_t playerId) const;
    void back(const CompetitionBracket::Player& player);

    const Args m_args;
    std::vector<CompetitionBracket::Player> m_players;
};

// Asks how many tokens the player wants to bet on a lord.
class BetsBuyPanel : public Dialog {
public:
    struct Args {
        CompetitionBet bet;  // with its orderId if the player adds tokens to an existing bet
    };
    explicit BetsBuyPanel(Args args = {}) : m_bet(std::move(args.bet)) {
        fileName = "GameScene/NodeUI/CompetitionMyBetsBuy";
    }

protected:
    void initNode() override;

private:
    void showCount(int64_t count);
    void buy();
    CompetitionBet m_bet;
};
