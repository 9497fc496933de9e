/*
 * Runs a scene in fixed steps and lays pictures of it out on contact sheets, five across and three
 * down. In a match each cell holds the court made smaller and, below it, the surroundings of the
 * ball at full size; elsewhere it holds the whole picture. Only the steps that are kept get drawn,
 * and a sheet is saved when it is full or when the time is over.
 */
#include "game/main/Film.h"

#include "engine/core/Loop.h"
#include "engine/world/Camera.h"
#include "game/court_player/Ball.h"
#include "game/court_player/Player.h"
#include "game/match/PlayView.h"
#include "game/match/PosetionManager.h"

namespace {

constexpr int frameWidth = 360, wideHeight = 320, closeHeight = 300, columns = 5, rows = 3;
constexpr int wholeWidth = 270, wholeHeight = 480;  // of each picture in a scene without a match

/// A part of `from`, so many times smaller; beyond its edges it is black.
void Paste(const Bitmap& from, int left, int top, int smaller, Bitmap& to, int x, int y, int width, int height) {
    // Each target pixel is the average of a square of source pixels: with smaller = 3, nine of
    // them. Those outside the source add nothing but still count in the division, which makes them
    // black.
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++) {
            int sum[3] = {};
            for (int i = 0; i < smaller * smaller; i++) {
                const int fromX = left + column * smaller + i % smaller, fromY = top + row * smaller + i / smaller;
                if (fromX < 0 || fromY < 0 || fromX >= from.width || fromY >= from.height) continue;
                for (int c = 0; c < 3; c++) sum[c] += from.pixels[size_t(fromY * from.width + fromX) * 4 + size_t(c)];
            }
            uint8_t* pixel = &to.pixels[size_t((y + row) * to.width + x + column) * 4];
            for (int c = 0; c < 3; c++) pixel[c] = uint8_t(sum[c] / (smaller * smaller));
            pixel[3] = 255;
        }
}

}  // namespace

void SaveFilm(App& app, const std::filesystem::path& file, float seconds, int perSecond) {
    constexpr float frame = 1 / 60.f;
    app.draws = false;
    // Has to come before the search below, which decides the layout for the whole film.
    app.Step(0);  // the scene begins
    const bool ofMatch = Find<PosetionManager>();
    const int width = ofMatch ? frameWidth : wholeWidth, height = ofMatch ? wideHeight + closeHeight : wholeHeight;
    const auto empty = [&] {
        Bitmap sheet{columns * width, rows * height, {}};
        // The new bytes are zero, so cells that are never filled stay transparent.
        sheet.pixels.resize(size_t(sheet.width * sheet.height) * 4);
        return sheet;
    };
    Bitmap sheet = empty();
    int moments = 0, sheets = 0;
    const auto save = [&] {
        // "film.png" becomes "film-1.png", "film-2.png" and so on.
        sheet.SavePng(file.parent_path() / (file.stem().string() + "-" + std::to_string(++sheets) + ".png"));
        sheet = empty();
    };
    for (float time = 0, next = 0; time < seconds; time += frame) {
        app.draws = time >= next;
        app.Step(frame);
        if (!app.draws) continue;
        // Counted on from the last due time, not from the present one, so rounding to whole steps
        // doesn't add up. With 15 a second, every fourth step or so is drawn.
        next += 1 / float(perSecond);
        const PosetionManager* match = Find<PosetionManager>();
        // A moment without a match or ball is left out and takes up no cell.
        if (ofMatch && (!match || !match->stagePosetion.ball)) continue;
        if (auto* words = Find<PlayView>()) words->object().SetActive(false);
        const Bitmap picture = App::Picture();
        // Moment 7 lies in column 2 of row 1, counted from 0; moment 15 starts again at the top
        // left of the next sheet.
        const int x = moments % columns * width, y = moments / columns % rows * height;
        // A picture 1080 wide is made 3 times smaller for a cell of 360. A narrower one is never
        // enlarged.
        const int smaller = std::max(picture.width / width, 1);
        if (ofMatch) {
            const glm::vec3 ball = Camera::Main()->ToScreen(match->stagePosetion.ball->object().WorldPosition());
            Paste(picture, 0, picture.height / 5, smaller, sheet, x, y, width, wideHeight);
            // Screen heights count from below and rows of the picture from above, hence the
            // subtraction. Half the cell's size puts the ball in its middle.
            Paste(picture, int(ball.x) - width / 2, picture.height - int(ball.y) - closeHeight / 2, 1, sheet, x,
                  y + wideHeight, width, closeHeight);
        } else {
            Paste(picture, 0, 0, smaller, sheet, x, y, width, height);
        }
        if (++moments % (columns * rows) == 0) save();
    }
    // Saves the last sheet when it is only partly filled.
    if (moments % (columns * rows) > 0) save();
}
