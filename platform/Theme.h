#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Color.h"
#include "platform/Node.h"
#include "platform/Texture.h"

// The one look of everything that has no art: ink, lacquer, bronze, jade, cinnabar. What is read is light on
// dark lacquer; what is touched is paper, cinnabar or rimmed in bronze.
//
// Each element is drawn with Cairo on its first use, at the window's scale and the height asked for, and kept as a
// texture whose middle stretches to any width.
enum class Look {
    Panel,     // with its shadow, which lies outside the node's box
    TitleBar,  // the panel's top 48
    Tray,      // behind lists and groups
    ListRow,
    ListRowSelected,
    Card,   // a row without its bar, for lists in columns
    Shade,  // over what is done or gone
    RankEven,
    RankFirst,
    RankSecond,
    RankThird,
    RankMine,
    ButtonPrimary,
    ButtonSecondary,
    ButtonQuiet,
    ButtonDisabled,
    TabLight,  // on the title bar's foot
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
    BarPlanned,  // what is to come
    Divider,
    HeadingMark,  // the lozenge before a heading
    TitleMark,    // those beside a centred title
    CheckBoxOff,
    CheckBoxOn,
    Tip,
    Glow,
    Cloud,           // behind what flies over a screen
    PowerStrip,      // the lord's new power
    Strip,           // home groups
    StripMark,       // the bar at a strip's left
    StripMarkReady,  // when something can be claimed
    Shelf,           // the foot of the home screen
    Plate,           // a building's name
    Bubble,          // over a building, with what can be taken
    BubbleJade,      // with what is free
    RaiseMark,       // it can be raised
    CurrencyBox,
    GapCard,     // where a hero's card can lie
    EmptySlot,   // where an item or piece of equipment can be put
    Speech,      // what somebody says
    SpeechLink,  // and it can be opened
    SpeechOwn,
    SpeechOwnLink,
    SpeechSystem,
    Letter,    // ruled paper, a line every 30 from 112 on
    Disc,      // paper disc: arrows, plus, minus
    PlusSign,  // on a disc
    MinusSign,
    Arrow,  // to the right
    CloseDisc,
    TakeOff,  // a small disc with a minus, on what can be taken out
    Tag,
    Flap,
    Seal,
    Medal,
    Plaque,
    SliderKnob,
    StarOn,
    StarOff,
    StepOn,  // a part of the way to the next star
    StepOff,
    LevelDisc,  // behind a level on plates and portraits
    RedDot,
    RedPill,  // behind the red dot's number
    Chevron,
    ScrollHint,
    ScrollTrack,
    ScrollBar,
    Padlock,
    SelectedFrame,  // around a chosen item cell; the last of them
};

namespace Theme {

// Colours by the ids that texts and tables use ("A0", "Q5", "New13"); an unknown id gives A0.
Color color(std::string_view id);
bool isColorId(std::string_view id);
// Some of the game's own quality colours are too harsh on lacquer; text is painted in softer ones.
Color painted(Color color);

// The frame colours of a quality, 1 to 8.
struct QualityColors {
    Color frame, light, deep;
};
QualityColors quality(int quality);

enum class ItemShape {
    Goods,
    Money,
    Equipment,
    Fragment,
    Rune,
    Treasure,
    Pack
};

// Pictures for things whose art is missing, with their size in design units.
// An emblem ("emblem-sword") stands in place of the character.
std::shared_ptr<Texture> itemPicture(ItemShape shape, int quality, std::string_view character,
                                     const std::string& emblem = "");
std::shared_ptr<Texture> itemFrame(int quality);  // 87 x 87
enum class Country {
    None,
    Shu = 1,
    Wei = 2,
    Wu = 3,
    Qun = 4
};
// Where in a picture of data/art somebody's head is: a square round the middle of his face.
struct Face {
    std::string art;
    float height = 0;  // of that middle over the place that he stands on
    float side = 0;
    bool isOutdoors = false;  // before light land, not in the colour of his quality
};
// Who is shown on cards and in cells. For who has no face his name stands there.
struct Person {
    std::string name;
    int quality = 1;
    Country country = Country::None;
    Face face{};
};
// His head; from 100 wide on his name runs down a paper slip.
std::shared_ptr<Texture> portrait(const Person& person, float size);
// He rises out of his frame, which is the picture's box.
std::shared_ptr<Texture> risingPortrait(const Person& person, float size);
// In an item cell, without its frame: 87 x 87. A named one has his name at the foot.
std::shared_ptr<Texture> heroFace(const Person& person, bool isNamed = false);
std::shared_ptr<Texture> heroCard(const Person& person, Size size);
// So many of them make a hero: torn paper with his head, 58 x 62.
std::shared_ptr<Texture> heroPiece(const Person& person);
// The card of line-ups and lists, about 110 wide: its lower part is free for level, stars and power, with `hasRows` for
// more than that.
std::shared_ptr<Texture> smallCard(const Person& person, Size size, bool hasRows = false);
// What is worn lies in an item cell as itself, in the light of its quality: 87 x 87.
std::shared_ptr<Texture> wornPicture(const std::string& art, int quality);
// In a cell's upper right corner: tells apart what has one name.
std::shared_ptr<Texture> cornerMark(std::string_view character);
// A worn piece on a hero's card, 36 x 22, with room for its strength at the right.
std::shared_ptr<Texture> equipmentChip(std::string_view character, int quality);
enum class Tile {
    Feature,
    Activity,
    System
};
std::shared_ptr<Texture> entryButton(Tile tile, std::string_view character, float radius);
// A war banner with a name over three soldiers.
std::shared_ptr<Texture> banner(std::string_view name, Country country, float height, bool mirrored);
// Over a troop in a battle: a pole with a cloth for so many letters, which is read downwards. `scale`: see Art.
std::shared_ptr<Texture> troopFlag(int letters, Country country, float scale);
// By a text, as layouts and tables give it: "item:令:6" (the quality), "hero:关羽:5", "card:关羽:6:1" (the country),
// "entry:包", "word:开始" (":34": its size), "title:困难", "mark:连击", "stamina", or a painted thing and its tones:
// "coin", "city-main:legion3". Null for a text that names nothing.
std::shared_ptr<Texture> placeholder(std::string_view text);
std::shared_ptr<Texture> word(std::string_view text, float size = 20);
std::shared_ptr<Texture> title(std::string_view text, float size = 34);  // on painted land
std::shared_ptr<Texture> wordMark(std::string_view text);                // on cinnabar: what happens in a battle
// So much of a painted landscape as there is room, from its upper left corner on, in a bronze rim.
std::shared_ptr<Texture> field(const std::string& art, Size size);
std::shared_ptr<Texture> effectRing();
std::shared_ptr<Texture> waitingSign();  // to be turned
std::shared_ptr<Texture> stamina();

// Pictures of people take long to draw, so they are kept until this is called.
void removeUnused();

}  // namespace Theme

// A painted field in a panel: hills and what it is about. What stands on it are its children.
class Field : public Node {
public:
    explicit Field(std::string art = "field", Size size = {}) : m_art(std::move(art)) { setContentSize(size); }
    void setArt(const std::string& art);
    void setContentSize(Size size) override;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    std::string m_art;
    std::shared_ptr<Texture> m_texture;
};

// A node that draws one element of the theme over its whole box.
class ThemeBox : public Node {
public:
    explicit ThemeBox(Look look, Size size = {});  // without a size: the element's own
    void setLook(Look look);
    // The part of the box that it covers.
    virtual Rect getGround() const { return {0, 0, getContentSize().width, getContentSize().height}; }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    Look m_look;
    Size m_drawnSize;
    std::shared_ptr<Texture> m_texture;
};
