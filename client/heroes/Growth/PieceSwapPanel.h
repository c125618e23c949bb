#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"

// Base class of the dialogs that exchange fragments for other fragments (碎片兑换). The player chooses how many he
// wants.
class PieceSwapPanel : public Dialog, public DepotObserver {
public:
    int64_t getCount() const { return m_count; }  // the number of fragments that the player wants
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    struct Rate {
        int from = 0, to = 0;  // item ids
        int price = 0;         // `from` items for one `to` item
    };
    // `texts` is the beginning of the text keys. They end with "_noneLeft", "_isMost", "_choose" and "_tooFew".
    explicit PieceSwapPanel(std::string texts);
    void start(const Rate& rate);
    virtual void exchange(int64_t count) = 0;

private:
    void tell(const char* what) const;
    int64_t max() const;
    void add(int64_t count);
    void refresh();

    const std::string m_texts;
    Rate m_rate;
    int64_t m_count = 0;
};
