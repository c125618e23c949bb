#pragma once

#include "Dialog.h"
#include "Legion/FamilyManager.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// Base class of dialogs about the player's legion. refresh() is called when the dialog opens and after changes of the
// FamilyModel. The dialog closes when the player leaves the legion.
class FamilyDialog : public Dialog, public FamilyObserver {
public:
    void initListener() override {
        observe(FamilyManager::instance());
        onMyFamilyChange();
    }

protected:
    virtual void refresh(const FamilyModel& family) = 0;
    // Shows a pause on a button. During the pause the button is grey and shows the remaining seconds with the text
    // `waiting`; afterwards it shows the text `ready`.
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
