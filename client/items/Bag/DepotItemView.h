#pragma once

#include <functional>
#include <memory>

#include "Item/ItemNode.h"
#include "Treasures/FabaoManager.h"
#include "View.h"

class BaseItemModel;

// It can be opened now and holds a hero, or what heroes wear or learn; it is enough pieces of a hero whom the player
// lacks; or it turns the wheel to which the bag alone leads.
bool callsForUse(const BaseItemModel& item);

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
    // What stands below the cell.
    enum class Caption {
        None,
        Name,
        Worth  // and what a piece of equipment gives in the first place
    };
    explicit DepotItemView(Handler onTap, Caption caption = Caption::None)
        : m_onTap(std::move(onTap)), m_caption(caption) {}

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
    void refreshCaption();
    Handler m_onTap;
    const Caption m_caption;
    std::shared_ptr<ItemNode> m_cell;
    std::shared_ptr<Label> m_owned, m_name, m_worth;
};
