#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "NodeView.h"

class BaseItemModel;
class Hero;

// A hero with the slots for his equipment or treasure, as a row of a CultivatePanel.
class WearerView : public NodeView {
public:
    struct Info {
        int heroId = 0;
        int selectedPos = 0;  // the chosen slot, which shows a button to take off the item; 0: none
    };
    struct Handlers {
        std::function<void(int heroId, int pos)> tap, takeOff;
    };
    void setModel(const Info& info);

protected:
    // `slots` are the names of the slot nodes in the layout, in order.
    WearerView(const char* layout, std::vector<const char*> slots, Handlers handlers);
    virtual std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const = 0;  // null if the slot is empty
    void initNode() override;
    void refreshNode() override;

    Info m_info;

private:
    void tap(int pos) { m_handlers.tap(m_info.heroId, pos); }
    void tapHero();  // a tap beside the slots chooses his first item, unless one of his slots is chosen already

    const std::vector<const char*> m_slots;
    const Handlers m_handlers;
};
