#pragma once

#include <functional>

#include "NodeView.h"

// The card of a hero who can become a deputy (副将). It marks him if he has a bond with the primary hero.
class LegionItemView : public NodeView {
public:
    struct Args {
        int primaryId = 0;
        Size size{108, 146};
    };
    explicit LegionItemView(Args args);
    void setModel(int heroId);
    int getHeroId() const { return m_heroId; }
    void showFlag();  // shows why a recommended hero isn't available
    // The handlers receive the type of the hero.
    void setCancelHandler(std::function<void(int)> handler);
    void setSelectHandler(std::function<void(int)> handler);

protected:
    void initData() override;

private:
    Args m_args;
    int m_heroId = 0;
};
