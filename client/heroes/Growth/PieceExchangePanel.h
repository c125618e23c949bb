#pragma once

#include "Growth/PieceSwapPanel.h"
#include "Hero/HeroManager.h"

// Turns pieces that fit every hero into those of one.
class PieceExchangePanel : public PieceSwapPanel, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit PieceExchangePanel(Args args);
    // Not every quality has pieces that can be had so: then the player is told.
    static bool isFor(const Hero& hero);  // whether pieces that fit everybody become his
    static void openFor(const Hero& hero);

    void onExchangePiece(int pieceId, int count) override;

protected:
    void initNode() override;
    void exchange(int64_t count) override;

private:
    Args m_args;
    int m_price = 0;      // of one piece
    int64_t m_asked = 0;  // the bag may change before the reply
};
