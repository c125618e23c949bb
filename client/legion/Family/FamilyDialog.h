#pragma once

#include "Dialog.h"
#include "Family/FamilyManager.h"

// Base of dialogs about the player's legion: without one they close. They hold no part of it, but ask for it whenever
// it has changed.
class FamilyDialog : public Dialog, public FamilyObserver {
public:
    void onEnter() override {
        Dialog::onEnter();
        observe(FamilyManager::instance());
        onMyFamilyChange();
    }

protected:
    virtual void refresh(const FamilyModel& family) = 0;
    void onMyFamilyChange() override {
        if (const FamilyModel* family = FamilyManager::instance().getMyFamily()) refresh(*family);
    }
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }
};
