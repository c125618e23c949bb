#pragma once

#include <functional>
#include <memory>

#include "Item/ItemNode.h"
#include "Treasures/FabaoManager.h"
#include "View.h"

class BaseItemModel;

// True if the item causes a red dot on the bag's tab and on the home screen: a pack that can be opened now and can
// contain a hero, equipment, skill books or diamonds, enough fragments for a hero whom the player lacks, or a turntable
// ticket.
bool callsForUse(const BaseItemModel& item);

// A cell with an item of the bag and its level or stars, for the bag and for dialogs in which the player chooses one of
// his items.
class DepotItemView : public View, public FabaoObserver {
public:
    struct Info {
        std::shared_ptr<BaseItemModel> item;
        // Units that are already used elsewhere, for example in other slots; the cell shows only the rest.
        int64_t fcount = 0;
        bool aloneMode = false;  // true: the cell never shows a count
        bool isSelected = false;
    };
    using Handler = std::function<void(DepotItemView&)>;
    // The text below the cell.
    enum class Caption {
        None,
        Name,
        Worth  // the name and, for equipment, its first attribute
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
