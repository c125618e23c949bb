/*
 * Fills a scroll with the chapter's title and the first character of the player's name, then
 * widens it while the layout's own animation plays. The callback of that animation closes the
 * dialog, so no input is needed.
 */
#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "shared/activities/AchieveTables.h"

// Shows the title of a new chapter of the main missions on a scroll. The dialog closes by itself.
class ChapterOpenPanel : public Dialog {
public:
    struct Args {
        int id = 0;  // id of the chapter's main mission
        FIELDS(id);
    };
    explicit ChapterOpenPanel(Args args);

protected:
    void initNode() override;
    void runOpenAnimation() override;

private:
    const Args m_args;
};
REGISTER_DIALOG(ChapterOpenPanel, "Achieve.ChapterOpenPanel");

ChapterOpenPanel::ChapterOpenPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ChapterBefore"; }

void ChapterOpenPanel::initNode() {
    constexpr int kCharacters = 4;
    // The reference stays valid because missionRow() returns a table row or a static empty one. An
    // unknown id therefore gives an empty title.
    const std::string& title = missionRow<RoleMissionConfig>(m_args.id).des_title;
    const std::string surname = Text::getChar(GamePlayer::instance().getRoleName(), 1);  // shown on the banners
    for (int i = 1; i <= kCharacters; ++i) {
        need<Label>("content.char" + std::to_string(i)).setString(Text::getChar(title, i));
        need<Label>("content.lord" + std::to_string(i)).setString(surname);
    }
}

void ChapterOpenPanel::runOpenAnimation() {
    constexpr float kUnrolling = 0.5f, kRolled = 0.1f;
    Node& scroll = need("content");
    // The full size is copied before the first change, since later steps would otherwise scale an
    // already narrowed width. At a width of 1000, part 0 gives 100, 0.5 gives 550 and 1 gives
    // 1000.
    const auto unroll = [&scroll, size = scroll.getContentSize()](float part) {
        scroll.setContentSize({size.width * (kRolled + (1 - kRolled) * part), size.height});
    };
    // Rolls the scroll up at once, so it isn't seen at full width before the tween starts.
    unroll(0);
    scroll.runAction(tween(kUnrolling, unroll).eased(Ease::SineOut));
    Layout::play(*m_csNode, "open", [this] { close(); });
    onOpen();
}
