#include "Dialog.h"
#include "LegionWar/LegionMapManager.h"
#include "Serialize.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"

// The pages that explain the legion war (战场指南). They also open when the player enters the map, until he turns this
// off with a check box. The choice isn't saved.
class LegionHelpPanel : public Dialog {
public:
    struct Args {
        bool showLoginHintOption = false;
        FIELDS(showLoginHintOption);
    };
    explicit LegionHelpPanel(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionGuide"; }

protected:
    void initNode() override {
        auto& option = need<CheckBox>("option");
        option.setVisible(m_args.showLoginHintOption);
        option.setHandler([](bool isOff) { LegionMapManager::instance().setShowHelpWhenEnterMap(!isOff); });
        for (const LegionMapGuideConfig& row : LegionMapGuideConfig::rows()) {
            const std::string tab = "tep" + std::to_string(row.id);
            need<TabButton>(tab).setString(row.name);
            addTabButton(tab, need(tab), [this, &row] {
                m_row = &row;
                show(0);
                return true;
            });
        }
        need("cover").onTap([] {});  // prevents taps on the buttons in the pictures
        need("previous").onTap([this] { show(m_page - 1); });
        need("next").onTap([this] { show(m_page + 1); });
        selectTabButton("tep1");
    }

private:
    void show(size_t page) {
        if (!m_row || page >= m_row->photo.size()) return;
        m_page = page;
        const std::string lesson = std::to_string(m_row->photo[page]);
        showPicture("LegionScene/Guide/" + lesson);
        need<Label>("text").setString(Serialize::text("LegionScene_guide" + lesson));
        need<Label>("num").setString(std::to_string(page + 1) + "/" + std::to_string(m_row->photo.size()));
        need("previous").setVisible(page > 0);
        need("next").setVisible(page + 1 < m_row->photo.size());
    }

    // Shows the layout of the page. Some of these layouts have a hand that moves up and down.
    void showPicture(const std::string& layout) {
        constexpr float kWay = 6, kTime = 0.6f;
        Node& photo = need("photo");
        photo.removeAllChildren();
        if (!Layout::exists(layout)) return;
        const Layout::Samples samples;
        const auto picture = Layout::load(layout);
        photo.addChild(picture);
        picture->setPlacement({});
        if (Node* hand = picture->find("hand"))
            hand->runAction(repeatForever(sequence(moveBy(kTime, {0, kWay}).eased(Ease::SineInOut),
                                                   moveBy(kTime, {0, -kWay}).eased(Ease::SineInOut))));
    }

    const Args m_args;
    const LegionMapGuideConfig* m_row = nullptr;
    size_t m_page = 0;
};
REGISTER_DIALOG(LegionHelpPanel, "Map.LegionHelpPanel");
