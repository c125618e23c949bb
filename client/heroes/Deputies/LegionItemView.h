#pragma once

#include <functional>

#include "NodeView.h"

// The card of a hero in the dialogs for deputies (副将) and for hero queues. If there is a primary hero, the card marks
// a hero who has a bond with him.
class LegionItemView : public NodeView {
public:
    struct Args {
        int primaryId = 0;
        Size size{108, 146};
    };
    explicit LegionItemView(Args args);
    void setModel(int heroId);
    int getHeroId() const { return m_heroId; }
    void showFlag();  // marks a recommended hero who is missing or not free, for example in the line-up
    // The handlers receive the type of the hero.
    void setCancelHandler(std::function<void(int)> handler);
    void setSelectHandler(std::function<void(int)> handler);

protected:
    void initNode() override;

private:
    Args m_args;
    int m_heroId = 0;
};
