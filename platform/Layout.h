#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/Node.h"

// Layouts are XML files under data/layouts: "UI/ConfirmPanel" or "UI/ConfirmPanel.csb" is
// data/layouts/UI/ConfirmPanel.xml. A layout says what a thing is; the theme knows how it is drawn.
//
//   <Layout w="560" h="300">
//     <Panel name="bg"/>
//     <TitleBar key="ui_confirm_title" centered="1"/>
//     <CloseButton name="close"/>
//     <Label name="content" top="84" size="20" wrap="480" align="center"/>
//     <Row gap="32" bottom="24">
//       <Button name="cancel" key="ui_cancel"/>
//       <Button name="ok" key="ui_ok" kind="primary"/>
//     </Row>
//   </Layout>
//
// Place. `left`, `right`, `top` and `bottom` give the distance of a node's box from that edge of its parent; two
// opposite edges stretch it; an axis without any centres it. `dx` and `dy` (upwards) shift it from there. A text keeps
// the edge it was placed by when it grows; when a parent's size changes, its children follow their edges. In a layout
// without a size, such as a tip, all lies around the centre.
// Every element takes: name w h left right top bottom dx dy scale rotation opacity z hidden="1" gray="1" clip="1".
//
// Groups: Node (without a size: as large as its parent); Row, Column (gap, align="start|center|end") and Grid
// (columns, gap) place their visible children one after another and are as large as these. Groups without a name do
// not count in paths.
//
// Words: Label (text or key, font="S|SB|K", size, color, wrap, align="left|center|right", outline, shadow, rich="1",
// line: its height), Heading (text or key). A fixed word for the player is a `key` of data/texts; `text` is a sample
// that code replaces.
// Frames: Panel (fills its parent), TitleBar (text or key, centered="1"; its Label is `title`), ColorLayer (color,
// opacity), and every name of the theme's `Look`: Tray, ListRow, Divider, Tip, Strip, Plate, EmptySlot, Chevron ...
// Touch: Button (text or key, kind="primary|secondary|quiet", disabled="1"), CloseButton, RoundButton
// (kind="plus|minus|left|right| up|down|help"), Tab and SideTab (text or key, locked="1", light="1"), CheckBox (text or
// key, selected="1"), Slider (value), Input (key: the hint, length, password="1", centered="1"), EntryButton
// (character, key, kind="feature| activity|system", radius). Data: Bar (kind="jade|life|time", percent), ScrollView
// (direction="vertical|horizontal|both", gap, hint="0"), PageView, Image (file, missing: what stands in for it, as
// Theme::placeholder() reads it), Skeleton (figure, action).
//
// Movement:
//   <Timeline name="start" time="0.3"><Track node="bg" property="scale" from="0.9" to="1" begin="0" end="0.3"
//   ease="BackOut"/></Timeline>
// with the properties scale, opacity, rotation, x and y (the last two as shifts from the node's place).
namespace Layout {

// A new tree, its root being a plain node.
std::shared_ptr<Node> load(std::string_view fileName);
// The same, into a node that exists: the root's size and children become its own.
void loadInto(Node& root, std::string_view fileName);
bool exists(std::string_view fileName);

// Plays a timeline of the layout that `root` was loaded from, once or for ever. Without a name: the first one. A
// missing timeline ends at once, and its end is reported all the same, in the next frame.
void play(Node& root, std::string_view timeline, std::function<void()> onEnd = nullptr, bool loop = false,
          float speed = 1);

// What turns a `key` into the text of the player's language.
void setTexts(std::function<std::string(const std::string& key)> lookup);

// A feature's own element: registered once, used in every layout. The maker gets an attribute by name, "" if absent.
using Attributes = std::function<std::string(const char* name)>;
using Maker = std::function<std::shared_ptr<Node>(const Attributes& attributes)>;
void addElement(const std::string& name, Maker maker);

}  // namespace Layout

// Places its visible children one after another, again whenever one changes. It is as large as they are.
class Flow : public Node {
public:
    enum class Kind {
        Row,
        Column,
        Grid
    };
    enum class Align {
        Start,
        Center,
        End
    };
    explicit Flow(Kind kind, float gap = 8, int columns = 1, Align align = Align::Center)
        : m_kind(kind), m_gap(gap), m_columns(columns), m_align(align) {}
    void arrange();

protected:
    void onChildChanged() override { arrange(); }

private:
    Kind m_kind;
    float m_gap;
    int m_columns;
    Align m_align;
    bool m_arranging = false;
};
