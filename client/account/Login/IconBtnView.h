#pragma once

#include <functional>

#include "NodeView.h"
#include "UI/DragSelectContainer.h"

// A portrait in the carousel of CreateRoleScene. The selected portrait is hidden, because the scene shows it large.
class IconBtnView : public NodeView, public SelectableItem {
public:
    explicit IconBtnView(int id) : m_id(id) { fileName = "MenuScene/NodeUI/CreateRoleSceneItem"; }
    void setSelectHandler(std::function<void()> handler) { m_onSelect = std::move(handler); }
    void setSelect(bool isSelected) override;
    void setModel(int id);

    // Returns the quality whose frame has the colour of the lord's soldiers in CreateRoleScene.
    static int qualityOf(int id) { return id == 1 ? 2 : id == 2 ? 3 : 6; }

protected:
    void initNode() override { setModel(m_id); }

private:
    int m_id;
    std::function<void()> m_onSelect;
};
