/// The course of a run that a stage puts together out of pieces, `Piece1` to `Piece20` of a scene file.
#pragma once

#include "engine/core/Scenes.h"

/// Something on the course that the runner or the ball can touch.
struct IDunkShotInteract {
    virtual ~IDunkShotInteract() = default;
    virtual void Interact() = 0;
};

/// The pieces that a stage names, in their order. The first 99 ends the list; a piece that doesn't exist is left out.
template <class Stage>
std::vector<std::shared_ptr<const Blueprint>> SelectPieces(const std::string& file, const Stage& stage) {
    constexpr int end = 99;
    std::vector<std::shared_ptr<const Blueprint>> pieces;
    for (const int rail : {stage.rail_1, stage.rail_2, stage.rail_3, stage.rail_4, stage.rail_5, stage.rail_6}) {
        if (rail == end) break;
        if (auto piece = Scenes::Piece(file, "Piece" + std::to_string(rail))) pieces.push_back(std::move(piece));
    }
    return pieces;
}

/// Counts the pieces of gold that were taken in a row. The longer the row, the more they glitter, and the louder the
/// hall.
class GoldRow {
public:
    /// Counts a piece and shows its burst.
    void Take(Object& burst);
    void Miss() { length = 0; }

private:
    int length = 0;
};
