#pragma once

#include <functional>
#include <memory>

#include "Tournament/CompetitionBracket.h"
#include "platform/Grounds.h"

class Art;
class Button;
class Label;

// The board behind a lord's name in the bracket. Its colours show whether he has won or lost.
class BracketBoard : public DrawnGround {
public:
    enum class State {
        Open,  // his match hasn't been decided yet
        Won,
        Lost,
        Own,  // the player's own lord
        OwnLost,
        Awaited,  // a place whose lord isn't known yet
        Title     // the place of the champion, while he isn't known yet
    };
    BracketBoard();
    void setState(State state);
    static Color textColor(State state);
};

// A place in the bracket. On the level of the last sixteen lords, names are written from top to bottom. In a layout:
//   <BracketPlace name="place8_" times="8" level="8" w="100" h="36"/>
class BracketPlace : public Node {
public:
    explicit BracketPlace(int level) : m_level(level) {}
    void init() override;
    void setContentSize(Size size) override;

    void showPlayer(const CompetitionBracket::Place& place, bool isOwn, bool isBacked);
    void showAwaited();
    void showFight();               // the match for this place is being fought
    void showBets(bool isEnabled);  // shows the button 竞猜, for bets on the match for this place
    void setHandlers(std::function<void(int64_t roleId)> onPlayer, std::function<void()> onBets);

private:
    enum class Kind {
        Board,
        Fight,
        Bets
    };
    void show(Kind kind);
    void setBoard(BracketBoard::State state, const std::string& name);
    bool runsDown() const { return m_level == 16; }

    const int m_level;
    int64_t m_roleId = 0;
    std::shared_ptr<BracketBoard> m_board;
    std::shared_ptr<Label> m_name, m_wins;
    // The disc behind the number of won fights: [1] if the lord has lost the match, otherwise [0].
    std::shared_ptr<DrawnGround> m_disc[2];
    std::shared_ptr<Button> m_bets;
    std::shared_ptr<Art> m_fight, m_backed;
};
