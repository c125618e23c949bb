#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "NodeView.h"

// An item in RoleChangePlayerItemChoicePanel, with a short text below it, for example how many days the look lasts.
class RoleChangePlayerItemChoiceItemView : public NodeView {
public:
    RoleChangePlayerItemChoiceItemView(int itemId, const std::string& note, std::function<void(int itemId)> choose);
    void setSelect(bool isSelected);
    void refreshCount();
    int getId() const { return m_itemId; }

private:
    const int m_itemId;
    const std::string m_note;
    const std::function<void(int)> m_choose;

    void initNode() override;
};

// Lets the player choose the item with which he unlocks a look or activates a drum hammer (使用道具).
class RoleChangePlayerItemChoicePanel : public Dialog, public DepotObserver {
public:
    struct Args {
        std::vector<std::pair<int, int>> listData;  // item id and days; -1 days: forever
        FIELDS(listData);
    };
    explicit RoleChangePlayerItemChoicePanel(Args args);
    void itemUpdate(const RewardList&) override;

protected:
    void initNode() override;

private:
    void choose(int itemId);
    void use();

    const Args m_args;
    std::vector<RoleChangePlayerItemChoiceItemView*> m_cells;
    int m_chosen = 0;
};
