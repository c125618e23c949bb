#pragma once

#include "Dialog.h"
#include "Legion/FamilyManager.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// Base of dialogs about the player's legion: without one they close. They hold no part of it, but ask for it whenever
// it has changed.
class FamilyDialog : public Dialog, public FamilyObserver {
public:
    void initListener() override {
        observe(FamilyManager::instance());
        onMyFamilyChange();
    }

protected:
    virtual void refresh(const FamilyModel& family) = 0;
    // A button that counts down by one text, and says what it does by the other.
    void showPause(const char* name, const Pause& pause, const char* waiting, const char* ready) {
        auto& button = need<Button>(name);
        const int left = pause.getLeft();
        button.setEnabledLook(left == 0);
        button.setString(left > 0 ? Serialize::format(waiting, left) : Serialize::text(ready));
        if (left == 0) return;
        setTimer(1, [=, this, &pause] { showPause(name, pause, waiting, ready); }, name);
    }
    void onMyFamilyChange() override {
        if (const FamilyModel* family = FamilyManager::instance().getMyFamily()) refresh(*family);
    }
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }
};
