#pragma once

#include <functional>

#include "NodeView.h"
#include "UI/DragSelectContainer.h"

// A portrait in the carousel of the role creation. The chosen one hides: it is shown large instead.
class IconBtnView : public NodeView, public SelectableItem {
public:
    explicit IconBtnView(int id) : m_id(id) { fileName = "MenuScene/NodeUI/CreateRoleSceneItem"; }
    void setSelectHandler(std::function<void()> handler) { m_onSelect = std::move(handler); }
    void setSelect(bool isSelected) override;
    void setModel(int id);

    // The frame in the colour of his country.
    static int qualityOf(int id) { return id == 1 ? 2 : id == 2 ? 3 : 6; }

protected:
    void initNode() override { setModel(m_id); }

private:
    int m_id;
    std::function<void()> m_onSelect;
};
