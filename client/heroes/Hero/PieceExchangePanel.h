#pragma once

#include "Depot/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"

// Turns pieces that fit every hero into those of one.
class PieceExchangePanel : public Dialog, public HeroObserver, public DepotObserver {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit PieceExchangePanel(Args args);
    // Not every quality has pieces that can be had so: then the player is told.
    static void openFor(const Hero& hero);
    int64_t getCount() const { return m_count; }  // of the hero's pieces that are chosen

    void onExchangePiece(int pieceId, int count) override;
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;

private:
    int64_t most() const;
    void add(int64_t count);
    void exchange();
    void refresh();

    Args m_args;
    int m_price = 0;  // of one piece
    int64_t m_count = 0;
    int64_t m_asked = 0;  // the bag may change before the reply
};
