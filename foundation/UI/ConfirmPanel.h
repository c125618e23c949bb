#pragma once

#include "Dialog.h"

// Makes a question's layout higher by what its text, with the column that it may stand in, needs beyond the two lines
// that fit there.
class TextRoom {
public:
    void fit(Node& layout, const Node& text);

private:
    float m_height = 0;  // of the layout as it was made
};

// A question with yes and no. Both answers close it, and its X is a no, too: where that does something, and one may
// want to think about it, closeOnTap(panel, "close") gives it an X that only closes it. Other questions derive from it,
// with a layout of their own.
class ConfirmPanel : public Dialog {
public:
    struct Args {
        std::string text;      // as it is
        std::string richText;  // with colour tags
        std::function<void()> okHandler, cancelHandler;
        std::string okBtnTxt, title;
        std::string fileName;  // another layout with the same children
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

// Lets a child of a question do something and close it; optional children are skipped.
void closeOnTap(Dialog& dialog, std::string_view child, std::function<void()> handler = nullptr);
