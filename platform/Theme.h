#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Color.h"
#include "platform/Node.h"
#include "platform/Texture.h"

// The parts of the game's look that need no picture files: ink, lacquer, bronze, jade and cinnabar. Most texts are
// light on dark lacquer. Buttons are usually paper or cinnabar, or have a bronze rim.
//
// Each element is drawn with Cairo when it is first used, at the window's scale, and is then kept as a texture. The
// middle of many textures can be stretched to any width.
enum class Look {
    Panel,     // its shadow is outside of the node's box
    TitleBar,  // the top of a panel, usually 48 high
    Tray,      // background of lists and groups
    ListRow,
    ListRowSelected,
    Card,   // like ListRow, but without the bar at the left
    Shade,  // covers something that is done or no longer available
    RankEven,
    RankFirst,
    RankSecond,
    RankThird,
    RankMine,
    ButtonPrimary,
    ButtonSecondary,
    ButtonQuiet,
    ButtonDisabled,
    TabLight,  // the selected tab, usually in a title bar
    TabNormal,
    SideTabLight,
    SideTabNormal,
    SegmentTrack,
    SegmentLight,
    Input,
    InputFocus,
    BarGround,
    BarJade,
    BarLife,
    BarTime,
    BarPlanned,  // the part of a bar that shows a gain
    Divider,
    HeadingMark,  // the lozenge before a heading
    TitleMark,    // the lozenges beside a centred title
    CheckBoxOff,
    CheckBoxOn,
    Tip,
    Glow,
    Cloud,           // background of short messages about rewards
    PowerStrip,      // background for a change of the fight power
    Strip,           // background of groups, usually outside of panels, for example on the home screen
    StripMark,       // the bar at the left of a Strip
    StripMarkReady,  // a red StripMark, for example while something can be claimed
    Shelf,           // dark strip along the bottom, for example of the home screen
    Plate,           // small dark background, for example for the name of a building
    Bubble,          // above a building, for example if something can be collected
    BubbleJade,      // above a building: something is free
    RaiseMark,       // arrow upwards, for example on something that can be upgraded
    CurrencyBox,
    GapCard,     // free place, usually for the card of a hero
    EmptySlot,   // free place with a plus sign, usually for an item
    Speech,      // speech bubble, for example in the chat
    SpeechLink,  // speech bubble that opens something
    SpeechOwn,
    SpeechOwnLink,
    SpeechSystem,
    Paper,     // background of a text that isn't a button, for example a notice
    Letter,    // ruled paper; the first line is 112 below the top, and the others follow every 30
    Disc,      // round piece of paper, for example for a button with an arrow
    PlusSign,  // on a disc
    MinusSign,
    Arrow,  // points to the right
    CloseDisc,
    TakeOff,  // small disc with a minus, on something that can be taken off
    Tag,
    Flap,
    Seal,
    Medal,
    Plaque,
    SliderKnob,
    StarOn,
    StarOff,
    StepOn,  // a completed step, for example towards a hero's next star
    StepOff,
    LevelDisc,  // behind a level, for example on a portrait
    RedDot,
    Chevron,
    ScrollHint,
    ScrollTrack,
    ScrollBar,
    Padlock,
    SelectedFrame,  // bright frame, usually around something selected; must be the last entry, see kLookCount
};

namespace Theme {

// Returns the colour for a name in Palette.h ("gold") or an id that texts and tables use ("A0", "Q5", "New13"). New
// layouts and code use the names. An unknown id returns A0.
Color color(std::string_view id);
bool isColorId(std::string_view id);
// Returns the colour for drawing a text. The strong colours of the qualities become softer, and other colours stay the
// same.
Color painted(Color color);

// The frame colours of a quality, 1 to 8.
struct QualityColors {
    Color frame, light, deep;
};
QualityColors quality(int quality);

enum class Tile {
    Feature,
    Activity,
    System
};
std::shared_ptr<Texture> entryButton(Tile tile, std::string_view character, float radius);
// Returns the picture that a short text describes, for example in a layout or in data/art/drawings.json:
//   "item:令:6"        character, quality
//   "hero:关羽:5"      name or id, quality
//   "card:关羽:6:1"    name, quality, country
//   "entry:包"         the character of a round button
//   "word:开始:34"     text, font size; also "title:困难" and "mark:连击"
//   "stamina"
//   "city-main:legion3"  a picture in data/art and its tones, see Art
// Returns null if there is no such picture.
std::shared_ptr<Texture> drawing(std::string_view text);
// True if the kind of the picture is a sample, for example a hero or an item, see NewPicture.
bool isSample(std::string_view text);

// The parts of a text for drawing(). Part 0 is the kind of the picture.
class PictureText {
public:
    explicit PictureText(std::string_view text);
    std::string part(size_t i) const { return i < m_parts.size() ? m_parts[i] : std::string(); }
    int number(size_t i, int otherwise) const;

private:
    std::vector<std::string> m_parts;
};

// Adds a kind of pictures to drawing() when the program starts:
//
//   static const Theme::NewPicture card("card", [](const Theme::PictureText& text) { ... });
struct NewPicture {
    using Maker = std::function<std::shared_ptr<Texture>(const PictureText& text)>;
    // `isSample`: code usually replaces the picture. An Image with a name then shows it only with Layout::Samples.
    NewPicture(const std::string& kind, Maker maker, bool isSample = false);
};

std::shared_ptr<Texture> word(std::string_view text, float size = 20);
std::shared_ptr<Texture> title(std::string_view text, float size = 34);  // for light landscapes
std::shared_ptr<Texture> wordMark(std::string_view text);                // on cinnabar, for events in a battle
// Returns a painted landscape in this size with a bronze rim.
std::shared_ptr<Texture> field(const std::string& art, Size size);
std::shared_ptr<Texture> effectRing();
std::shared_ptr<Texture> waitingSign();  // the caller rotates it

// Frees the pictures of slowPicture() that no node uses any more.
void removeUnused();

}  // namespace Theme

// A painted landscape with a bronze rim, usually in a panel.
class Field : public Node {
public:
    explicit Field(std::string art = "field", Size size = {}) : m_art(std::move(art)) { setContentSize(size); }
    void setArt(const std::string& art);     // keeps the file of setImage()
    void setImage(const std::string& file);  // the drawing is a landscape, see Art::drawingOf()
    void setContentSize(Size size) override;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::string m_art, m_file;
    std::shared_ptr<Texture> m_texture;
};

// A node that draws one element of the theme.
class ThemeBox : public Node {
public:
    explicit ThemeBox(Look look, Size size = {});  // without a size, the node gets the element's usual size
    void setLook(Look look);
    Look getLook() const { return m_look; }
    // Returns the part of the box that the element covers.
    virtual Rect getGround() const { return {0, 0, getContentSize().width, getContentSize().height}; }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    Look m_look;
    Size m_drawnSize;
    std::shared_ptr<Texture> m_texture;
};
