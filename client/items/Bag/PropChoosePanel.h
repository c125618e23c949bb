#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"

class DepotItemView;

// Picks items of the bag for the slots of a feature, one or several.
class PropChoosePanel : public Dialog {
public:
    struct Answer {
        bool closes = false;
        std::string error;  // told to the player; the choice stays as it is
    };
    struct Args {
        std::function<bool(const BaseItemModel&)> checkHandler;  // which to offer; passive-skill books if absent
        std::map<int64_t, int64_t> reserved;                     // units that lie in slots already, by keyOf()
        DepotManager::Order compare;
        float spaceX = 5;
        std::string fileName = "MenuScene/NodeUI/RebornChooseHero";
        // A tap on an item, with how many are chosen and whether it is one of them. Without an error it is chosen, or
        // no longer chosen.
        std::function<Answer(const BaseItemModel& item, int chosen, bool isChosen)> selectHandler;
        // The confirm button, with the uids in the order of choice; false keeps the panel open.
        std::function<bool(const std::vector<int64_t>& uids, PropChoosePanel& panel)> confirmHandler;
    };
    explicit PropChoosePanel(Args args);

    // Copies are told apart by their uid, stacks by their item.
    static int64_t keyOf(const BaseItemModel& item);
    static std::vector<DepotManager::Choice> getItemList(const Args& args, bool alone = false);

protected:
    void initNode() override;

private:
    void showChoices();
    void onTap(DepotItemView& view);
    Args m_args;
    std::vector<DepotManager::Choice> m_choices;
    std::vector<int64_t> m_selected;  // uids, in their order
    bool m_isBestFirst = false;
};
