#pragma once

#include <vector>

#include "Dialog.h"
#include "Tournament/CompetitionManager.h"

// A match that is still to come: the player backs one of the two, and from then on only him.
class BetsPanel : public Dialog, public CompetitionObserver {
public:
    struct Args {
        int level = 16, index = 1;  // of the bracket that is on show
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

// How many tokens somebody is worth.
class BetsBuyPanel : public Dialog {
public:
    struct Args {
        CompetitionBet bet;  // with the order that it adds to, if there is one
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
