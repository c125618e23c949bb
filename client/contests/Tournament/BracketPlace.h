#pragma once

#include <functional>
#include <memory>

#include "Tournament/CompetitionBracket.h"
#include "platform/Grounds.h"

class Art;
class Button;

// The board of a name in the bracket, in the colours of how he stands there.
class BracketBoard : public DrawnGround {
public:
    enum class State {
        Open,  // his match is still to come
        Won,
        Lost,
        Own,  // the player himself
        OwnLost,
        Awaited,  // who stands there is still to be found out
        Title     // the same for the champion
    };
    BracketBoard();
    void setState(State state);
    static const char* textColor(State state);
};

// A place in the bracket. The names of the last sixteen run downwards. In a layout:
//   <BracketPlace name="place8_" times="8" level="8" w="100" h="36"/>
class BracketPlace : public Node {
public:
    explicit BracketPlace(int level) : m_level(level) {}
    void init() override;
    void setContentSize(Size size) override;

    void showPlayer(const CompetitionBracket::Place& place, bool isOwn, bool isBacked);
    void showAwaited();
    void showFight();               // it is fought for now
    void showBets(bool isEnabled);  // on who will stand there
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
    std::shared_ptr<DrawnGround> m_disc[2];  // behind the fights that he has won: in a match lost, in others
    std::shared_ptr<Button> m_bets;
    std::shared_ptr<Art> m_fight, m_backed;
};
