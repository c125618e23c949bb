/*
 * Runs the cell editor on top of the normal war map. init() queues tasks that build the map, label
 * the cities and add the lattice, the brush and the overlay. A tap on a city goes through
 * selectCity() to EditedCeils and the overlay. While a key is held, the brush passes mouse
 * movements to paint(), which turns them into cell keys, changes EditedCeils and redraws the areas
 * through getLands(). The table file is written only by save().
 */
#include "Tools/LegionEditScene.h"

#include <cmath>

#include "Serialize.h"
#include "WarMap/LegionMinMapNode.h"
#include "WarMap/MapCityView.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Renderer.h"
#include "shared/war/RescueTables.h"

REGISTER_SCENE(LegionEditScene, "Map.LegionEditScene");

// ---------------------------------------------------------------- the overlay

// The minimap, and the name and colour of the selected city.
class EditMiniUI : public View {
public:
    void init() override {
        View::init();
        fillScreen();
        loadLayout("LegionScene/NodeUI/LegionEdit");
        const bool isRescue = LegionEditScene::running() && LegionEditScene::running()->isRescue();
        const auto overlay =
            Layout::load(isRescue ? "RescueEmperor/RescueEmperorBuildMain" : "LegionScene/NodeUI/LegionBuildMain");
        // The shared pointer keeps the node alive between leaving its old parent and joining the
        // new one.
        const auto part = overlay->need("smallmap").shared_from_this();
        part->removeFromParent();
        m_csNode->addChild(part);
        for (const char* button : {"voice", "help", "battlelog", "timetips"}) {
            if (Node* node = part->find(button)) node->setVisible(false);
        }
        constexpr Size kFrame{35, 25};
        Node& map = part->need("map");
        m_map = &map.add(std::make_shared<LegionMinMapNode>(map.getContentSize().width, kFrame));
        map.need("map_bg").onTap([] { g_scene->openDialog("Map.EditMiniMapPanel"); });
        part->need("search").onTap([] { g_scene->openDialog("Map.LegionEditSearchCityPanel"); });
    }
    void updateMiniMap() { m_map->updateViewport(); }
    void showCity(const std::string& name, const std::string& tones) {
        need<Label>("city").setString(name);
        need("color").setColor(Art::colorOf(tones));
        // Empty tones mean that there is no colour to show, as with the text before the first
        // selection.
        need("color").setVisible(!tones.empty());
    }

private:
    LegionMinMapNode* m_map = nullptr;
};

// The step is a cell's width and height from EditedCeils::keyAt(), scaled. One tile holds the two
// diagonals of that rectangle, and repeated tiles join them into the borders of the diamonds. Both
// places must use the same numbers, or the lines won't match the painted cells.
CeilLattice::CeilLattice(Size size, float scale) : m_step{250 * scale, 150 * scale} {
    setContentSize(size);
    setOpacity(64);
    const auto paint = [step = m_step](Canvas& canvas) {
        canvas.line(0, 0, step.width, step.height, rgb(0xFF0000), 1.5f);
        canvas.line(0, step.height, step.width, 0, rgb(0xFF0000), 1.5f);
    };
    m_texture = std::make_shared<Texture>(Texture::Layers{paint}, m_step);
}

void CeilLattice::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    // The last tiles can reach over the edge. With a width of 600 and a step of 250, they start at
    // 0, 250 and 500, and the last one is cut at 600.
    renderer.pushClip(state, {0, 0, size.width, size.height});
    for (float y = 0; y < size.height; y += m_step.height) {
        for (float x = 0; x < size.width; x += m_step.width)
            renderer.drawTexture(state, *m_texture, {x, y, m_step.width, m_step.height});
    }
    renderer.popClip();
}

// ---------------------------------------------------------------- the map

namespace {

template <class Row>
std::vector<const WarCityRow*> citysOf() {
    std::vector<const WarCityRow*> citys;
    // Stops at the first missing id, so the city with id n is at index n - 1. getCityName() relies
    // on this.
    for (int id = 1; const auto row = Row::find(id); ++id) citys.push_back(row);
    return citys;
}

std::string nameOf(const WarCityRow& city) { return Serialize::fill("%s(%d)", city.city_name, city.id); }

}  // namespace

// m_citys is chosen with m_isRescue, so m_isRescue has to stay declared before it in the class.
LegionEditScene::LegionEditScene(Args args)
    : m_isRescue(args.mapType == GameMapType::kRescueMap),
      m_citys(m_isRescue ? citysOf<RescueEmperorCityConfig>() : citysOf<LegionCityConfig>()),
      m_ceils(args.mapType) {}

void LegionEditScene::init() {
    MapScene::init();
    logLine("output path:" + m_ceils.getFile());
    addTask([this] { buildMap(m_isRescue ? "RescueEmperor/RescueEmperorScene" : "LegionScene/NodeUI/LegionScene"); });
    constexpr size_t kCitysInAStep = 3;
    // Ten cities make four tasks, which start at 0, 3, 6 and 9. The limit in the inner loop lets
    // the last one handle a single city.
    for (size_t first = 0; first < m_citys.size(); first += kCitysInAStep) {
        addTask([this, first] {
            for (size_t i = first; i < std::min(first + kCitysInAStep, m_citys.size()); ++i) addCity(*m_citys[i]);
        });
    }
    addTask([this] {
        m_csNode->addChild(std::make_shared<CeilLattice>(m_csNode->getContentSize(), 1.f), kLands);
        addBrush();
        // m_ui is null until this last task has run, so code that can be called earlier has to
        // check it.
        m_ui = &add(create<EditMiniUI>());
        m_ui->showCity(Serialize::text("LegionEdit_choose"), "");
    });
}

void LegionEditScene::loadFinish() {
    MapScene::loadFinish();
    // onExit() has to undo this, so that the application doesn't notify a scene that has been
    // left.
    Application::instance().addListener(*this);
}

void LegionEditScene::onExit() {
    MapScene::onExit();
    Application::instance().removeListener(*this);
}

std::map<int, std::vector<int>> LegionEditScene::getRoads() const {
    std::map<int, std::vector<int>> roads;
    for (const WarCityRow* city : m_citys) roads[city->id] = city->neighborhood;
    return roads;
}

std::string LegionEditScene::getCityName(int cityId) const {
    // The id must be between 1 and the number of cities, because it is used as an index without a
    // check.
    return m_citys[static_cast<size_t>(cityId) - 1]->city_name;
}

std::vector<HeldLand> LegionEditScene::getLands() const {
    std::vector<HeldLand> lands;
    for (const auto& [id, city] : m_ceils.getCitys()) {
        const std::string tones = EditedCeils::tonesOf(city);
        // A city whose colour number is outside the palette isn't drawn, but its cells stay in the
        // table and are saved.
        if (!tones.empty()) lands.push_back({.tones = tones, .cells = city.ceilList});
    }
    return lands;
}

void LegionEditScene::onViewportChanged() {
    if (m_ui) m_ui->updateMiniMap();
}

void LegionEditScene::addCity(const WarCityRow& city) {
    Node* place = getCityNode(city.id);
    // Cities without a node on the map get no marker, so they can't be selected by a tap.
    if (!place) return;
    constexpr float kBelow = 34;
    Node& marker = place->add(std::make_shared<Art>(Art::Picture{.name = "pin", .scale = 0.4f}));
    marker.setScale(kFigures);
    Node& name = place->add(std::make_shared<Label>(nameOf(city), Label::Style{.size = 20, .outline = 2}));
    name.setAnchorPoint({0.5f, 0.5f});
    name.setPosition(0, -kBelow);
    name.setScale(kFigures);
    // The handlers keep a reference to the row, so `city` must outlive the nodes. init() passes
    // rows of the table and no temporary copies.
    for (Node* node : {&marker, &name})
        node->setTouch({.onEnded = [this, &city](const Touch&) { selectCity(city); }, .isSwallow = false});
}

void LegionEditScene::selectCity(const WarCityRow& city) {
    // This comes first because it creates the entry of a new city and gives it a colour.
    // Otherwise, at() would throw for a city that isn't in the table yet.
    m_ceils.selectCity(city.id);
    m_ui->showCity(nameOf(city), EditedCeils::tonesOf(m_ceils.getCitys().at(city.id)));
    constexpr float kAbove = 50;
    if (m_mark) m_mark->removeFromParent();
    // The node exists, because only the touch handlers from addCity() lead here, and they are set
    // only on cities with a node.
    m_mark = makeTargetMark(getCityNode(city.id)->getBoundingBox().getCenterXY() + Vec{0, kAbove}, "red");
    m_csNode->addChild(m_mark, kTroops);
}

// ---------------------------------------------------------------- drawing

// Adds a node above the map that receives the mouse while A or Q is held. Otherwise, the mouse moves the map.
void LegionEditScene::addBrush() {
    Node& brush = add(std::make_shared<Node>());
    brush.fillScreen();
    brush.setTouch({
        .onBegan =
            [this](const Touch& touch) {
                // Forgets the last cell of the previous stroke, so that a new stroke can begin in
                // the same cell.
                m_touched.reset();
                if (!m_isAdding && !m_isRemoving) return false;
                // Both ends are the same, so a click without movement paints one cell.
                paint(touch.location, touch.location);
                return true;
            },
        .onMoved = [this](const Touch& touch) { paint(touch.previous, touch.location); },
        .isScale = false,
    });
}

// Samples the way between two mouse positions, so that a fast movement leaves no gaps. A way of 50
// units gives 1 + 2 = 3 steps of about 17 units. Without movement there is one step, so the
// division is never by zero. The loop starts at 1 because the start point was already painted by
// the previous call.
void LegionEditScene::paint(Vec from, Vec to) {
    constexpr float kStep = 20;  // much smaller than a cell
    const Vec start = m_csNode->convertToNodeSpace(from), way = m_csNode->convertToNodeSpace(to) - start;
    const int steps = 1 + static_cast<int>(std::hypot(way.x, way.y) / kStep);
    for (int i = 1; i <= steps; ++i) {
        const int key = EditedCeils::keyAt(start + way * (static_cast<float>(i) / static_cast<float>(steps)));
        // Remembers the new cell and skips it if the previous sample was in it too. An empty
        // m_touched equals no key.
        if (std::exchange(m_touched, key) == key) continue;
        // If both keys are held, an owned cell is removed and a free cell is added, since add()
        // runs only if remove() has changed nothing. The areas are redrawn only after a change.
        if ((m_isRemoving && m_ceils.remove(key)) || (m_isAdding && m_ceils.add(key))) refreshLands();
    }
}

void LegionEditScene::onKeyDown(const std::string& key) {
    if (!getAllDialogs().empty()) return;  // a dialog can have a text input
    if (key == "A") m_isAdding = true;
    if (key == "Q") m_isRemoving = true;
    if (key == "S") save();
    if (key == "`") openDialog("Map.EditMiniMapPanel");
}

// Unlike onKeyDown(), this doesn't check for dialogs. A key that is released while a dialog is
// open must still end the drawing.
void LegionEditScene::onKeyUp(const std::string& key) {
    if (key == "A") m_isAdding = false;
    if (key == "Q") m_isRemoving = false;
}

void LegionEditScene::save() {
    const bool isSaved = m_ceils.save();
    logLine(isSaved ? "save success!!!" : "save fail!!!");
    showTips(Serialize::format(isSaved ? "LegionEdit_saved" : "LegionEdit_failed", m_ceils.getFile()));
}
