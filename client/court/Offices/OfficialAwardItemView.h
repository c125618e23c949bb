#pragma once

#include <functional>

#include "NodeView.h"
#include "Offices/OfficialManager.h"

// A row for a lord in the lists of the court. Its button confers an office on him, hands over the throne to him or
// gives him a gift. In the dialog for jailing a lord, the row has no button.
class OfficialAwardItemView : public NodeView {
public:
    struct Info {
        OfficialSearchType types = OfficialSearchType::kJail;
        int officialId = OfficialType::kNone;                           // the office that the button confers
        std::function<void()> callFunc;                                 // called after each tap on the button
        std::function<void(const msg::msgmember& member)> btnCallBack;  // called by a tap on a button for gifts
    };
    OfficialAwardItemView();  // the row without a button
    explicit OfficialAwardItemView(Info info);
    // `isFound`: OfficialAwardPanel highlights the row of the lord whom the search has found.
    struct Model {
        msg::msgmember member;
        bool isFound = false;
        int64_t getId() const { return member.role_id(); }
    };
    void setModel(const Model& model);

protected:
    void initNode() override;

private:
    void confer();

    const Info m_info;
    msg::msgmember m_member;
};
