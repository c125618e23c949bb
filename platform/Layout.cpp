#include "platform/Layout.h"

#include <charconv>
#include <map>
#include <optional>
#include <pugixml.hpp>
#include <set>

#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/ScrollView.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

namespace {

using NodePtr = std::shared_ptr<Node>;

struct File {
    std::string name;
    std::string text;
    pugi::xml_document document;
};

std::function<std::string(const std::string&)>& texts() {
    static std::function<std::string(const std::string&)> lookup;
    return lookup;
}

// "UI/Confirm.csb" and "UI/Confirm" are one layout.
std::string bareName(std::string_view fileName) {
    const size_t dot = fileName.rfind('.');
    const bool hasExtension = dot != std::string_view::npos && fileName.find('/', dot) == std::string_view::npos;
    return std::string(hasExtension ? fileName.substr(0, dot) : fileName);
}

int lineOf(const File& file, ptrdiff_t offset) {
    return 1 +
           static_cast<int>(std::count(file.text.begin(), file.text.begin() + std::max<ptrdiff_t>(0, offset), '\n'));
}

const File* fileOf(std::string_view fileName) {
    static std::map<std::string, std::unique_ptr<File>> files;
    const std::string name = bareName(fileName);
    if (const auto known = files.find(name); known != files.end()) return known->second.get();
    auto& file = files[name];
    const auto text = Files::read("layouts/" + name + ".xml");
    if (!text) {
        reportError("no layout " + name);
        return nullptr;
    }
    file = std::make_unique<File>(File{name, *text, {}});
    const auto result = file->document.load_string(file->text.c_str());
    if (!result || std::string_view(file->document.document_element().name()) != "Layout") {
        reportError("layout " + name + ":" + std::to_string(lineOf(*file, result.offset)) + ": " +
                    (result ? "the root must be <Layout>" : result.description()));
        file = nullptr;
    }
    return file.get();
}

// The attributes of one element. What nobody asked for is a mistake of the file.
class Element {
public:
    Element(const File& file, pugi::xml_node xml) : m_file(file), m_xml(xml) {}

    std::string_view tag() const { return m_xml.name(); }
    pugi::xml_node xml() const { return m_xml; }

    std::string text(const char* name, const char* otherwise = "") {
        m_read.insert(name);
        return m_xml.attribute(name).as_string(otherwise);
    }
    std::optional<float> number(const char* name) {
        const std::string value = text(name);
        if (value.empty()) return std::nullopt;
        char* end = nullptr;
        const float parsed = std::strtof(value.c_str(), &end);
        if (*end) complain(std::string(name) + "=\"" + value + "\" is no number");
        return parsed;
    }
    float number(const char* name, float otherwise) { return number(name).value_or(otherwise); }
    bool flag(const char* name, bool otherwise = false) { return number(name, otherwise ? 1 : 0) != 0; }

    // One of some words, by their place in the list.
    template <class E>
    E choice(const char* name, std::initializer_list<const char*> words, E otherwise = E{}) {
        const std::string value = text(name);
        if (value.empty()) return otherwise;
        int i = 0;
        std::string all;
        for (const char* word : words) {
            if (value == word) return static_cast<E>(i);
            all += (i++ ? ", " : "") + std::string(word);
        }
        complain(std::string(name) + "=\"" + value + "\" should be one of " + all);
        return otherwise;
    }

    // The words on the element: a key of the texts, or a sample.
    std::string words() {
        const std::string key = text("key"), sample = text("text");
        return key.empty() || !texts() ? sample + key : texts()(key);
    }

    void complain(const std::string& text) const {
        reportError("layout " + m_file.name + ":" + std::to_string(lineOf(m_file, m_xml.offset_debug())) + ": <" +
                    std::string(tag()) + ">: " + text);
    }
    void checkUnread() const {
        for (const auto& attribute : m_xml.attributes()) {
            if (!m_read.contains(attribute.name())) complain(std::string("unknown attribute ") + attribute.name());
        }
    }
    const File& file() const { return m_file; }

private:
    const File& m_file;
    pugi::xml_node m_xml;
    std::set<std::string, std::less<>> m_read;
};

// ---------------------------------------------------------------- elements

// What it is, and how it lies by itself.
struct Made {
    NodePtr node;
    bool fills = false;                     // without a size: as large as its parent
    bool growsFromEdge = false;             // keeps the edge that it was placed by
    std::optional<float> left, right, top;  // where it lies if the file doesn't say
    float indent = 0;                       // drawn to the left of its box
};

constexpr std::pair<const char*, Look> kFrames[] = {
    {"Tray", Look::Tray},
    {"ListRow", Look::ListRow},
    {"ListRowSelected", Look::ListRowSelected},
    {"Divider", Look::Divider},
    {"Tip", Look::Tip},
    {"Strip", Look::Strip},
    {"StripMark", Look::StripMark},
    {"StripMarkReady", Look::StripMarkReady},
    {"Shelf", Look::Shelf},
    {"Plate", Look::Plate},
    {"CurrencyBox", Look::CurrencyBox},
    {"EmptySlot", Look::EmptySlot},
    {"Disc", Look::Disc},
    {"Arrow", Look::Arrow},
    {"StarOn", Look::StarOn},
    {"StarOff", Look::StarOff},
    {"StepOn", Look::StepOn},
    {"StepOff", Look::StepOff},
    {"LevelDisc", Look::LevelDisc},
    {"RedDot", Look::RedDot},
    {"RedPill", Look::RedPill},
    {"Chevron", Look::Chevron},
    {"Padlock", Look::Padlock},
    {"SelectedFrame", Look::SelectedFrame},
    {"HeadingMark", Look::HeadingMark},
    {"ButtonFace", Look::ButtonSecondary},
};

std::map<std::string, Layout::Maker>& ownElements() {
    static std::map<std::string, Layout::Maker> makers;
    return makers;
}

Label::Style labelStyle(Element& e) {
    const std::string font = e.text("font", "S");
    Label::Style style;
    style.font = font == "K" ? Font::K : font == "SB" ? Font::SB : Font::S;
    if (font != "K" && font != "S" && font != "SB") e.complain("font=\"" + font + "\" should be one of K, S, SB");
    style.size = e.number("size", 18);
    style.color = e.text("color", "A0");
    style.width = e.number("wrap", 0);
    style.lineHeight = e.number("line", 0);
    style.align = e.choice<Label::Align>("align", {"left", "center", "right"});
    style.outline = e.number("outline", 0);
    style.shadow = e.number("shadow", 0);
    return style;
}

NodePtr makeRoundButton(Element& e) {
    enum Kind {
        Plus,
        Minus,
        Left,
        Right,
        Up,
        Down,
        Help
    };
    const Kind kind = e.choice<Kind>("kind", {"plus", "minus", "left", "right", "up", "down", "help"});
    if (kind == Help) return std::make_shared<Sprite>(Theme::entryButton(Theme::Tile::System, "助", 17));
    const float size = kind == Plus || kind == Minus ? 32 : 36;
    auto disc = std::make_shared<ThemeBox>(Look::Disc, Size{size, size});
    auto& sign = disc->add(std::make_shared<ThemeBox>(kind == Plus    ? Look::PlusSign
                                                      : kind == Minus ? Look::MinusSign
                                                                      : Look::Arrow));
    sign.setPosition(size / 2, size / 2);
    sign.setRotation(kind == Left ? 180 : kind == Up ? -90 : kind == Down ? 90 : 0);
    return disc;
}

NodePtr makeEntryButton(Element& e) {
    const auto tile = e.choice<Theme::Tile>("kind", {"feature", "activity", "system"});
    const float radius = e.number("radius", 25);
    auto button = std::make_shared<Node>();
    button->setAnchorPoint({0.5f, 0.5f});
    button->setContentSize({2 * radius, 2 * radius});
    auto& icon = button->add(std::make_shared<Sprite>(Theme::entryButton(tile, e.text("character"), radius)));
    icon.setPosition(radius, radius);
    icon.setName("icon");
    auto& caption = button->add(std::make_shared<Label>(
        e.words(), Label::Style{.font = Font::SB, .size = 16, .color = "FFF3DF", .outline = 2}));
    caption.setPosition(radius, -11);
    caption.setName("caption");
    return button;
}

NodePtr makeImage(Element& e) {
    auto image = std::make_shared<Sprite>();
    const std::string missing = e.text("missing"), file = e.text("file");
    if (!missing.empty()) {
        const auto texture = Theme::placeholder(missing);
        if (!texture) e.complain("missing=\"" + missing + "\" names no picture");
        image->setMissing(texture);
    }
    if (!file.empty()) image->setImage(file);
    return image;
}

std::optional<Made> makeElement(Element& e) {
    const std::string_view tag = e.tag();
    const auto flow = [&](Flow::Kind kind) {
        const auto align = e.choice<Flow::Align>("align", {"start", "center", "end"}, Flow::Align::Center);
        return Made{
            .node = std::make_shared<Flow>(kind, e.number("gap", 8), static_cast<int>(e.number("columns", 1)), align),
            .growsFromEdge = true};
    };
    if (tag == "Node") return Made{.node = std::make_shared<Node>(), .fills = true};
    if (tag == "Row") return flow(Flow::Kind::Row);
    if (tag == "Column") return flow(Flow::Kind::Column);
    if (tag == "Grid") return flow(Flow::Kind::Grid);
    if (tag == "Label" || tag == "Heading") {
        const bool isHeading = tag == "Heading";
        auto label = std::make_shared<Label>(
            std::string(), isHeading ? Label::Style{.font = Font::K, .size = 17, .color = "E6C68C"} : labelStyle(e));
        if (e.flag("rich"))
            label->setRichText(e.words());
        else
            label->setString(e.words());
        if (isHeading) {
            auto& mark = label->add(std::make_shared<ThemeBox>(Look::HeadingMark));
            mark.setPosition(-11, label->getContentSize().height / 2);
        }
        return Made{.node = label, .growsFromEdge = true, .indent = isHeading ? 15.f : 0};
    }
    if (tag == "Panel") return Made{.node = std::make_shared<ThemeBox>(Look::Panel), .fills = true};
    if (tag == "TitleBar")
        return Made{.node = std::make_shared<TitleBar>(e.words(), e.flag("centered")), .left = 0, .right = 0, .top = 0};
    if (tag == "ColorLayer") {
        auto layer = std::make_shared<ColorLayer>(colorOf(e.text("color", "000000")), e.number("opacity", 255));
        layer->setAnchorPoint({0.5f, 0.5f});
        return Made{.node = layer, .fills = true};
    }
    if (tag == "Button") {
        const auto kind = e.choice<Button::Kind>("kind", {"primary", "secondary", "quiet"}, Button::Kind::Secondary);
        auto button = std::make_shared<Button>(e.words(), kind);
        if (e.flag("disabled")) button->setEnabledLook(false);
        return Made{button};
    }
    if (tag == "CloseButton") return Made{.node = std::make_shared<ThemeBox>(Look::CloseDisc), .right = 11, .top = 7};
    if (tag == "RoundButton") return Made{makeRoundButton(e)};
    if (tag == "EntryButton") return Made{makeEntryButton(e)};
    if (tag == "Tab" || tag == "SideTab") {
        auto tab = std::make_shared<TabButton>(e.words(), tag == "Tab" ? TabButton::Kind::Top : TabButton::Kind::Side);
        tab->setLight(e.flag("light"));
        if (e.flag("locked")) tab->setLocked(true);
        return Made{tab};
    }
    if (tag == "CheckBox") {
        auto box = std::make_shared<CheckBox>(e.words());
        box->setSelected(e.flag("selected"));
        return Made{box};
    }
    if (tag == "Slider") {
        auto slider = std::make_shared<Slider>();
        slider->setValue(e.number("value", 0));
        return Made{slider};
    }
    if (tag == "Input") {
        auto input = std::make_shared<TextInput>(Size{240, 40}, e.words());
        input->setMaxLength(static_cast<int>(e.number("length", 0)));
        input->setPassword(e.flag("password"));
        input->setCentered(e.flag("centered"));
        return Made{input};
    }
    if (tag == "Bar") {
        const auto kind = e.choice<ProgressBar::Kind>("kind", {"jade", "life", "time"});
        auto bar = std::make_shared<ProgressBar>(Size{250, 14}, kind);
        bar->setPercent(e.number("percent", 0));
        return Made{bar};
    }
    if (tag == "ScrollView") {
        const auto direction = e.choice<ScrollView::Direction>("direction", {"vertical", "horizontal", "both"});
        auto view = std::make_shared<ScrollView>(Size{}, direction);
        view->setGap(e.number("gap", 0));
        view->setHintEnabled(e.flag("hint", true));
        return Made{.node = view, .fills = true};
    }
    if (tag == "PageView") return Made{.node = std::make_shared<PageView>(), .fills = true};
    if (tag == "Image") return Made{makeImage(e)};
    if (tag == "Skeleton") {
        auto figure = std::make_shared<Skeleton>(e.text("figure"));
        figure->play(e.text("action", "animation"), true);
        return Made{figure};
    }
    for (const auto& [name, look] : kFrames) {
        if (tag == name) return Made{std::make_shared<ThemeBox>(look)};
    }
    const auto own = ownElements().find(std::string(tag));
    if (own != ownElements().end()) return Made{own->second([&e](const char* name) { return e.text(name); })};
    return std::nullopt;
}

// ---------------------------------------------------------------- places

void buildChildren(const File& file, pugi::xml_node xml, Node& parent);

void build(const File& file, pugi::xml_node xml, Node& parent) {
    Element e(file, xml);
    std::optional<Made> made = makeElement(e);
    if (!made) return e.complain("unknown element");
    Node& node = *made->node;
    node.setName(e.text("name"));

    const bool isInFlow = dynamic_cast<Flow*>(&parent) != nullptr;
    Placement place{e.number("left"),
                    e.number("right"),
                    e.number("top"),
                    e.number("bottom"),
                    {e.number("dx", 0), e.number("dy", 0)}};
    if (!place.left && !place.right) place.left = made->left, place.right = made->right;
    if (!place.top && !place.bottom) place.top = made->top;
    if (place.left) *place.left += made->indent;
    const auto width = e.number("w"), height = e.number("h");
    if (made->fills && !isInFlow) {
        if (!width && !place.left) place.left = 0;
        if (!width && !place.right) place.right = 0;
        if (!height && !place.top) place.top = 0;
        if (!height && !place.bottom) place.bottom = 0;
    }

    // Its size first: children lie by its edges.
    const Size room = parent.getContentSize(), own = node.getContentSize();
    const bool stretchesX = place.left && place.right && !isInFlow, stretchesY = place.top && place.bottom && !isInFlow;
    const Size size{width        ? *width
                    : stretchesX ? room.width - *place.left - *place.right
                                 : own.width,
                    height       ? *height
                    : stretchesY ? room.height - *place.top - *place.bottom
                                 : own.height};
    if (auto* image = dynamic_cast<Sprite*>(&node); image && size != own)
        image->setFixedSize(size);
    else
        node.setContentSize(size);

    if (const auto scale = e.number("scale")) node.setScale(*scale);
    if (const auto rotation = e.number("rotation")) node.setRotation(*rotation);
    if (const auto opacity = e.number("opacity")) node.setOpacity(*opacity);
    if (e.flag("hidden")) node.setVisible(false);
    if (e.flag("gray")) node.setGray(true);
    if (e.flag("clip")) node.setClipping(true);
    const int order = static_cast<int>(e.number("z", 0));
    buildChildren(file, xml, node);
    e.checkUnread();

    if (made->growsFromEdge)
        node.setAnchorPoint({place.left ? 0 : place.right ? 1 : 0.5f, place.top ? 1 : place.bottom ? 0 : 0.5f});
    parent.addChild(made->node, order);
    if (!isInFlow) node.setPlacement(place);
}

void buildChildren(const File& file, pugi::xml_node xml, Node& parent) {
    for (const pugi::xml_node child : xml.children()) {
        if (child.type() == pugi::node_element && std::string_view(child.name()) != "Timeline")
            build(file, child, parent);
    }
}

// ---------------------------------------------------------------- movement

struct Track {
    std::weak_ptr<Node> node;
    enum Property {
        Scale,
        Opacity,
        Rotation,
        X,
        Y
    } property;
    float from, to, begin, end;
    Ease curve;
    Vec place;  // of the node before it moved

    void apply(float time) const {
        const auto target = node.lock();
        if (!target) return;
        const float share = end > begin ? std::clamp((time - begin) / (end - begin), 0.f, 1.f) : time >= end;
        const float value = from + (to - from) * ease(curve, share);
        switch (property) {
            case Scale: return target->setScale(value);
            case Opacity: return target->setOpacity(std::clamp(value, 0.f, 255.f));
            case Rotation: return target->setRotation(value);
            case X: return target->setPositionX(place.x + value);
            case Y: return target->setPositionY(place.y + value);
        }
    }
};

Track readTrack(const File& file, pugi::xml_node xml, Node& root, float time) {
    Element e(file, xml);
    const std::string path = e.text("node");
    Node* node = path.empty() ? &root : root.getChildByName(path);
    if (!node) e.complain("no child " + path);
    Track track;
    track.property = e.choice<Track::Property>("property", {"scale", "opacity", "rotation", "x", "y"});
    track.from = e.number("from", 0);
    track.to = e.number("to", 0);
    track.begin = e.number("begin", 0);
    track.end = e.number("end", time);
    track.curve = e.choice<Ease>(
        "ease", {"Linear", "SineIn", "SineOut", "SineInOut", "QuadIn", "QuadOut", "QuadInOut", "CubicOut", "ExpoIn",
                 "ExpoOut", "BackIn", "BackOut", "ElasticIn", "ElasticOut", "ElasticInOut", "BounceIn", "BounceOut"});
    if (node) {
        track.node = node->weak_from_this();
        track.place = node->getPosition();
    }
    e.checkUnread();
    return track;
}

}  // namespace

std::shared_ptr<Node> Layout::load(std::string_view fileName) {
    auto root = std::make_shared<Node>();
    loadInto(*root, fileName);
    return root;
}

void Layout::loadInto(Node& root, std::string_view fileName) {
    root.setLayoutName(bareName(fileName));
    const File* file = fileOf(fileName);
    if (!file) return;
    Element e(*file, file->document.document_element());
    const Size size{e.number("w", 0), e.number("h", 0)};
    e.checkUnread();
    root.setAnchorPoint({0.5f, 0.5f});
    root.setContentSize(size);
    buildChildren(*file, e.xml(), root);
}

bool Layout::exists(std::string_view fileName) { return Files::exists("layouts/" + bareName(fileName) + ".xml"); }

void Layout::play(Node& root, std::string_view timeline, std::function<void()> onEnd, bool loop, float speed) {
    const File* file = root.getLayoutName().empty() ? nullptr : fileOf(root.getLayoutName());
    const pugi::xml_node layout = file ? file->document.document_element() : pugi::xml_node();
    const pugi::xml_node xml = timeline.empty()
                                   ? layout.child("Timeline")
                                   : layout.find_child_by_attribute("Timeline", "name", std::string(timeline).c_str());
    std::vector<Track> tracks;
    float time = 0;
    if (xml) {
        Element e(*file, xml);
        time = e.number("time", 0);
        for (const auto track : xml.children("Track")) tracks.push_back(readTrack(*file, track, root, time));
    }
    const Action movement = tween(time / speed, [tracks = std::move(tracks), time](float t) {
        for (const Track& track : tracks) track.apply(t * time);
    });
    if (loop && time > 0) return root.runAction(repeatForever(movement));
    root.runAction(onEnd ? sequence(movement, call(std::move(onEnd))) : movement);
}

void Layout::setTexts(std::function<std::string(const std::string&)> lookup) { texts() = std::move(lookup); }
void Layout::addElement(const std::string& name, Maker maker) { ownElements()[name] = std::move(maker); }

void Flow::arrange() {
    if (m_arranging) return;
    m_arranging = true;  // our own size changes, which we hear of
    std::vector<Node*> shown;
    for (const auto& child : getChildren()) {
        if (child->isVisible()) shown.push_back(child.get());
    }
    const size_t columns = m_kind == Kind::Row      ? std::max<size_t>(1, shown.size())
                           : m_kind == Kind::Column ? 1
                                                    : static_cast<size_t>(std::max(1, m_columns));
    // Each column as wide and each row as high as its largest child.
    std::vector<float> widths(columns), heights((shown.size() + columns - 1) / columns);
    for (size_t i = 0; i < shown.size(); ++i) {
        const Rect box = shown[i]->getBoundingBox();
        widths[i % columns] = std::max(widths[i % columns], box.width);
        heights[i / columns] = std::max(heights[i / columns], box.height);
    }
    const auto sum = [this](const std::vector<float>& lengths) {
        float total = lengths.empty() ? 0 : -m_gap;
        for (const float length : lengths) total += length + m_gap;
        return std::max(0.f, total);
    };
    const Size size{shown.empty() ? 0 : sum(widths), sum(heights)};
    setContentSize(size);
    const float side = m_align == Align::Start ? 0 : m_align == Align::Center ? 0.5f : 1;
    float x = 0, y = size.height;
    for (size_t i = 0; i < shown.size(); ++i) {
        const size_t column = i % columns, row = i / columns;
        if (column == 0) {
            x = 0;
            y -= heights[row] + (row > 0 ? m_gap : 0);
        }
        Node& child = *shown[i];
        const Rect box = child.getBoundingBox();
        // Across its direction a child is aligned; a grid centres.
        const float left = x + (widths[column] - box.width) * (m_kind == Kind::Column ? side : 0.5f);
        const float foot = y + (heights[row] - box.height) * (m_kind == Kind::Row ? 1 - side : 0.5f);
        child.setPosition(child.getPosition() + Vec{left - box.x, foot - box.y});
        x += widths[column] + m_gap;
    }
    m_arranging = false;
}
