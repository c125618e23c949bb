#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"

// Exchanges pieces for others, at a rate: the player chooses how many he wants.
class PieceSwapPanel : public Dialog, public DepotObserver {
public:
    int64_t getCount() const { return m_count; }  // of those that he wants
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    struct Rate {
        int from = 0, to = 0;  // items
        int price = 0;         // so many for one
    };
    // The texts begin with this: "_noneLeft", "_isMost", "_choose", "_tooFew".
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
