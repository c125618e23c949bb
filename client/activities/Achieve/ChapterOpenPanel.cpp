/*
 * Shows the title of a chapter on a scroll and closes the dialog when the layout's "open"
 * animation ends.
 */
#include "Achieve/ChapterOpenPanel.h"

#include "Achieve/AchieveTables.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Layout.h"

REGISTER_DIALOG(ChapterOpenPanel, "Achieve.ChapterOpenPanel");

// A missing id becomes 0.
void from_json(const nlohmann::json& json, ChapterOpenPanel::Args& args) { args.id = json.value("id", 0); }

ChapterOpenPanel::ChapterOpenPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ChapterBefore"; }

// An id without a row gives an empty title through missionRow. The characters count from 1, like
// the labels char1 to char4.
void ChapterOpenPanel::initNode() {
    constexpr int kCharacters = 4;
    const std::string& title = missionRow<RoleMissionConfig>(m_args.id).des_title;
    for (int i = 1; i <= kCharacters; ++i)
        need<Label>("content.char" + std::to_string(i)).setString(Text::getChar(title, i));
    // One above the highest order in the scene, so the scroll covers what is already open.
    setLocalZOrder(g_scene->getMaxLocalZOrder() + 1);
}

void ChapterOpenPanel::runOpenAnimation() {
    constexpr float kUnrolling = 0.5f, kRolled = 0.1f;
    Node& scroll = need("content");
    // The full size is copied before the first shrink; read later, it would already be the
    // narrowed one. With a width of 600, part 0 gives 60, part 0.5 gives 330 and part 1 gives 600.
    const auto unroll = [&scroll, size = scroll.getContentSize()](float part) {
        scroll.setContentSize({size.width * (kRolled + (1 - kRolled) * part), size.height});
    };
    // Narrowed at once, so that the scroll is not seen at full width before the tween starts.
    unroll(0);
    scroll.runAction(tween(kUnrolling, unroll).eased(Ease::SineOut));
    Layout::play(*m_csNode, "open", [this] { close(); });
    onOpen();
}
