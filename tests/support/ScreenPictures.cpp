#include "support/ScreenPictures.h"

#include <SDL2/SDL_image.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Fonts.h"
#include "platform/Random.h"
#include "platform/Renderer.h"
#include "platform/Skeleton.h"
#include "platform/Texture.h"
#include "platform/Theme.h"

namespace fs = std::filesystem;

namespace {

// The greatest differences of a colour, of 255, that don't count. Other versions of the libraries draw edges
// differently, by up to 32, but hardly change areas. Faults can change dark areas by only 35.
constexpr int kEdgeTolerance = 48, kAreaTolerance = 24;

Pixels drawScreen() {
    constexpr float kScale = 1 / 3.f;  // pixels per unit
    constexpr int kStep = 16;          // with fewer colours, the files are a third as large
    const Application& game = Application::instance();
    const Size size = game.visibleSize();
    Renderer renderer(static_cast<int>(size.width * kScale), static_cast<int>(size.height * kScale));
    renderer.setVisibleHeight(size.height);
    renderer.begin();
    Fonts::areHidden = true;
    game.scene()->visit(renderer, {{kScale, 0, 0, -kScale, 0, size.height * kScale}});
    Fonts::areHidden = false;
    Pixels pixels = renderer.readPixels();
    for (uint8_t& value : pixels.rgba) value = static_cast<uint8_t>(std::min(255, (value + kStep / 2) / kStep * kStep));
    return pixels;
}

// Returns no pixels if the file doesn't exist.
Pixels load(const std::string& file) {
    SDL_Surface* loaded = IMG_Load(file.c_str());
    SDL_Surface* surface = loaded ? SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(loaded);
    if (!surface) return {};
    const auto* bytes = static_cast<const uint8_t*>(surface->pixels);
    Pixels pixels{surface->w, surface->h, {bytes, bytes + size_t(surface->pitch) * size_t(surface->h)}};
    SDL_FreeSurface(surface);
    return pixels;
}

// Returns the new picture with dark colours, and with the changed places in white. Returns no pixels if both pictures
// look the same.
Pixels markChanges(const Pixels& before, const Pixels& now) {
    Pixels marked = now;
    std::vector<int> differences;
    for (size_t i = 0; i < now.rgba.size(); i += 4) {
        int& difference = differences.emplace_back();
        for (size_t channel = i; channel < i + 3; ++channel)
            difference = std::max(difference, std::abs(now.rgba[channel] - before.rgba[channel]));
    }
    // True if the pixel is in the middle of a changed square with a width of three pixels.
    const auto isInArea = [&](size_t pixel) {
        const auto width = static_cast<size_t>(now.width), x = pixel % width, y = pixel / width;
        if (x == 0 || y == 0 || x + 1 == width || y + 1 == static_cast<size_t>(now.height)) return false;
        int least = 255;
        for (const size_t row : {pixel - width, pixel, pixel + width})
            for (size_t i = row - 1; i <= row + 1; ++i) least = std::min(least, differences[i]);
        return least > kAreaTolerance;
    };
    bool isSame = true;
    for (size_t pixel = 0; pixel < differences.size(); ++pixel) {
        const bool isChanged = differences[pixel] > kEdgeTolerance || isInArea(pixel);
        if (isChanged) isSame = false;
        for (size_t channel = 4 * pixel; channel < 4 * pixel + 3; ++channel)
            marked.rgba[channel] = isChanged ? 255 : now.rgba[channel] / 4;
    }
    return isSame ? Pixels() : marked;
}

// Saves pictures of the same size side by side.
void save(const std::vector<Pixels>& pictures, const std::string& file) {
    Pixels all{0, pictures.front().height, {}};
    for (const Pixels& picture : pictures) all.width += picture.width;
    for (int y = 0; y < all.height; ++y) {
        for (const Pixels& picture : pictures) {
            const ptrdiff_t row = ptrdiff_t(picture.width) * 4;
            const auto begin = picture.rgba.begin() + y * row;
            all.rgba.insert(all.rgba.end(), begin, begin + row);
        }
    }
    fs::create_directories(fs::path(file).parent_path());
    savePicture(std::move(all), file);
}

}  // namespace

ScreenPictures::ScreenPictures() {
    randomSource().seed(1);
    // Replaces each search path by a folder with links to its contents, but without the final pictures.
    std::vector<std::string> folders;
    for (const std::string& usual : m_usual) {
        const fs::path folder = fs::path(Files::writablePath()) / "without-images" / std::to_string(folders.size());
        fs::create_directories(folder);
        std::error_code ignored;
        for (const auto& entry : fs::directory_iterator(usual, ignored)) {
            const fs::path name = entry.path().filename();
            if (name != "images" && name != "figures") fs::create_symlink(fs::absolute(entry), folder / name, ignored);
        }
        folders.push_back(folder.string());
    }
    Files::setSearchPaths(std::move(folders));
    // An earlier test can have loaded final pictures.
    Skeleton::clearCache();
    Theme::removeUnused();
    Art::removeUnused();
    TextureCache::removeUnused();
}

void ScreenPictures::compare(const std::string& name) const {
    const std::string file = "tests/pictures/" + name + ".png", report = "out/pictures/" + name + ".png";
    const Pixels before = load(file), now = drawScreen();
    const bool isNew = before.rgba.size() != now.rgba.size();
    const Pixels changes = isNew ? now : markChanges(before, now);
    if (changes.empty()) return;
    if (std::getenv("ACCEPT")) return save({now}, file);
    save(isNew ? std::vector{now} : std::vector{before, now, changes}, report);
    ADD_FAILURE() << (isNew ? file + " doesn't exist yet, or has another size: " : "the screen looks different: ")
                  << report;
}
