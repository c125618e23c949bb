#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Node.h"

class LayoutElement;

// Layouts are XML files under data/layouts: "UI/ConfirmPanel" or "UI/ConfirmPanel.csb" is
// data/layouts/UI/ConfirmPanel.xml. A layout says what a thing is; the theme knows how it is drawn. A whole dialog:
//
//   <Layout w="900" h="508">
//     <Panel/>
//     <TitleBar key="Depot_title"/>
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
//       <Button name="sell" key="Depot_sell"/>
//       <Button name="use" key="Depot_use" kind="primary"/>
//     </Buttons>
//   </Layout>
//
// Look at one with `./play --show layout:UI/ConfirmPanel --picture out.png`, which also names texts that are cut or
// cover each other. data/layouts/Look has samples of all kinds to begin from.
//
// PLACE. `left`, `right`, `top` and `bottom` give the distance of a node's box from that edge of its parent; two
// opposite edges stretch it; an axis without any centres it. `dx` and `dy` (upwards) shift it from there. Texts and
// groups are as large as their content and grow away from the edge that they were placed by. When a parent's size
// changes, its children follow.
//
// Every element takes name w h left right top bottom dx dy scale rotation opacity z hidden="1" gray="1" clip="1" area
// (see TOUCH), and opens="MailMainUI": a tap on it opens that screen.
//
// The root: <Layout w="900" h="508"> for a panel, 560 wide for a question; <Layout screen="1"> covers the screen; in a
// layout without a size, such as a tip, all lies around the centre.
//
// MANY. times="3" makes three of an element, called item1 to item3 if its name is "item". In it and its children
// "a|b|c" gives each its own value, the last one to all that follow. It needs a group that places its children.
//
// GROUPS. Row, Column and Grid (columns, gap, rowGap) place their visible children one after another, with `gap`
// between them and align="start|center|end" across, in a Grid within its columns. A Column with a width and a Row with
// a height stretch what has no size of its own, and texts break their lines in it.
//
// Node is a plain group or an empty holder, without a size as large as its parent. Groups without a name do not count
// in paths.
//
// Include is a layout of its own that several share: <Include name="player_info" layout="GameScene/NodeUI/PlayerInfo"/>
//
// For dialogs: Body (the room inside the panel, above the Buttons), Buttons (at the foot; one of them primary), Tabs,
// SideTabs (16 from the left and 92 wide; the tray beside them has left="108") and Segments (two or three short
// choices).
//
// WORDS. `key` is a fixed word from data/texts, `text` a sample that code replaces; both may hold colour tags.
//
// SAMPLES are what a named element shows before code fills it in: its text, value, price, items, hero. They are there
// for whoever looks at the layout by itself. In the game such an element is empty until code has filled it, so nothing
// that was forgotten passes for true. What has no name can't be filled in, and shows what stands there.
//
// Label, Note (smaller, for what is less important), Number, Title (names of things) and Heading (begins a section)
// take font="K|S|SB" size color wrap align="left|center|right" line (its height) outline (1.7 on pictures) shadow, most
// (the room for a name: a wider one gets smaller letters), and even="1" for a wrapped text that gets as narrow as its
// number of lines allows, as centred ones do anyway.
//
// DIALOGS. Panel (called `bg`; 560 wide for a question, 720 for one thing or one list, 900 for tabs with long lists),
// TitleBar (key, centered="1" for questions; its Label is `title`), CloseButton (called `close`), TitleEnd (a row at
// the title bar's right: purses, segments, help).
//
//   <TitleEnd><Purse id="102"/><Purse id="101"/><RoundButton name="help" kind="help"/></TitleEnd>
//
// LISTS. A Tray lies behind lists and groups; with a ScrollView in it, it ends below the last row. An Empty beside it
// shows while there is none.
//
//   <Tray left="18" right="18" top="64" bottom="90"><ScrollView name="list"/></Tray>
//   <Empty key="Family_noRequests" note="Family_noRequestsHelp"/>      for="list": where there are several
//
// ROWS fill the width and are grounds for what lies in them: ListRow (selected="1"), Card (for lists in columns),
// RankRow (place, mine="1", middle: how far from its left the place stands; 748 x 57 in a panel 796 wide). Sealed (key,
// seal: the seal's distance from the right) lies over one that is done or gone. Others state something, in Labels
// `caption` and `value`:
//
//   <Fact name="power" key="Hero_power" value="67030" color="A2"/>                 a line without a ground
//   <FactRow name="effect" key="Tech_effect" value="+8%"/>                         the same as a row
//   <Condition name="hall" key="Terr_hall" value="9级" met="0" go="Terr_raise"/>   with a tick; go: what helps
//   <Condition name="time" kind="time" key="Terr_time" value="01:21:00"/>          h="66": for two lines
//   <Growth name="force" key="Attr_force" before="+88" after="+109"/>              Labels `before` and `after`
//
// ITEMS. They know what the player has, and follow it:
//
//   <ItemNode name="item" id="1001" count="5" size="66" named="1" selected="1"/>   one cell, 87 without a size
//   <ItemRow name="rewards" size="60" named="1" items="101:5000|1002:3"/>          several
//   <Cost name="cost" id="1002" count="35"/>                                       cell, name, owned / needed
//   <Price name="price" id="107" count="480"/>                                     icon and amount
//   <Purse id="101"/>                                                              for title bars
//
// MARKS. Tag (a price cut), Flap (on its parent's upper right corner), Seal, Plaque (a privilege) and Medal (one
// character) take key or text; Badge (an office: quality, text), Chest (quality, state="closed|ready|taken") and
// LevelStar (level) as well as Medal are as wide as `w`. TakeOff lies on its parent's corner, as RedDot (called
// `hongdian`) does.
//
// GROUNDS. Field (art; painted land on which things stand: "field-low" over lists, "field-tall" beside texts), Painting
// (art, plate: the height of its dark foot; the same in a frame), Shine (quality, from: how far down the light is;
// rays), Slab (old stone for what is chosen or learned: crack, 0 to 1, scrolls="top|both", chosen="1", light), Glow,
// Stripe (of a table), Divider, Strip (on open ground), Tip, EmptySlot, GapCard (of a hero), SelectedFrame, Speech and
// SpeechOwn (what is said), Letter (ruled paper), ColorLayer (color, opacity), and for the home screen StripMark,
// StripMarkReady, Shelf, Plate, CurrencyBox. A Seat is where somebody's card can lie; a Crest is the tall card of a
// tier (quality, from; art and land, how high it is, for a picture at its top).
//
// STONE. Slots are a Hollow in a Slab, with a Vein (lit="1") to the next one; a Rim (color) or Gleam around a slot says
// something of what lies there.
//
// TOUCH. Button (key, kind="primary|secondary|quiet", disabled="1", small="1" in rows, price="ingot:76"), RoundButton
// (kind="plus|minus|left|right|up|down|help"), Tab, SideTab (locked="1") and Segment in groups of their own (key,
// light="1"), CheckBox (key, selected="1"), Slider (value), Input (key: the hint, value, length, password="1",
// centered="1"), EntryButton (character, key, kind="feature|activity|system", radius). Any other element can be tapped
// too, also on the words in it and below it. What else belongs to it, though it lies beside or around it, it names:
//
//   <Image name="face" area="name office"/>
//
// DATA. Bar (kind="jade|life|time", percent, planned: up to where it will be, mirrored="1": fills from the right), Ring
// (color, percent, line: how thick), ScrollView (direction="vertical|horizontal|both", gap, padding, hint="0") and
// PageView with their first items, Image (file, missing: what stands in for it, as Theme::placeholder() reads it),
// Background (the same, covering its parent), Skeleton (figure, action), StarOn, StarOff, StepOn, StepOff (the way to
// the next star), LevelDisc, Chevron, Arrow, Padlock, Disc.
//
// PAINTED. Art (art: its file in data/art, where that isn't its name; tones; mirrored="1") stands with its own foot, or
// middle, on the place that the edges give.
//
// MOVEMENT, inside <Layout> or inside the element that moves, by a name of its own in the file:
//   <Timeline name="start" time="0.3">
//     <Track node="bg" property="scale" from="0.9" to="1" begin="0" end="0.3" ease="BackOut"/>
//   </Timeline>
// with the properties scale, opacity, rotation, x and y (the last two as shifts from the node's place). A track without
// a node moves the whole.
namespace Layout {

// A new tree, its root being a plain node.
std::shared_ptr<Node> load(std::string_view fileName);
// The same, into a node that exists: the root's size and children become its own.
void loadInto(Node& root, std::string_view fileName);
bool exists(std::string_view fileName);
// The files of the pictures that a layout names.
std::vector<std::string> images(std::string_view fileName);

// Plays a timeline of a layout's root or of one of its children, once or for ever. Without a name: the first one. A
// missing timeline ends at once, and its end is reported all the same, in the next frame. What goes on for ever ends
// when the next timeline of the same node begins.
void play(Node& root, std::string_view timeline, std::function<void()> onEnd = nullptr, bool loop = false,
          float speed = 1);

// While one lives, layouts are made with their samples.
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

// Finds the player's text for a `key`; null when there is none.
void setTexts(std::function<const std::string*(const std::string& key)> find);

// Makes a node the way to what it `opens`.
void setDoors(std::function<void(Node& node, const std::string& screen)> make);

// A feature's own element: registered once, used in every layout. `grows`: it is as large as its content, which may
// change.
using Maker = std::function<std::shared_ptr<Node>(LayoutElement& element)>;
void addElement(const std::string& name, Maker maker, bool grows = false);

// The same before the game begins: static const Layout::NewElement flag("TeamFlag", [](LayoutElement& e) { ... });
struct NewElement {
    NewElement(const std::string& name, Maker maker, bool grows = false) { addElement(name, std::move(maker), grows); }
};

}  // namespace Layout
