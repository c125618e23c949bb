#pragma once

#include "Dialog.h"

// A question with yes and no. Both answers close it. Other questions derive from it, with a layout of their own.
class ConfirmPanel : public Dialog {
public:
    struct Args {
        std::string text;      // as it is
        std::string richText;  // with colour tags
        std::function<void()> okHandler, cancelHandler;
        std::string okBtnTxt, title;
        std::string fileName;  // another layout with the same children
    };
    explicit ConfirmPanel(Args args);

    virtual void setString(const std::string& richText, float width = 0);
    void setOkHandler(std::function<void()> handler) { m_args.okHandler = std::move(handler); }
    void setCancelHandler(std::function<void()> handler) { m_args.cancelHandler = std::move(handler); }
    void setBtnString(const std::string& ok, const std::string& cancel = {});

protected:
    void initNode() override;

    Args m_args;
};
void from_json(const nlohmann::json& json, ConfirmPanel::Args& args);

// Makes a layout higher by what its text needs beyond the room that it has there.
void growWithText(Node& layout, const Node& text, float room);

// Lets a child of a question do something and close it; optional children are skipped.
void closeOnTap(Dialog& dialog, std::string_view child, std::function<void()> handler = nullptr);
