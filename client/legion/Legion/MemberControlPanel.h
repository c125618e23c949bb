#pragma once

#include "Legion/FamilyDialog.h"

// The menu for a member of the legion: view him, expel him, or give him a post or a military rank. It opens beside the
// place that the player has tapped.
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
    enum class List {
        None,
        Posts,
        Ranks  // military ranks
    };
    void showList(List list);
    void askToExpel();
    void appoint(FamilyTitle title);
    void appointMilitary(const FamilyModel::Military& rank);
    void arrange();

    const Args m_args;
    std::string m_name;
    List m_list = List::None;
};
