#pragma once

#include "Dialog.h"
#include "Legion/FamilyManager.h"

// The dialog in which the player founds a legion, or changes the name or the declaration of his legion. It closes when
// the server has accepted the change.
class FamilyCreatePanel : public Dialog, public FamilyObserver {
public:
    enum class Mode {
        kCreate,
        kRename,
        kDescribe
    };
    struct Args {
        Mode mode = Mode::kCreate;
    };
    explicit FamilyCreatePanel(Args args) : m_mode(args.mode) { fileName = "MenuScene/NodeUI/FamilyCreation"; }

protected:
    void initNode() override;

private:
    void confirm();
    void onFamilySettingDone() override { close(); }
    void onGetFamilyInfoChange(bool) override { close(); }

    const Mode m_mode;
};
