#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"

class DepotItemView;

// A dialog (请选择) in which the player chooses one or more items of the bag, for example for the slots of another
// screen.
class PropChoosePanel : public Dialog {
public:
    struct Answer {
        bool closes = false;
        std::string error;  // shown as a tip; the selection doesn't change
    };
    struct Args {
        // Which items to offer; null: skill books for passive skills.
        std::function<bool(const BaseItemModel&)> checkHandler;
        std::map<int64_t, int64_t> reserved;  // units that are already in slots, by keyOf()
        DepotManager::Order compare;
        float spaceX = 5;
        std::string fileName = "MenuScene/NodeUI/RebornChooseHero";
        // Called when the player taps an item. `chosen` is the number of selected items, and `isChosen` is true if this
        // item is one of them. If the answer has no error and doesn't close the dialog, the item is selected or
        // deselected.
        std::function<Answer(const BaseItemModel& item, int chosen, bool isChosen)> selectHandler;
        // Called by the confirm button, with the uids in the order in which the player selected them. Returns false to
        // keep the dialog open.
        std::function<bool(const std::vector<int64_t>& uids, PropChoosePanel& panel)> confirmHandler;
    };
    explicit PropChoosePanel(Args args);

    // Returns the key for Args::reserved: the uid of an item that doesn't stack, otherwise the item id.
    static int64_t keyOf(const BaseItemModel& item);
    static std::vector<DepotManager::Choice> getItemList(const Args& args, bool alone = false);

protected:
    void initNode() override;

private:
    void showChoices();
    void onTap(DepotItemView& view);
    Args m_args;
    std::vector<DepotManager::Choice> m_choices;
    std::vector<int64_t> m_selected;  // uids in the order of selection
    bool m_isBestFirst = false;
};
