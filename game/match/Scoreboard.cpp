/*
 * Paints the score into a bitmap on the CPU and hangs it up as the picture of a surface in the
 * arena. Frame gathers what the board has to tell into a State and compares it with the one shown
 * last. If they differ, it loads the crests it needs, remembers the new State and lets Draw paint
 * the whole board from these two.
 */
#include "game/match/Scoreboard.h"

#include "engine/services/Files.h"
#include "engine/world/Surface.h"
#include "game/core/GameLook.h"
#include "game/match/IngameInfo.h"

namespace {

constexpr int boardWidth = 512, boardHeight = 236, clubWidth = 190, crestSize = 128;  // pixels
constexpr Colour navy{0.024f, 0.06f, 0.17f, 1}, white{1, 1, 1, 1}, amber{1, 0.70f, 0.22f, 1},
    unlit{0.13f, 0.19f, 0.36f, 1};

Bitmap LoadSmaller(const std::string& file, int height) {
    // A picture 300 high ends at 75 for a limit of 128, since it is only ever halved.
    Bitmap bitmap = Bitmap::Load(Resources::Path("baked/players/" + file + ".webp"));
    while (bitmap.height > height) bitmap = bitmap.Half();
    return bitmap;
}

void Fill(Bitmap& to, int left, int top, int width, int height, const Colour& colour) {
    for (int y = top; y < top + height; y++)
        for (int x = left; x < left + width; x++) to.Paint(x, y, colour);
}

/// The picture `digits` has the figures side by side; its red says how much of a pixel they cover.
void Write(Bitmap& to, const Bitmap& digits, int number, int middle, int top, const Colour& colour) {
    // A minus sign or a fourth figure has no place here: below, each character picks its cell by
    // its distance from '0'.
    const std::string text = std::to_string(std::clamp(number, 0, 999));
    // Figures overlap a little: with cells of 64 the step is 58, so two figures take 122 and begin
    // 61 left of the middle.
    const int cell = digits.width / 10, step = cell * 92 / 100;
    int left = middle - (cell + step * (int(text.size()) - 1)) / 2;
    for (const char figure : text) {
        for (int y = 0; y < digits.height; y++)
            for (int x = 0; x < cell; x++) {
                const int from = y * digits.width + (figure - '0') * cell + x;
                to.Paint(left + x, top + y, colour, float(digits.pixels[size_t(from) * 4]) / 255);
            }
        left += step;
    }
}

}  // namespace

void Scoreboard::Frame() {
    const IngameInfo* match = Find<IngameInfo>();
    if (!match) return;
    const auto side = [](const PlayInfo& club) { return Side{club.emblem, club.point, club.away}; };
    const State now{{side(match->me), side(match->other)}, IngameInfo::quater, left};
    if (now == shown) return;
    // This has to come before `shown` is replaced, or no change of emblem would be noticed. The
    // empty crest counts too, as an emblem may equal the initial 0.
    for (size_t i = 0; i < crests.size(); i++)
        if (now.sides[i].emblem != shown.sides[i].emblem || crests[i].pixels.empty())
            crests[i] = LoadSmaller(GameLook::Emblem(now.sides[i].emblem).substr(8), crestSize);  // after "emblems/"
    shown = now;
    // Draw runs here, once, after `shown` and the crests are up to date; the function only hands
    // out copies of the finished board.
    Surface::Of("cube", "arena")->picture = std::make_shared<WorldPicture>([board = Draw()] { return board; });
}

Bitmap Scoreboard::Draw() const {
    static const Bitmap large = LoadSmaller("digits", 128), small = large.Half();
    Bitmap board{boardWidth, boardHeight, std::vector<uint8_t>(size_t(boardWidth * boardHeight) * 4)};
    Fill(board, 0, 0, boardWidth, boardHeight, navy);
    for (size_t i = 0; i < crests.size(); i++) {
        const Side& club = shown.sides[i];
        // The right club begins at 322 and has its middle at 417, the left one at 95.
        const int begins = i == 0 ? 0 : boardWidth - clubWidth, middle = begins + clubWidth / 2;
        Fill(board, begins, 0, clubWidth, boardHeight, Mix(navy, GameLook::ClubShade(club.emblem, club.away), 0.7f));
        const Bitmap& crest = crests[i];
        for (int y = 0; y < crest.height; y++)
            for (int x = 0; x < crest.width; x++) {
                const uint8_t* pixel = &crest.pixels[size_t(y * crest.width + x) * 4];
                const Colour colour{float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255, 1};
                board.Paint(middle - crest.width / 2 + x, 2 + y, colour, float(pixel[3]) / 255);
            }
        Write(board, large, club.point, middle, 117, white);
    }
    constexpr int lamps = 4, lamp = 18, step = 28;
    // The row is 102 wide and runs from 205 to 307, between the clubs' fields. In the second
    // quarter two lamps are lit, and beyond the fourth all stay lit.
    for (int i = 0; i < lamps; i++)
        Fill(board, boardWidth / 2 - (step * (lamps - 1) + lamp) / 2 + i * step, 58, lamp, lamp,
             i < shown.quater ? amber : unlit);
    Write(board, small, shown.left, boardWidth / 2, 142, amber);
    return board;
}
