#pragma once

#include <functional>

#include "NodeView.h"
#include "Offices/OfficialManager.h"

// Somebody in a list of the court, and what can be done with him: given an office, the throne, a gift. Whom the prison
// is meant for has no button.
class OfficialAwardItemView : public NodeView {
public:
    struct Info {
        OfficialSearchType types = OfficialSearchType::kType8;
        int officialId = OfficialType::kType0;                          // that is given
        std::function<void()> callFunc;                                 // after a tap on the button
        std::function<void(const msg::msgmember& member)> btnCallBack;  // he is to get a gift
    };
    OfficialAwardItemView();  // for the prison
    explicit OfficialAwardItemView(Info info);
    // `isFound`: by his name.
    struct Model {
        msg::msgmember member;
        bool isFound = false;
    };
    void setModel(const Model& model);

protected:
    void initData() override;

private:
    void confer();

    const Info m_info;
    msg::msgmember m_member;
};
