#pragma once

#include "Dialog.h"
#include "UI/ConfirmPanel.h"

// A question with a price. The player may decline further questions of a kind for the rest of the run.
class CostConfirmPanel : public Dialog {
public:
    struct Args {
        int64_t cost = 0;
        int costId = 0;  // item id of the price; diamonds when absent
        std::string title;
        std::string desc;      // the question, with colour tags
        std::string note;      // a line below the price
        std::string simple;    // a plain question without a price
        float width = 0;       // at which that wraps; 0: as the layout says
        std::string notips;    // key of the box by which the player declines further questions
        std::string fileName;  // another layout with the same children
        std::function<void()> okHandler, cancelHandler;
        // Asked at OK: is there still something to pay for? The offer may have gone while the question stood there.
        std::function<bool()> check;
        // Tables know two of them by older names, too.
        FIELDS(cost, named("itemId", costId), costId, title, named("descText", desc), desc, note, simple, width, notips,
               fileName);
    };
    explicit CostConfirmPanel(Args args);

    // Whether the player declined questions of this kind.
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
