#pragma once

#include <functional>

#include "Dialog.h"
#include "Item/ItemNode.h"

// A cell with a hero, his level and his stars.
class RecycleHeroItemView : public ItemNode {
public:
    using Handler = std::function<void(int heroId)>;
    explicit RecycleHeroItemView(Handler selectHandler)
        : ItemNode(0, std::nullopt, false), m_selectHandler(std::move(selectHandler)) {}
    void init() override;
    void setModel(int heroId);

private:
    Handler m_selectHandler;
};

// The dialog in which the player chooses the hero for a rebirth. Deputies are not offered.
class RecycleHeroChoosePanel : public Dialog {
public:
    struct Args {
        RecycleHeroItemView::Handler selectHandler;
    };
    explicit RecycleHeroChoosePanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/RebornChooseHero";
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
