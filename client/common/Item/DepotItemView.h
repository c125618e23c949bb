#pragma once

#include <functional>
#include <memory>

#include "Item/ItemNode.h"
#include "Treasures/FabaoManager.h"
#include "View.h"

class BaseItemModel;

// A cell of the bag's grids and of the choosers: an entry of the bag with what grew on it. Lists show other entries in
// the same cell.
class DepotItemView : public View, public FabaoObserver {
public:
    struct Info {
        std::shared_ptr<BaseItemModel> item;
        int64_t fcount = 0;      // units that are reserved elsewhere
        bool aloneMode = false;  // each unit has a cell of its own
        bool isSelected = false;
    };
    using Handler = std::function<void(DepotItemView&)>;
    explicit DepotItemView(Handler onTap) : m_onTap(std::move(onTap)) {}

    void init() override;
    void onEnter() override { observe(FabaoManager::instance()); }
    void onFabaoDataChanged(int64_t uid) override;

    void setModel(const Info& info);
    void setSelected(bool selected);
    void showTipsWhenHeld() { m_cell->setTouchEnable(true); }
    void refresh();
    const std::shared_ptr<BaseItemModel>& getItem() const { return m_info.item; }

private:
    Info m_info;
    Handler m_onTap;
    std::shared_ptr<ItemNode> m_cell;
    std::shared_ptr<Node> m_owned;
};
