/*
 * Declares the carousel button, which keeps its type and selection but not the hero, so setModel()
 * has to be called again after a change.
 */
#pragma once

#include <functional>

#include "NodeView.h"
#include "UI/DragSelectContainer.h"

class Hero;

// A troop type in the carousel of SoilderTabNode.
class SoilderBtnView : public NodeView, public SelectableItem {
public:
    explicit SoilderBtnView(int type) : m_type(type) { fileName = "GameScene/NodeUI/HeroArmsItem"; }
    void setSelectHandler(std::function<void()> handler) { m_onSelect = std::move(handler); }
    void setModel(const Hero& hero);
    void setSelect(bool isSelected) override;
    void onScale(float scale) override;

private:
    const int m_type;
    bool m_isSelected = false;
    // May be empty; setSelect() tests it before the call.
    std::function<void()> m_onSelect;
};
