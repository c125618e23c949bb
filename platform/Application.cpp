#include "platform/Application.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/Audio.h"
#include "platform/Clock.h"
#include "platform/Endless.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Renderer.h"

struct Application::Window {
    SDL_Window* handle = nullptr;
    const Input::TextTarget* typesInto = nullptr;
    float wheel = 0;  // steps of the mouse wheel that haven't been delivered yet
    Vec wheelPlace;   // where the mouse was at the last step
    ~Window() {
        if (handle) SDL_DestroyWindow(handle);
    }
};

namespace {
// Returns the position and size of a new window, in the middle of the screen's usable part, which excludes the task
// bar. If `width` is 0, the size depends on the screen.
SDL_Rect placeWindow(int width, int height) {
    constexpr int kUsualWidth = 1280, kUsualHeight = 720, kTitleBar = 40;
    SDL_Rect screen;
    const bool isKnown = SDL_GetDisplayUsableBounds(0, &screen) == 0;
    if (width == 0) {
        height = isKnown ? std::max(kUsualHeight, screen.h * 2 / 3) : kUsualHeight;
        width = height * kUsualWidth / kUsualHeight;
    }
    if (!isKnown) return {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
    // A given size may have been saved when a larger screen was connected.
    width = std::min(width, screen.w);
    height = std::min(height, screen.h - kTitleBar);
    return {screen.x + (screen.w - width) / 2, screen.y + (screen.h - kTitleBar - height) / 2, width, height};
}
}  // namespace

Application& Application::instance() {
    // The object is never destroyed. If the display disappears, Xlib calls exit(), and the destructor of the window
    // would wait for the display forever.
    static Application& application = *new Application;
    return application;
}

Application::Application() = default;

void Application::open(const Options& options, std::function<void()> start, std::function<void()> stop) {
    m_start = std::move(start);
    m_stop = std::move(stop);
    m_quits = m_restarts = false;
    Endless::begin();
    int width = options.width, height = options.height;
    if (options.window) {
        // The input method shows the unfinished input in its own window.
        SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
        // SDL uses the driver "offscreen" if it finds no display. The game would then run without a window.
        if (SDL_GetCurrentVideoDriver() == std::string("offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
            throw std::runtime_error("no display found");
        const SDL_Rect box = placeWindow(width, height);
        width = box.w;
        height = box.h;
        m_window = std::make_unique<Window>();
        m_window->handle = SDL_CreateWindow(options.title.c_str(), box.x, box.y, box.w, box.h,
                                            SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (!m_window->handle) throw std::runtime_error(SDL_GetError());
        SDL_StopTextInput();  // until a text input has the focus
        m_renderer = std::make_unique<Renderer>(m_window->handle);
        // After the renderer, because for OpenGL, SDL opens the window again and forgets this size.
        SDL_SetWindowMinimumSize(m_window->handle, kMinWidth, kMinHeight);
        Audio::open();
    } else if (options.draws) {
        m_renderer = std::make_unique<Renderer>(width, height);
    }
    m_windowSize = {static_cast<float>(width), static_cast<float>(height)};
    fitWindow();
    guarded(m_start);
}

// A narrow window shows more than the height of the design, because the buttons of the home screen need the width.
void Application::fitWindow() {
    constexpr float kMinVisibleWidth = 720;
    Size size = m_windowSize;
    if (m_renderer) {
        m_renderer->updateSize();
        size = {static_cast<float>(m_renderer->width()), static_cast<float>(m_renderer->height())};
    }
    if (size.width < 1 || size.height < 1) return;  // some systems report this for a minimised window
    const float height = AppCofing::designSize.height;
    m_visible = {std::max(kMinVisibleWidth, height * size.width / size.height),
                 std::max(height, kMinVisibleWidth * size.height / size.width)};
    if (m_renderer) m_renderer->setVisibleHeight(m_visible.height);
    m_input.clicks().forgetPlace();  // the place has moved, and the mouse is elsewhere
    if (const auto scene = m_scene) guarded([&] { scene->setContentSize(m_visible); });
}

void Application::resize(int width, int height) {
    if (m_window) return SDL_SetWindowSize(m_window->handle, width, height);  // the new size arrives as an event
    m_windowSize = {static_cast<float>(width), static_cast<float>(height)};
    if (m_renderer) m_renderer = std::make_unique<Renderer>(width, height);
    fitWindow();
}

void Application::close() {
    setScene(nullptr);
    m_input.reset();
    if (m_stop) guarded(m_stop);
    m_start = m_stop = nullptr;
    m_nextScene = m_sceneFactory = nullptr;
    takePosted();
    m_timer.removeAllTimer();
    m_ticking.clear();
    m_leaving.clear();
    m_renderer.reset();
    Audio::close();
    if (std::exchange(m_window, nullptr)) SDL_Quit();
}

void Application::run() {
    double last = Clock::steady();
    while (!m_quits) {
        const double now = Clock::steady();
        const bool isSeen = !m_window || !(SDL_GetWindowFlags(m_window->handle) & SDL_WINDOW_MINIMIZED);
        // Limits the step, so that the game continues where it was after a long pause.
        frame(std::min(0.25f, static_cast<float>(now - last)), isSeen);
        last = now;
        if (m_window) {
            const double rest = 1.0 / 60 - (Clock::steady() - now);
            if (rest > 0) SDL_Delay(static_cast<Uint32>(rest * 1000));
        }
    }
}

void Application::frame(float dt, bool draws) {
    ++m_frames;
    Endless::passTime(dt);
    if (m_window) pollEvents();
    for (const auto& function : takePosted()) guarded(function);
    if (const auto scene = m_scene) m_input.dispatch(*scene);
    followFocus();

    for (size_t i = 0; i < m_updates.size(); ++i) {
        if (Updatable* entry = m_updates[i]) guarded([&] { entry->update(dt); });
    }
    std::erase(m_updates, nullptr);
    m_timer.update(dt);

    // Nodes that are added during this loop are updated from the next frame on.
    const size_t count = m_ticking.size();
    for (size_t i = 0; i < count; ++i) {
        const std::shared_ptr<Node> node = m_ticking[i];
        if (!node->tick(dt)) m_ticking[i] = nullptr;
    }
    std::erase(m_ticking, nullptr);

    applySceneSwitch();
    Audio::update();
    if (draws) draw(true);
    m_leaving.clear();
}

void Application::applySceneSwitch() {
    if (std::exchange(m_restarts, false)) {
        setScene(nullptr);
        m_input.reset();
        guarded(m_stop);
        Files::clearCaches();
        takePosted();
        m_nextScene = m_sceneFactory = nullptr;
        m_timer.removeAllTimer();
        m_updates.clear();
        m_listeners.clear();
        guarded(m_start);
    }
    if (const auto holder = m_holder.lock(); holder && holder->isRunning()) m_nextScene = nullptr;
    // A scene can request another scene while it is being added.
    for (int i = 0; m_nextScene && i < 8; ++i) {
        const auto factory = std::exchange(m_nextScene, nullptr);
        const auto old = m_scene;
        // The old scene must be removed first. Its cleanup could otherwise destroy data that the new scene has just
        // created.
        setScene(nullptr);
        if (guarded([&] { setScene(factory()); })) {
            m_sceneFactory = factory;
            continue;
        }
        // Creates the previous scene again, because the removed one has lost its listeners and timers.
        if (m_sceneFactory) guarded([&] { setScene(m_sceneFactory()); });
        if (!m_scene) setScene(old);
    }
}

void Application::setScene(std::shared_ptr<Node> scene) {
    m_input.cancelAll();
    if (m_scene) {
        m_scene->exitTree(true);
        m_leaving.push_back(m_scene);
    }
    m_scene = std::move(scene);
    if (m_scene) m_scene->enterTree();
}

void Application::switchScene(std::function<std::shared_ptr<Node>()> factory) { m_nextScene = std::move(factory); }
void Application::restart() { m_restarts = true; }

void Application::draw(bool isHurried) {
    if (!m_renderer) return;
    m_renderer->begin(isHurried);
    if (m_scene) {
        const float s = m_renderer->scale();
        const DrawState state{{s, 0, 0, -s, 0, static_cast<float>(m_renderer->height())}};
        guarded([&] { m_scene->visit(*m_renderer, state); });
    }
    m_renderer->end();
}

void Application::savePicture(const std::string& file) {
    if (m_renderer) m_renderer->redraw();
    draw();
    if (m_renderer) m_renderer->savePicture(file);
}

void Application::addToUpdateList(Updatable& entry) {
    if (std::ranges::find(m_updates, &entry) == m_updates.end()) m_updates.push_back(&entry);
}
void Application::removeFromUpdateList(Updatable& entry) { std::ranges::replace(m_updates, &entry, nullptr); }

void Application::addListener(ApplicationListener& listener) {
    if (std::ranges::find(m_listeners, &listener) == m_listeners.end()) m_listeners.push_back(&listener);
}
void Application::removeListener(ApplicationListener& listener) { std::erase(m_listeners, &listener); }

void Application::post(std::function<void()> function) {
    const std::scoped_lock lock(m_postedLock);
    m_posted.push_back(std::move(function));
}
std::vector<std::function<void()>> Application::takePosted() {
    const std::scoped_lock lock(m_postedLock);
    return std::exchange(m_posted, {});
}

void Application::addTicking(std::shared_ptr<Node> node) { m_ticking.push_back(std::move(node)); }
void Application::keepUntilFrameEnd(std::shared_ptr<Node> node) { m_leaving.push_back(std::move(node)); }

// Tells the system where the focused text input is, so that the window of the input method opens next to it.
void Application::followFocus() {
    const Input::TextTarget* target = m_input.focus();
    if (!m_window || !m_window->handle || std::exchange(m_window->typesInto, target) == target) return;
    if (!target) return SDL_StopTextInput();
    int width = 0, height = 0;
    SDL_GetWindowSize(m_window->handle, &width, &height);
    const Rect box = target->textArea();
    const float x = static_cast<float>(width) / m_visible.width, y = static_cast<float>(height) / m_visible.height;
    const SDL_Rect area{static_cast<int>(box.x * x), static_cast<int>((m_visible.height - box.getMaxY()) * y),
                        static_cast<int>(box.width * x), static_cast<int>(box.height * y)};
    SDL_SetTextInputRect(&area);
    SDL_StartTextInput();
}

// Returns true if the contents of the window may be lost after the event. The mouse never causes this: some window
// managers offer the focus at each click, and a redraw would end Renderer::keepPicture().
static bool canLosePicture(const SDL_Event& event) {
    if (event.type != SDL_WINDOWEVENT)
        return event.type == SDL_RENDER_TARGETS_RESET || event.type == SDL_RENDER_DEVICE_RESET;
    const auto kind = event.window.event;
    return kind != SDL_WINDOWEVENT_ENTER && kind != SDL_WINDOWEVENT_LEAVE && kind != SDL_WINDOWEVENT_TAKE_FOCUS;
}

void Application::pollEvents() {
    const auto tell = [this](auto&& method) {
        for (ApplicationListener* listener : std::vector(m_listeners)) guarded([&] { method(*listener); });
    };
    const auto place = [this](float x, float y) {  // x and y are shares of the window's size
        return Vec{x * m_visible.width, (1 - y) * m_visible.height};
    };
    const auto design = [&](int x, int y) {
        int width = 0, height = 0;
        SDL_GetWindowSize(m_window->handle, &width, &height);
        return place(static_cast<float>(x) / static_cast<float>(width),
                     static_cast<float>(y) / static_cast<float>(height));
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        if (canLosePicture(event)) m_renderer->redraw();
        switch (event.type) {
            case SDL_QUIT: m_quits = true; break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button != SDL_BUTTON_LEFT || event.button.which == SDL_TOUCH_MOUSEID) break;
                m_window->wheel = 0;  // otherwise, the clicked row could glide away before the button is released
                m_input.push(event.type == SDL_MOUSEBUTTONDOWN ? Input::Phase::Began : Input::Phase::Ended,
                             Touch::kMouse, design(event.button.x, event.button.y));
                break;
            case SDL_MOUSEMOTION:
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    m_input.push(Input::Phase::Moved, Touch::kMouse, design(event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEWHEEL: {
                int x = 0, y = 0;
                SDL_GetMouseState(&x, &y);
                m_window->wheelPlace = design(x, y);
                m_window->wheel += event.wheel.preciseY;
                break;
            }
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                const auto phase = event.type == SDL_FINGERDOWN     ? Input::Phase::Began
                                   : event.type == SDL_FINGERMOTION ? Input::Phase::Moved
                                                                    : Input::Phase::Ended;
                m_input.push(phase, static_cast<int>(event.tfinger.fingerId), place(event.tfinger.x, event.tfinger.y));
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP: {
                const SDL_Keysym& sym = event.key.keysym;
                if (sym.sym == SDLK_F11 || (sym.sym == SDLK_RETURN && (sym.mod & KMOD_ALT))) {
                    const bool isFull = SDL_GetWindowFlags(m_window->handle) & SDL_WINDOW_FULLSCREEN;
                    if (event.type == SDL_KEYDOWN && !event.key.repeat)
                        SDL_SetWindowFullscreen(m_window->handle, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
                    break;
                }
                const std::string key = (sym.mod & KMOD_CTRL ? "Ctrl+" : "") + std::string(SDL_GetKeyName(sym.sym));
                if (m_input.key(key, event.type == SDL_KEYDOWN)) break;
                if (event.type == SDL_KEYUP)
                    tell([&](ApplicationListener& l) { l.onKeyUp(key); });
                else if (!event.key.repeat)
                    tell([&](ApplicationListener& l) { l.onKeyDown(key); });
                break;
            }
            case SDL_TEXTINPUT: m_input.text(event.text.text); break;
            case SDL_AUDIODEVICEREMOVED:
                // `which` is 0 if the device wasn't in use.
                if (!event.adevice.iscapture && event.adevice.which != 0) Audio::onDeviceLost();
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                    if (!(SDL_GetWindowFlags(m_window->handle) & SDL_WINDOW_FULLSCREEN))
                        m_windowSize = {static_cast<float>(event.window.data1), static_cast<float>(event.window.data2)};
                    fitWindow();
                    // The text input has moved, so followFocus() must report its new place.
                    m_window->typesInto = nullptr;
                } else if (event.window.event == SDL_WINDOWEVENT_LEAVE) {
                    // A drag continues outside the window.
                    const bool isPressed = SDL_GetMouseState(nullptr, nullptr) != 0;
                    if (!isPressed) m_input.push(Input::Phase::Cancelled, Touch::kMouse, {});
                } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                    // From now on, SDL doesn't notice if the button is released outside the window.
                    m_input.push(Input::Phase::Cancelled, Touch::kMouse, {});
                } else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                    tell([](ApplicationListener& l) { l.onEnterBackground(); });
                else if (event.window.event == SDL_WINDOWEVENT_RESTORED)
                    tell([](ApplicationListener& l) { l.onEnterForeground(); });
                break;
            default: break;
        }
    }
    // Spreads a step of the wheel over several frames, so that lists and maps glide.
    float& rest = m_window->wheel;
    if (rest == 0) return;
    constexpr float kShare = 0.3f, kSmallest = 0.02f;
    const float step = std::abs(rest) > kSmallest ? rest * kShare : rest;
    rest -= step;
    if (m_scene) m_input.wheel(*m_scene, m_window->wheelPlace, step);
}
