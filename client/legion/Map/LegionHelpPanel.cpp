/*
 * Leads through the guide with a tab for each row of LegionMapGuideConfig and a page for each
 * entry of its photo list. Choosing a tab sets m_row and shows page 0, and the arrows ask for the
 * neighbouring page. All of them go through show, which alone checks the range and changes m_page.
 * A lesson's number picks both its picture and its text.
 */
#include "Dialog.h"
#include "Map/LegionMapManager.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Widgets.h"

// How a war is fought, page by page. On the way into the war the player can have it stay away from then on.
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
        // The box is ticked to keep the help away, while the setting says whether to show it,
        // hence the negation.
        option.setHandler([](bool isOff) { LegionMapManager::instance().setShowHelpWhenEnterMap(!isOff); });
        for (const LegionMapGuideConfig& row : LegionMapGuideConfig::rows()) {
            const std::string tab = "tep" + std::to_string(row.id);
            need<TabButton>(tab).setString(row.name);
            // The tab keeps the address of its row, so the table must not move its rows while the
            // panel is open.
            addTabButton(tab, need(tab), [this, &row] {
                m_row = &row;
                show(0);
                return true;
            });
        }
        // On page 0 this wraps round to the largest size_t, which show turns down as out of range.
        need("previous").onTap([this] { show(m_page - 1); });
        need("next").onTap([this] { show(m_page + 1); });
        // Comes last, as the tab's handler must exist to give m_row its first value.
        selectTabButton("tep1");
    }

private:
    void show(size_t page) {
        // What each lesson is about.
        static const std::map<int, const char*> kPictures{
            {1, "soldier-foot"}, {2, "standard"},      {3, "banner"},     {11, "city-barracks"}, {12, "city-barracks"},
            {13, "soldier-bow"}, {14, "soldier-foot"}, {15, "standard"},  {16, "water-clock"},   {17, "city-tower"},
            {31, "city-main"},   {32, "march"},        {33, "target"},    {34, "march"},         {35, "march"},
            {36, "fight"},       {37, "roll"},         {38, "city-main"}, {51, "city-wild"},     {52, "scaffold"}};
        if (!m_row || page >= m_row->photo.size()) return;
        m_page = page;
        const int lesson = m_row->photo[page];
        const auto picture = kPictures.find(lesson);
        constexpr float kLarge = 2;
        auto& art = need<Art>("photo");
        // A lesson without a picture still shows its text. The visibility set here also guards the
        // next line, which may read picture only when it was found.
        art.setVisible(picture != kPictures.end());
        if (art.isVisible()) art.setArt({.name = picture->second, .tones = "legion1", .scale = kLarge});
        need<Label>("text").setString(Serialize::text("LegionScene_guide" + std::to_string(lesson)));
        // Pages count from 0 but are shown from 1: page 0 of 3 reads 1/3 and has only the next
        // arrow.
        need<Label>("num").setString(std::to_string(page + 1) + "/" + std::to_string(m_row->photo.size()));
        need("previous").setVisible(page > 0);
        need("next").setVisible(page + 1 < m_row->photo.size());
    }

    const Args m_args;
    const LegionMapGuideConfig* m_row = nullptr;
    size_t m_page = 0;
};
REGISTER_DIALOG(LegionHelpPanel, "Map.LegionHelpPanel");
