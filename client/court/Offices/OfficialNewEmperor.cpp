/*
 * Shows who took the throne, with a portrait and a sentence that depends on how he got it. The
 * data are read once from OfficialManager on opening, so later changes don't alter an open notice.
 */
#include "Dialog.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The notice about a new emperor (新皇登基).
class OfficialNewEmperor : public Dialog {
public:
    OfficialNewEmperor() {
        fileName = "MenuScene/NodeUI/OfficialBeTheEmperor";
        maskOpacity = 255;
        isQuickExit = true;
        isAnnouncement = true;
        openSound = "TopArenaWin.mp3";
    }

protected:
    void initNode() override;
};
REGISTER_DIALOG(OfficialNewEmperor, "Official.OfficialNewEmperor");

void OfficialNewEmperor::initNode() {
    const auto& emperor = OfficialManager::instance().getCountryInfor();
    auto& figure = need<Sprite>("bg.emperor");
    figure.setTexture(officialPicture(emperor.name(), OfficialType::kEmperor, figure.getContentSize()));
    // Both names go into rich text, where special characters in them would act as markup. The
    // portrait takes the plain name.
    const std::string name = Label::escape(emperor.name()), legion = Label::escape(emperor.group_name());
    const std::string crowned = Serialize::format("Official_NewEmperor_2", name);
    // Any other flag gives the longer text, which puts the legion's sentence before the
    // coronation.
    const bool isHandedOver = emperor.flag() == static_cast<int>(OfficialReign::kemperorOld);
    need<Label>("bg.tip.text")
        .setRichText(isHandedOver ? crowned : Serialize::format("Official_NewEmperor_1", legion) + crowned);
    ViewUtil::pulse(need("bg.over"));
    need("bg").onTap([this] { close(); });
}
