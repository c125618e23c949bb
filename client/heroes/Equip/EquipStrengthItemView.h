#pragma once

#include <functional>

#include "NodeView.h"

// A hero with what he wears.
class EquipStrengthItemView : public NodeView {
public:
    struct Info {
        int heroId = 0;
        int selectedPos = 0;  // of the chosen slot, which can be taken off; 0 for none
    };
    struct Handlers {
        std::function<void(int heroId, int pos)> tap, takeOff;
    };
    explicit EquipStrengthItemView(Handlers handlers) : m_handlers(std::move(handlers)) {
        fileName = "GameScene/NodeUI/EquipStrengthenHero";
    }
    void setModel(const Info& info);

protected:
    void initNode() override;
    void refreshNode() override;

private:
    Handlers m_handlers;
    Info m_info;
};
