#pragma once

#include "Dialog.h"
#include "UI/ConfirmPanel.h"

// Asks the player whether he wants to pay a price. With `notips`, the dialog has a checkbox that skips further
// questions of this kind until the client ends or restarts.
class CostConfirmPanel : public Dialog {
public:
    struct Args {
        int64_t cost = 0;
        int costId = 0;  // item id of the currency; 0: diamonds
        std::string title;
        std::string desc;      // the question; can contain colour tags
        std::string note;      // a line below the price
        std::string simple;    // a question without a price, instead of `desc`
        float width = 0;       // maximum width of `simple`; 0: as in the layout
        std::string notips;    // key under which "don't ask again" is remembered; "": the dialog has no such checkbox
        std::string fileName;  // another layout with the same children
        std::function<void()> okHandler, cancelHandler;
        // Called before `okHandler`. Returns false if the question is outdated. The dialog then closes without calling
        // `okHandler`, and a tip says that nothing was paid. After a question without a price, `check` itself gives the
        // reason.
        std::function<bool()> check;
        // In JSON arguments, `costId` can also be called "itemId", and `desc` can also be called "descText".
        FIELDS(cost, named("itemId", costId), costId, title, named("descText", desc), desc, note, simple, width, notips,
               fileName);
    };
    explicit CostConfirmPanel(Args args);

    // Returns true if the player has ticked "don't ask again" and confirmed a question with this key.
    static bool existNoTipsKey(const std::string& key);

    void setOkHandler(std::function<void()> handler) { m_args.okHandler = std::move(handler); }
    void setString(const std::string& richText);
    void setCost(int64_t cost);
    void setTimeString(const std::string& text, const std::string& colorId = {});
    virtual void setSimpleString(const std::string& richText, float width = 0);
    void setBtnString(const std::string& ok, const std::string& cancel = {});

protected:
    void initNode() override;
    void onOpen() override;
    void confirm();

    Args m_args;

private:
    TextRoom m_room;
};
