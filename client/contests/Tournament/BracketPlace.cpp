/*
 * Draws one place of a knockout bracket: a board with a lord's name, a pair of swords or a button
 * for bets. init() creates all parts once, and show() then switches between them by visibility and
 * resets what the last use left behind. showPlayer() and showAwaited() fill the board through
 * setBoard(), which picks the paint and the text colour from the same style table. The size should
 * be set before one of these calls, because setBoard() scales the name to the size it finds, and
 * setContentSize() only moves the parts.
 */
#include "Tournament/BracketPlace.h"

#include <algorithm>

#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/ThemePictures.h"
#include "platform/Widgets.h"

static const Layout::NewElement bracketPlaceElement("BracketPlace", [](LayoutElement& e) {
    // A layout that names no level gets a place of level 8.
    return create<BracketPlace>(e.integer("level", 8));
});

namespace {

struct BoardStyle {
    Color top, foot, text, rim;
};
const BoardStyle& styleOf(BracketBoard::State state) {
    using namespace Palette;
    // Indexed by the number of the state, so the rows must keep the order of BracketBoard::State,
    // and a new state needs a row here.
    static constexpr BoardStyle kBoards[] = {
        {paper0, paper1, paperInk, paper2},
        {rgb(0xFFF1C9), rgb(0xEBCB86), paperInk, rgb(0x8A5A18)},
        {rgb(0x77604A), rgb(0x54402F), paper1, rgb(0x33261B)},
        {cinnabar3, cinnabar1, lit, rgb(0x4A120A)},
        {rgb(0x96594B), rgb(0x5E2C22), rgb(0xF0D6C8), rgb(0x2E100A)},
        {rgb(0xF8F0DA), rgb(0xF8F0DA), bronze0, bronze0},
        {cinnabar1, cinnabar0, gold, bronze1},
    };
    return kBoards[static_cast<size_t>(state)];
}

void paintBoard(Canvas& c, Size size, BracketBoard::State state) {
    using namespace Palette;
    const BoardStyle& style = styleOf(state);
    const auto [w, h] = size;
    // This board has no shadow and no gradient, only a translucent fill and a dashed rim, so it
    // returns before the layers below.
    if (state == BracketBoard::State::Awaited) {
        c.roundBox(0, 0, w, h, 4);
        c.fill({style.top, 0.72f});
        c.strokeDashed({style.rim, 0.85f}, 1.4f, 5, 4);
        return;
    }
    if (state == BracketBoard::State::Title) {
        // Painted from back to front: a shadow 2.5 lower, the bronze shape, then the board's own
        // gradient. Another order would cover the board.
        c.notchedBox(0, 2.5f, w, h, 5);
        c.fill({ink, 0.5f});
        c.notchedBox(0, 0, w, h, 5);
        c.fillVerticalGradient(0, h, {bronze2, bronze1, bronze0});
        c.notchedBox(0, 0, w, h, 5, 2.5f);
        c.fillVerticalGradient(0, h, {style.top, style.foot});
        return;
    }
    c.roundBox(0, 2.5f, w, h, 4);
    c.fill({ink, 0.4f});
    c.roundBox(0, 0, w, h, 4);
    c.fillVerticalGradient(0, h, {style.top, style.foot});
    // A line is drawn centred on its path, so moving the path in by half of its width keeps the
    // rim inside the board.
    c.roundBox(0.5f, 0.5f, w - 1, h - 1, 4);
    c.stroke(style.rim, 1);
    c.roundBox(3, 3, w - 6, h - 6, 2.5f);
    c.stroke({style.text, 0.22f}, 1);
}

std::shared_ptr<DrawnGround> makeDisc(bool isLost) {
    constexpr float kSize = 19;
    return std::make_shared<DrawnGround>(
        isLost ? "wins-lost" : "wins",
        [isLost](Canvas& c, Size size) {
            const float r = size.width / 2;
            c.circle(r, r, r);
            if (isLost)
                c.fillVerticalGradient(0, 2 * r, {Palette::bronze0, Palette::lacquer4});
            else
                c.fillVerticalGradient(0, 2 * r, {Palette::jade1, Palette::jade0});
            // The disc is 19 wide, so r is 9.5; the line runs at radius 9 and ends at the edge
            // instead of being cut off.
            c.circle(r, r, r - 0.5f);
            c.stroke(isLost ? Ink{Palette::paper1, 0.5f} : Ink{Palette::lit, 0.8f}, 1);
        },
        Size{kSize, kSize});
}

}  // namespace

// The base class gets no paint of its own here, so a first state is set at once.
BracketBoard::BracketBoard() : DrawnGround({}, {}, {}, 4) { setState(State::Awaited); }

void BracketBoard::setState(State state) {
    // The key contains the state, so each state has a different one. The function holds the state
    // by value and doesn't depend on the board that set it.
    setPaint(keyOf("bracket-board", static_cast<int>(state)),
             [state](Canvas& canvas, Size size) { paintBoard(canvas, size, state); });
}
Color BracketBoard::textColor(State state) { return styleOf(state).text; }

void BracketPlace::init() {
    m_board = std::make_shared<BracketBoard>();
    m_name = std::make_shared<Label>("", Label::Style{.font = Font::K, .align = Label::Align::Center});
    m_wins = std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 14, .color = "lit"});
    m_bets = std::make_shared<Button>(Serialize::text("Competition_bets"));
    m_fight = std::make_shared<Art>("swords");
    m_backed = std::make_shared<Art>("guess");
    m_board->setName("board");
    m_name->setName("name");
    m_wins->setName("wins");
    m_bets->setName("bets");
    m_fight->setName("fight");
    m_backed->setName("backed");
    addChild(m_board);
    addChild(m_name);
    // The index is the flag itself: m_disc[0] is the normal disc and m_disc[1] that of a lost
    // fight. Both are added before m_wins, so that the number lies on top of them.
    for (const bool isLost : {false, true}) addChild(m_disc[isLost] = makeDisc(isLost));
    for (const std::shared_ptr<Node>& part :
         std::initializer_list<std::shared_ptr<Node>>{m_wins, m_bets, m_fight, m_backed})
        addChild(part);
    setAnchorPoint({0.5f, 0.5f});
    m_name->setAnchorPoint({0.5f, 0.5f});
    m_wins->setAnchorPoint({0.5f, 0.5f});
    m_bets->setAnchorPoint({0.5f, 0.5f});
    showAwaited();
}

void BracketPlace::setContentSize(Size size) {
    // Vertical names leave room for the disc at the foot of the board. The discs of semi-finalists are further left,
    // because two of these boards are close to the champion's.
    constexpr float kButtonHeight = 45, kBelowMiddle = 9;
    Node::setContentSize(size);
    const auto [w, h] = size;
    // A place of 100 × 40 with its name across has the disc at (96, 39), or at (86, 39) on level
    // 4. One of 60 × 160 with its name downwards has it at (30, 2), at the foot.
    const Vec middle{w / 2, h / 2}, disc = runsDown() ? Vec{w / 2, 2} : Vec{w - (m_level == 4 ? 14 : 4), h - 1};
    m_board->setContentSize(size);
    m_board->setPosition(middle);
    m_name->setPosition(runsDown() ? Vec{w / 2, h / 2 + kBelowMiddle} : middle);
    // Both discs and the number share one point, since showPlayer() shows at most one of the
    // discs.
    for (Node* part : std::initializer_list<Node*>{m_disc[0].get(), m_disc[1].get(), m_wins.get()})
        part->setPosition(disc);
    // The button fills a narrow place but grows no wider than 112.
    m_bets->setContentSize({std::min(w, 112.0f), kButtonHeight});
    m_bets->setPosition(middle);
    m_fight->setPosition(middle);
    m_backed->setPosition(3, h - 1);
}

void BracketPlace::setHandlers(std::function<void(int64_t)> onPlayer, std::function<void()> onBets) {
    onTap([this, onPlayer = std::move(onPlayer)] {
        // The id is read at the tap. show() sets it to 0, so a place without a lord doesn't react,
        // and the handlers need to be set only once.
        if (m_roleId > 0) onPlayer(m_roleId);
    });
    m_bets->onTap(std::move(onBets));
}

void BracketPlace::show(Kind kind) {
    // Callers must set the lord's id and the marks after show(), because it clears them for every
    // kind.
    m_roleId = 0;
    m_board->setVisible(kind == Kind::Board);
    m_name->setVisible(kind == Kind::Board);
    m_fight->setVisible(kind == Kind::Fight);
    m_bets->setVisible(kind == Kind::Bets);
    for (Node* part : std::initializer_list<Node*>{m_disc[0].get(), m_disc[1].get(), m_wins.get(), m_backed.get()})
        part->setVisible(false);
}

// Longer names get a smaller font.
void BracketPlace::setBoard(BracketBoard::State state, const std::string& name) {
    // Font sizes for names with up to 3, with 4, with 5, and with more characters.
    constexpr float kDown[] = {24, 22, 19, 16.5f}, kAcross[] = {20, 19, 17, 15.5f};
    constexpr float kRim = 8, kFootRoom = 27;
    const int length = Text::utf8Len(name);
    Label::Style style = m_name->getStyle();
    // The length counts characters, not bytes. Three or fewer give index 0, and six or more give
    // index 3, thus 16.5 downwards or 15.5 across.
    style.size = (runsDown() ? kDown : kAcross)[std::clamp(length - 3, 0, 3)];
    // Long vertical names get tighter lines: five characters have 19 + 1 = 20 for each line, three
    // have 24 + 3 = 27.
    style.lineHeight = runsDown() ? style.size + (length > 4 ? 1.0f : 3.0f) : 0;
    std::string shown = name;
    if (runsDown()) {
        shown.clear();
        // Puts each character on its own line, without a break before the first or after the last.
        // getChar() is called with positions from 1.
        for (int i = 1; i <= length; ++i) shown += (i > 1 ? "\n" : "") + Text::getChar(name, i);
    }
    m_name->setStyle(style);
    m_name->setColor(BracketBoard::textColor(state));
    m_name->setString(shown);
    // Measured only after style and text are set, since both change the size of the label.
    const Size room = getContentSize(), size = m_name->getContentSize();
    const float fits = runsDown() ? (room.height - kFootRoom) / size.height : (room.width - kRim) / size.width;
    // The name is only made smaller: 100 of width leaves 92, so a name 115 wide is scaled to 0.8.
    // An empty name has no width, and its quotient is not used.
    m_name->setScale(size.width > 0 ? std::min(1.0f, fits) : 1);
    m_board->setState(state);
}

void BracketPlace::showPlayer(const CompetitionBracket::Place& place, bool isOwn, bool isBacked) {
    using State = BracketBoard::State;
    show(Kind::Board);
    m_roleId = place.player.id;
    // A winId of 0 means that the fight isn't decided, so nobody has lost yet.
    const bool isLost = place.winId > 0 && place.winId != place.player.id;
    // The player's own place keeps its own look, which differs only for a lost fight; Won and Open
    // are for other lords.
    setBoard(isOwn    ? (isLost ? State::OwnLost : State::Own)
             : isLost ? State::Lost
                      : (place.winId > 0 ? State::Won : State::Open),
             place.player.name);
    // The champion's place has no match after it, so it shows no number of won fights.
    const bool hasFought = m_level > 1 && (place.count > 0 || place.winId > 0);
    // A lord who lost his first fight has a count of 0 but a winId, so his disc still appears,
    // with a 0 on it.
    m_disc[isLost]->setVisible(hasFought);
    m_wins->setVisible(hasFought);
    m_wins->setString(std::to_string(place.count));
    m_backed->setVisible(isBacked);
}

void BracketPlace::showAwaited() {
    show(Kind::Board);
    // The place of level 1 gets the title board even while it is empty. A vertical board stays
    // without text.
    setBoard(m_level == 1 ? BracketBoard::State::Title : BracketBoard::State::Awaited,
             runsDown() ? "" : Serialize::text("Competition_place" + std::to_string(m_level)));
}

void BracketPlace::showFight() { show(Kind::Fight); }

void BracketPlace::showBets(bool isEnabled) {
    show(Kind::Bets);
    // Changes the button's look only; the handler given to setHandlers() stays as it is.
    m_bets->setEnabledLook(isEnabled);
}
