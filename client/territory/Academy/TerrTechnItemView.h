#pragma once

#include "Academy/TerrTechn.h"
#include "NodeView.h"

// A technology in the academy's list. It looks like a book.
class TerrTechnView : public NodeView, public TerrUpgradeObserver {
public:
    explicit TerrTechnView(TerrTechn& techn);
    void onEnter() override;
    void updateTime(int64_t leftTime) override;
    void refresh();

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    TerrTechn& m_techn;
};

// A layer of technologies. It looks like a shelf with books.
class TerrTechnItemView : public NodeView {
public:
    TerrTechnItemView(TerrTechnType type, int layer);
    void refresh();
    bool isAllTechnsLocked() const;

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    const int m_layer;
    const std::vector<TerrTechn*> m_techns;
    std::vector<TerrTechnView*> m_books;
};
