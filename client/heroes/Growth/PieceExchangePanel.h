#pragma once

#include "Growth/PieceSwapPanel.h"
#include "Hero/HeroManager.h"

// Exchanges universal fragments (万能碎片) for the fragments of one hero.
class PieceExchangePanel : public PieceSwapPanel, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit PieceExchangePanel(Args args);
    // Universal fragments can only be exchanged for fragments of heroes of certain qualities. For other heroes,
    // openFor() shows a tip.
    static bool isFor(const Hero& hero);
    static void openFor(const Hero& hero);

    void onExchangePiece(int pieceId, int count) override;

protected:
    void initNode() override;
    void exchange(int64_t count) override;

private:
    Args m_args;
    int m_price = 0;      // universal fragments for one fragment of the hero
    int64_t m_asked = 0;  // the requested fragments, stored because the bag may change before the reply
};
