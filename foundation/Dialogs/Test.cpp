#include "Dialog.h"

// A panel with one button, to try dialogs out. No feature opens it.
class Test : public Dialog {
public:
    Test() { fileName = "LoginScene/NodeUI/Test"; }

protected:
    void initNode() override {
        need("kapabutton1_2").onTap([this] { close(); });
    }
};
REGISTER_DIALOG(Test, "Dialogs.Test");
