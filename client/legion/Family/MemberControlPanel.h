#pragma once

#include "Family/FamilyDialog.h"

// What can be done about a member, beside the place where he was touched.
class MemberControlPanel : public FamilyDialog {
public:
    struct Args {
        int64_t memberId = 0;
        Vec place;
    };
    explicit MemberControlPanel(Args args);

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;

private:
    void showPosts();
    void askToExpel();
    void appoint(FamilyTitle title);
    void arrange(bool hasList);

    const Args m_args;
    std::string m_name;
};
