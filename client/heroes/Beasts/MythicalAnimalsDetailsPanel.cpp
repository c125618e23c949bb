#include "Beasts/BeastPanel.h"

// The dialog for a beast in the collection (神兽图鉴). It shows the attributes of this kind of beast at level 1 without
// stars. Speed, skill and star bonuses depend on the stars of the player's own beast.
class MythicalAnimalsDetailsPanel : public BeastPanel {
public:
    struct Args {
        int id = 0;
        std::vector<int> list;  // the beasts that the arrows show
        FIELDS(id, list);
    };
    explicit MythicalAnimalsDetailsPanel(Args args) : BeastPanel(args.id), m_list(std::move(args.list)) {
        fileName = "MenuScene/NodeUI/MythicalAnimalsBookDetails";
    }

protected:
    std::vector<int> getPages() const override { return m_list; }
    void show(const GameBeast& beast) override {
        constexpr int kLevel = 1, kStars = 0;
        for (const char* own : {"stars", "about.shuxing.button1", "about.shuxing.button2"}) need(own).setVisible(false);
        showAbout(beast, kLevel, beast.getAttrStr(kLevel, kStars, false));
    }

private:
    const std::vector<int> m_list;
};
REGISTER_DIALOG(MythicalAnimalsDetailsPanel, "GodBeast.MythicalAnimalsDetailsPanel");
