#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Item/CountSelector.h"

// Base class of the dialogs in which the player chooses how many units of an item to sell, use or combine. The button
// "confirm" sends the request and closes the dialog. The bag shows the result.
class ItemCountUI : public Dialog {
public:
    struct Args {
        int64_t uid = 0;
        FIELDS(uid);
    };
    ItemCountUI(Args args, const char* layout);

protected:
    void initNode() override;
    virtual int64_t getLimit(const BaseItemModel& item) const { return item.getCount(); }
    virtual void onCount(int64_t /*count*/) {}
    virtual void confirm(BaseItemModel& item, int64_t count) = 0;
    std::shared_ptr<BaseItemModel> getItem() const { return DepotManager::instance().getItemByUid(m_args.uid); }

    CountSelector& selector() { return need<CountSelector>("selector"); }

    Args m_args;
};

class ItemSellUI : public ItemCountUI {
public:
    explicit ItemSellUI(Args args) : ItemCountUI(args, "MenuScene/NodeUI/DepotPropSell") {}

protected:
    void initNode() override;
    void onCount(int64_t count) override;
    void confirm(BaseItemModel& item, int64_t count) override;
};

class ItemUseUI : public ItemCountUI {
public:
    explicit ItemUseUI(Args args) : ItemCountUI(args, "MenuScene/NodeUI/DepotPropUse") {}
    static void use(BaseItemModel& item, int64_t count);

protected:
    void initNode() override;
    int64_t getLimit(const BaseItemModel& item) const override;
    void confirm(BaseItemModel& item, int64_t count) override { use(item, count); }
};

class ItemSynthesizeUI : public ItemUseUI {
public:
    using ItemUseUI::ItemUseUI;

protected:
    void initNode() override;
    int64_t getLimit(const BaseItemModel& item) const override;
    void confirm(BaseItemModel& item, int64_t count) override;
};
