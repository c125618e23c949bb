#pragma once

#include <functional>

#include "Dialog.h"
#include "Item/ItemNode.h"

// A hero with his level and stars, to be tapped.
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

// The player's heroes, deputies left out, for the slot of the one that is reborn.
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
