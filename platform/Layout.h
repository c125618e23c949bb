#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Node.h"

class LayoutElement;

// The node for an element of a layout, with its usual name, size and place.
struct LayoutWidget {
    std::shared_ptr<Node> node;
    const char* name = "";
    bool fillsWidth = false, fillsHeight = false;  // as large as the parent, or as the space between the given edges
    bool ownWidth = false, ownHeight = false;      // as large as the content, also when that changes
    std::optional<float> left, right, top, bottom;
    // True for an Art: `left`, `top` and so on are the distances of its origin, and the picture already has its scale.
    bool isPainted = false;
    int order = 0;  // 1: drawn above its neighbours, wherever it is in the file
};

// Layouts are the XML files in data/layouts. They list the elements of a dialog or a view, and the theme decides how
// the elements look. Layout::load("UI/ConfirmPanel") loads data/layouts/UI/ConfirmPanel.xml. An extension in the name
// ("UI/ConfirmPanel.csb") is ignored. This layout describes a whole dialog:
//
//   <Layout w="900" h="508">
//     <Panel/>
//     <TitleBar key="depot_MainUI_title"/>
//     <Tabs>
//       <Tab name="tep" times="3" text="道具|装备|碎片" light="1|0"/>
//     </Tabs>
//     <CloseButton/>
//     <Body>
//       <Tray left="0" w="390"><ScrollView name="scrollView"/></Tray>
//       <Column left="414" right="0" top="4" gap="12">
//         <Title name="name" color="Q6" text="招贤令"/>
//         <Label name="desc" text="盖有朱印的招贤文书。"/>
//       </Column>
//     </Body>
//     <Buttons>
//       <Button name="sell" key="depot_MainUI_sell"/>
//       <Button name="use" key="depot_MainUI_use" kind="primary"/>
//     </Buttons>
//   </Layout>
//
// `./play --show layout:UI/ConfirmPanel --picture out.png` saves a picture of a layout. It also reports texts and
// buttons that overlap or stick out. data/layouts/Look/ contains samples of common elements, which you can copy.
//
// POSITION. `left`, `right`, `top` and `bottom` are the distances of an element from the edges of its parent. Two
// opposite edges stretch the element between them. Without `left` and `right` an element is centred horizontally,
// without `top` and `bottom` vertically, but some elements, such as TitleBar, have a usual place. `dx` and `dy` shift
// the element to the right and upwards. Texts, Rows, Columns and Grids are normally as large as their content and grow
// away from the edge that is given. When the size of the parent changes, its children move with its edges.
//
// ATTRIBUTES of all elements: name w h left right top bottom dx dy scale rotation opacity z hidden="1" gray="1"
// clip="1" times (see COPIES) area (see TOUCH) and opens="MailMainUI", which opens this screen when the player taps the
// element. Elements that are as large as their content, such as texts, have no `w` and `h`. The children of groups and
// lists that arrange them have no edges, dx and dy.
//
// ROOT. A panel is <Layout w="900" h="508">, and a question is 560 wide. <Layout screen="1"> covers the whole screen. A
// layout without a size, such as a tip, places its elements around its centre.
//
// COPIES. times="3" creates an element three times. If its name is "item", the copies are called item1 to item3. In the
// attributes of the element and its children, "a|b|c" contains one value for each copy. Further copies use the last
// value, but a `text` or `key` must contain one value for all copies or one for each. The parent must be a list or a
// group that arranges its children.
//
// GROUPS. Row, Column and Grid (columns, gap, rowGap) arrange their visible children one after another, with the
// distance `gap`. align="start|center|end" places the children of a row vertically, those of a column horizontally, and
// those of a grid within their column. If a Column has a width, it stretches elements such as ListRow and Tray to this
// width, and its texts break their lines there. A Row with a height does the same with the height of its children.
//
// Node is a group that doesn't arrange its children, or an empty node for children that code adds. Without a size it is
// as large as its parent. Paths such as "tray.list" leave out elements without a name.
//
// Include inserts another layout, which several layouts can share: <Include name="player_info"
// layout="GameScene/NodeUI/PlayerInfo"/>
//
// Groups for dialogs: Body (the space inside the panel, above the Buttons), Buttons (at the bottom; at most one of them
// is primary), Tabs, SideTabs (16 from the left edge and 92 wide, so the tray beside them has left="108") and Segments
// (usually two or three short choices).
//
// TEXTS. `key` is the key of a text in data/texts. `text` is usually a sample, which code replaces. In Labels and other
// text elements, both can contain colour tags, see Label::setRichText().
//
// SAMPLES. In an element with a name, the values that code replaces are samples, for example `text`, `value`, `price`
// and `items`. They are visible if you look at the layout alone, with --show. In the game, the element is normally
// empty until code fills it. So you notice if code forgets an element. The percentages of a Bar are samples, too, but
// the `value` of an Input or a Slider is its value at first. An element without a name always shows these values,
// except for the text of a TitleBar.
//
// Text elements: Label, Note (smaller, for less important texts), Number, Title (the name of something) and Heading
// (the title of a section). Attributes: font="K|S|SB" size color wrap align="left|center|right" line (height of a line)
// outline (1.7 on pictures) shadow, `most` (the greatest width: a wider text, such as a long name, gets smaller
// letters), exact="1" (digits without commas) and even="1" (makes the lines about equally long, as in centred texts).
//
// COLOURS. A `color` is a name in Palette.h (color="gold"), a quality ("Q1" to "Q8"), another id of Theme.cpp, or six
// hexadecimal digits.
//
// DIALOGS. Panel (its name is `bg`; usually 560 wide for a question, 720 for one thing or one list, 900 for tabs with
// long lists), TitleBar (key, centered="1" for questions; contains the Label `title`), CloseButton (its name is
// `close`) and TitleEnd, a row at the right of the title bar:
//
//   <TitleEnd><Purse id="102"/><Purse id="101"/><RoundButton name="help" kind="help"/></TitleEnd>
//
// LISTS. Tray is the dark background of lists and groups. If it contains a vertical ScrollView, the background ends
// below the last row. Empty is the text that appears while the list beside it is empty. If there are several lists,
// `for` contains the name of the list.
//
//   <Tray left="18" right="18" top="64" bottom="90"><ScrollView name="list"/></Tray>
//   <Empty key="family_noApplications" note="family_noApplicationsNote"/>
//
// ROWS are as wide as their parent, but in a ScrollView they need a width `w`. ListRow (selected="1"), Card (for lists
// with several columns) and RankRow are backgrounds for other elements. RankRow has the attributes place, mine="1" and
// `middle`, the distance of the place from the left edge; it is 748 x 57 in a panel that is 796 wide. Sealed (key)
// covers a row or a card that is done or no longer available, and shows a seal in place of the first Button beside it.
// The following rows contain the Labels `caption` and `value`, but Growth has `before` and `after` instead of `value`:
//
//   <Fact name="power" key="Arena_power" value="67030" color="gold"/>              a line without a background
//   <FactRow name="food" key="LegionTroops_food" value="305,250"/>                 the same with a background
//   <Condition name="hall" key="World_government" met="0" go="achieve_go"/>        with a tick or a cross; go: a button
//   <Condition name="time" kind="time" key="Territory_time" value="01:21:00"/>     h="66": for two lines
//   <Growth name="force" key="Hero_stat1" before="+88" after="+109"/>              two values with an arrow
//
// ITEMS. Cost and Price compare with what the player owns, and Purse shows it. All three update themselves.
//
//   <ItemNode name="item" id="1001" count="5" size="66" named="1" selected="1"/>   one cell; default size: 87
//   <ItemRow name="rewards" size="60" named="1" items="101:5000|1002:3"/>          several cells
//   <Cost name="cost" id="1002" count="35"/>                                       cell, name, owned and needed amount
//   <Price name="price" id="107" count="480"/>                                     icon and amount
//   <Purse id="101"/>                                                              owned amount, for title bars
//
// MARKS. Tag (for example a discount), Flap (at the upper right corner of its parent), Seal, Plaque (a privilege) and
// Medal (usually one character) have a key or a text. Medal, Badge (an office: quality, text) and Chest (quality,
// state="closed|ready|taken") are scaled to the width `w`. LevelStar (level). TakeOff and RedDot (its name is
// `hongdian`) are at the upper right corner of their parent.
//
// BACKGROUNDS. Field is a painted landscape (art: "field-low" above lists, "field-tall" beside texts). Painting is the
// same with a frame (art, dark="1", `plate`: height of the area for a text at its bottom). Shine (quality, `from`:
// distance of the light from the top, 0 to 1) has rays, and Slab is old stone for something that can be chosen or
// learned (crack: 0 to 1, scrolls="top|both", chosen="1", light). Others: Glow, Stripe (a row of a table), Divider,
// Strip (usually outside of panels), Tip, EmptySlot, GapCard (a free place, usually for a hero), SelectedFrame, Speech
// and SpeechOwn (speech bubbles), Paper (for a notice), Letter (ruled paper), ColorLayer (color, opacity), StripMark,
// StripMarkReady, Shelf, Plate and CurrencyBox. See also the enum Look in Theme.h. A Seat is a free place for the card
// of a player. A Crest is the tall card of a tier (quality, from, `art`: a picture at the top, `land`: the height of
// this picture).
//
// STONE. The slots on a Slab are Hollows. A Vein (lit="1") connects two of them. A Rim (color) or a Gleam around a slot
// marks its content.
//
// TOUCH. Button (key, kind="primary|secondary|quiet", disabled="1", small="1" in rows, price="ingot:76"), RoundButton
// (kind="plus|minus|left|right|up|down|help"), Tab, SideTab (locked="1") and Segment, which are in Tabs, SideTabs and
// Segments (key, light="1"), CheckBox (key, selected="1"), Slider (value), Input (key: the hint, value, length,
// password="1", centered="1", focused="1": has the cursor from the start) and EntryButton (character, key,
// kind="feature|activity|system", radius). Code can make any other element tappable. A tap on a Label directly inside
// the element then counts, too, even if the Label sticks out. `area` names further elements whose taps count for this
// one:
//
//   <Image name="face" area="name office"/>
//
// DATA. Bar (kind="jade|life|time", percent, `planned`: the percentage after a planned change, mirrored="1": grows from
// the right), Ring (color, percent, `line`: its thickness), ScrollView (direction="vertical|horizontal|both", gap,
// rowGap, columns, padding, hint="0") and PageView with their first items, Image (file, `drawing` for a missing
// picture, see Theme::drawing()), Background (an Image that covers its parent), StarOn, StarOff, StepOn and StepOff
// (progress to the next star), LevelDisc, Chevron, Arrow, Padlock and Disc.
//
// ART. Art shows a picture of data/art (`art`: the file, if it differs from the name; tones; mirrored="1"). The edges
// place the origin of the picture, for example the bottom of a building or the middle of a sign.
//
// ANIMATIONS. A Timeline is in <Layout> or in the element that it moves. Its name must be unique in the file.
//
//   <Timeline name="start" time="0.3">
//     <Track node="bg" property="scale" from="0.9" to="1" begin="0" end="0.3" ease="BackOut"/>
//   </Timeline>
//
// The properties are scale, opacity, rotation, x and y. x and y are distances from the node's usual place. A Track
// without `node` moves the element that contains the Timeline.
namespace Layout {

// Returns a new node with the elements of the layout. If the file is missing or damaged, the node has no children.
std::shared_ptr<Node> load(std::string_view fileName);
// Loads the layout into an existing node, which gets the layout's size and elements.
void loadInto(Node& root, std::string_view fileName);
bool exists(std::string_view fileName);
// Returns the values of all attributes `file` in a layout, which are names of pictures.
std::vector<std::string> images(std::string_view fileName);

// Plays a timeline of a layout. `root` is the layout's root or the element that contains the timeline. An empty name
// plays the first timeline. If the timeline doesn't exist, onEnd is called at the next update of the node. A timeline
// with `loop` ends when the next timeline of the same node begins; onEnd isn't called.
void play(Node& root, std::string_view timeline, std::function<void()> onEnd = nullptr, bool loop = false,
          float speed = 1);

// While an object of this class exists, new layouts show the sample texts and pictures from their files. Without it,
// nodes that code fills are empty at first.
class Samples {
public:
    Samples() { ++s_count; }
    ~Samples() { --s_count; }
    Samples(const Samples&) = delete;
    Samples& operator=(const Samples&) = delete;
    static bool areShown() { return s_count > 0; }

private:
    static inline int s_count = 0;
};

// Sets the function that finds the text for a `key`. It returns null if there is no such text.
void setTexts(std::function<const std::string*(const std::string& key)> find);

// Sets the function that makes a node open a screen. It is called for each element with the attribute `opens`.
void setDoors(std::function<void(Node& node, const std::string& screen)> make);

// Adds an element that a feature needs. All layouts can use it. `grows`: the node is as large as its content, so
// layouts can't set its size.
using Maker = std::function<std::shared_ptr<Node>(LayoutElement& element)>;
void addElement(const std::string& name, Maker maker, bool grows = false);
// Adds an element that has a usual place or size.
using WidgetMaker = std::function<LayoutWidget(LayoutElement& element)>;
void addElement(const std::string& name, WidgetMaker maker);

// Calls addElement() when the program starts:
//
//   static const Layout::NewElement flag("TeamFlag", [](LayoutElement& e) { ... });
struct NewElement {
    NewElement(const std::string& name, Maker maker, bool grows = false) { addElement(name, std::move(maker), grows); }
    NewElement(const std::string& name, WidgetMaker maker) { addElement(name, std::move(maker)); }
};

}  // namespace Layout
