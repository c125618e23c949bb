#include "Serialize.h"
#include "WarMap/WarEmbattlePanel.h"
#include "platform/Label.h"

// The last dialog before a march in the rescue war, where marches are free.
class RescuEmbattlePanel : public WarEmbattlePanel {
public:
    using Args = MarchOrder;
    explicit RescuEmbattlePanel(const Args& args) : WarEmbattlePanel(GameMapType::kRescueMap, args) {}

protected:
    void initBaseInfo() override {
        WarEmbattlePanel::initBaseInfo();
        need<Label>("bg3.troopstext").setString(Serialize::text("RescueMap_soldiers"));
    }
};
REGISTER_DIALOG(RescuEmbattlePanel, "RescueEmperor.RescuEmbattlePanel");
