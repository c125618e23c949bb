#pragma once

#include "Dialog.h"

// Makes the layout of a question higher if its text needs more than two lines. If the text is in a column with other
// nodes, the height of the whole column counts.
class TextRoom {
public:
    void fit(Node& layout, const Node& text);

private:
    float m_height = 0;  // the original height of the layout
};

// A question with the buttons "ok" (确定) and "cancel" (取消). Both close the dialog, and the × does the same as
// "cancel". If "cancel" has an effect, and the player may want to decide later, closeOnTap(panel, "close") makes the ×
// only close the dialog.
class ConfirmPanel : public Dialog {
public:
    struct Args {
        std::string text;      // plain text
        std::string richText;  // text with colour tags
        std::function<void()> okHandler, cancelHandler;
        std::string okBtnTxt, title;
        std::string fileName;  // another layout whose nodes have the same names
        FIELDS(text, richText, okBtnTxt, title, fileName);
    };
    explicit ConfirmPanel(Args args);

    virtual void setString(const std::string& richText, float width = 0);
    void setOkHandler(std::function<void()> handler) { m_args.okHandler = std::move(handler); }
    void setCancelHandler(std::function<void()> handler) { m_args.cancelHandler = std::move(handler); }
    void setBtnString(const std::string& ok, const std::string& cancel = {});

protected:
    void initNode() override;

    Args m_args;

private:
    TextRoom m_room;
};

// When the player taps this child, the dialog closes and then the handler is called. Does nothing if there is no such
// child.
void closeOnTap(Dialog& dialog, std::string_view child, std::function<void()> handler = nullptr);
