#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "NodeView.h"

class BaseItemModel;
class Hero;

// A hero with the slots in which he wears something.
class WearerView : public NodeView {
public:
    struct Info {
        int heroId = 0;
        int selectedPos = 0;  // of the chosen slot, from which things can be taken off; 0 for none
    };
    struct Handlers {
        std::function<void(int heroId, int pos)> tap, takeOff;
    };
    void setModel(const Info& info);

protected:
    // The names of the slots in the layout, from the first one on.
    WearerView(const char* layout, std::vector<const char*> slots, Handlers handlers);
    virtual std::shared_ptr<BaseItemModel> getWorn(const Hero& hero, int pos) const = 0;  // null for an empty slot
    void initNode() override;
    void refreshNode() override;

    Info m_info;

private:
    void tap(int pos) { m_handlers.tap(m_info.heroId, pos); }
    void tapHero();  // beside the slots: chooses the first thing that he wears

    const std::vector<const char*> m_slots;
    const Handlers m_handlers;
};
