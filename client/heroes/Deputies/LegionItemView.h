#pragma once

#include <functional>

#include "NodeView.h"

// A hero seen from the one whom he could serve.
class LegionItemView : public NodeView {
public:
    struct Args {
        int primaryId = 0;
        Size size{108, 146};
    };
    explicit LegionItemView(Args args);
    void setModel(int heroId);
    int getHeroId() const { return m_heroId; }
    void showFlag();  // why a recommended one can't come now
    // Each hears the hero.
    void setCancelHandler(std::function<void(int)> handler);
    void setSelectHandler(std::function<void(int)> handler);

protected:
    void initData() override;

private:
    Args m_args;
    int m_heroId = 0;
};
