#pragma once

#include "Dialog.h"
#include "Legion/FamilyManager.h"

// The dialog of the legions (军团). It shows the player's legion, or the list of all legions if he has none.
class FamilyPanel : public Dialog, public FamilyObserver {
public:
    struct Args {
        std::string tab;  // tab of the player's legion, see FamilyInfoTabNode
        FIELDS(tab);
    };
    explicit FamilyPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/FamilyMain"; }
    void onEnter() override;

protected:
    void initNode() override;

private:
    void onGetFamilyInfoChange(bool hasFamily) override;
    void showPage(const std::string& tab);
    const Args m_args;
    Node* m_place = nullptr;  // parent of the page
};

// Explains the advantages of a legion to players who have never been in one.
class FamilyFirstJoinPanel : public Dialog {
public:
    FamilyFirstJoinPanel() { fileName = "MenuScene/NodeUI/FamilyFirstJoin"; }

protected:
    void initNode() override { closeWith("know"); }
};
