#pragma once

#include "Dialog.h"
#include "Legion/FamilyManager.h"

// The door to everything about legions: the list of all of them for who has none, else his own.
class FamilyPanel : public Dialog, public FamilyObserver {
public:
    struct Args {
        std::string tab;  // of the player's legion, see FamilyInfoTabNode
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
    Node* m_place = nullptr;  // of the page
};

// Tells who was never in a legion what one is for.
class FamilyFirstJoinPanel : public Dialog {
public:
    FamilyFirstJoinPanel() { fileName = "MenuScene/NodeUI/FamilyFirstJoin"; }

protected:
    void initNode() override {
        need("know").onTap([this] { close(); });
    }
};
