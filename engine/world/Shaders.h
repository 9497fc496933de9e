/// The programs that draw the world, made when they are first needed.
#pragma once

#include "engine/graphics/Shader.h"

struct WorldShaders {
    enum Kind {   // the first three as in SurfaceLook
        Painted,  // props; their light is worked out at the corners
        Glossy,
        Metal,
        Figure,  // people from afar
        Stage,   // people on a stage …
        StudioEye,
        StudioRelief,  // … and so near that one sees folds
        Glow,          // without a picture
        Baked,
        Crowd,
        Mirrored,  // seen in the floor
        Shadow,
        Shiny,      // gloss from afar, without a picture: its light is worked out at the corners, too
        Varnished,  // gloss on a stage, without a picture
        Patterned,  // painted, with a picture
        Count
    };
    struct Program {
        Shader shader;
        uint64_t preparedFor = 0;  // the view whose lights and matrices it knows
    };

    Program& Find(Kind kind, bool bends);
    /// `traced`: where it shows a mirror image or a shadow.
    Program& Ground(bool traced);
    Program& Soft();
    Program& Copy();
    Program& Sprites();

private:
    std::unique_ptr<Program> solids[Count][2], ground[2], soft, copy, sprites;
};
