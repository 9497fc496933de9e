/*
 * Turns a marked text into glyphs, breaks them into lines that fit a box and lists them as quads.
 * Shape has Read take out the marks, shape paragraph by paragraph and find the words; this happens
 * again only when the text, the type or the typesetter's version differs. Fit then tries scales
 * and line counts by calling Break, and List places what Fit has left in the lines. Lengths are
 * kept as parts of the size, so another scale needs no new shaping. Shape has to come first, and
 * Fit before List.
 */
#include "engine/text/TextBlock.h"

#include <fribidi.h>
#include <hb.h>

#include "engine/text/Letters.h"

namespace {

constexpr float smallest = 0.72f, smallestSize = 24;

/// Texts with letters that Bebas Neue lacks are set in Noto Sans, whose capitals are larger.
constexpr float insteadSize = 0.82f, insteadLine = 1.32f;

// The second argument must be in lower case already; only A to Z are folded, which is enough for
// the names of marks.
bool SameLetters(std::string_view a, std::string_view lower) {
    return std::equal(a.begin(), a.end(), lower.begin(), lower.end(),
                      [](char x, char y) { return (x >= 'A' && x <= 'Z' ? x + 32 : x) == y; });
}

/// Odd levels run from right to left.
std::vector<FriBidiLevel> LevelsOf(std::u32string_view letters) {
    const auto count = FriBidiStrIndex(letters.size());
    const auto* text = reinterpret_cast<const FriBidiChar*>(letters.data());
    std::vector<FriBidiLevel> levels(letters.size());
    std::vector<FriBidiCharType> types(letters.size());
    std::vector<FriBidiBracketType> brackets(letters.size());
    fribidi_get_bidi_types(text, count, types.data());
    fribidi_get_bracket_types(text, count, types.data(), brackets.data());
    // The paragraph counts as right to left even if it begins with a Latin word, so Arabic gets
    // level 1 and Latin within it level 2.
    FriBidiParType direction = FRIBIDI_PAR_RTL;
    // FriBidi returns 0 when it fails, otherwise the highest level plus one.
    if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, levels.data()))
        throw std::bad_alloc();
    return levels;
}

}  // namespace

/// What a wording became. Lengths are parts of its size.
struct TextBlock::Shaped {
    // Advance and offsets include the size of the mark already. The letter is an index into its
    // own paragraph, not into the whole text, and several glyphs may share one.
    struct Glyph {
        uint32_t id;
        Font font;
        uint8_t level;  // odd: runs from right to left
        uint16_t mark;
        float size, advance, x, y;
        uint32_t letter;
    };
    /// What lies between two places where a line may break, with the blanks before it.
    struct Word {
        // Indices into glyphs; the blanks lie between the end of the word before and ink, so a
        // line that begins with this word leaves them out.
        uint32_t ink, to;     // glyphs, without the blanks
        float inkStart, end;  // along the unbroken line
        bool first;           // of its paragraph
        bool inner = false;   // goes on with a word of katakana, which stays together if a line can hold it
    };
    struct Line {
        uint32_t from, to;
        float width;
    };
    // Without a colour the glyph takes the one that List is given.
    struct Mark {
        std::optional<Colour> colour{};
        float size = 1;
    };

    void Read(const std::string& newText, const Type& newType, Typesetter& typesetter);
    bool Break(float room, size_t allowed);
    void Even();
    void CutOff(float room);
    // Two lines of 1.35 at size 34, without a drop, are 91.8 high.
    float Height(size_t count, float at) const { return at * (float(count) * line + drop); }
    float LongestLine() const;

    // What it is made from
    std::string text;
    Type type;
    int version = -1;

    float size = 0, line = 1, drop = 0;  // of the type that can write it
    float baseline = 0;
    bool rightToLeft = false;
    std::vector<Glyph> glyphs;  // in the order of reading
    std::vector<Word> words;
    std::vector<Mark> marks;
    // Kept apart from the other glyphs; List adds it to the last line when the text is cut.
    Glyph dots{};
    float width = 0, longestWord = 0;

    // What fits into the box
    std::vector<Line> lines;
    bool cut = false, whole = true;  // whole: words of katakana stay together

private:
    void ReadMarks(const Typesetter& typesetter, std::u32string& letters, std::vector<uint16_t>& markOf);
    void ShapeParagraph(Typesetter& typesetter, std::u32string_view letters, const uint16_t* markOf, Font family);
    void FindWords(std::u32string_view letters, uint32_t firstGlyph, Typesetter& typesetter);
};

// Rebuilds glyphs, words and marks, but leaves the lines as they were. Their indices belong to the
// former glyphs until Fit breaks the text again.
void TextBlock::Shaped::Read(const std::string& newText, const Type& newType, Typesetter& typesetter) {
    text = newText;
    type = newType;
    version = typesetter.Version();
    size = type.size;
    line = type.line;
    drop = type.drop;
    glyphs.clear();
    words.clear();
    width = longestWord = 0;

    std::u32string letters;
    std::vector<uint16_t> markOf;
    ReadMarks(typesetter, letters, markOf);
    Font family = type.font;
    // A single missing letter moves the whole text to the other font, so that one wording isn't
    // set in two styles. Size 50 becomes 41. The letters are capitals by now and stay so.
    if (family == Font::BebasNeue && !std::all_of(letters.begin(), letters.end(), [&](char32_t letter) {
            return letter == '\n' || typesetter.Has(Font::BebasNeue, letter);
        })) {
        family = Font::NotoSans;
        size *= insteadSize;
        line = insteadLine;
        drop = 0;
    }
    baseline = typesetter.Baseline(family);
    rightToLeft = std::any_of(letters.begin(), letters.end(), IsArabic);

    // The end itself counts as a beginning, so an empty text still has one paragraph, and "a" with
    // a line break behind it has two.
    for (size_t from = 0; from <= letters.size();) {
        size_t to = std::min(letters.find('\n', from), letters.size());
        ShapeParagraph(typesetter, std::u32string_view(letters).substr(from, to - from), markOf.data() + from, family);
        from = to + 1;
    }

    hb_codepoint_t id = 0;
    hb_font_get_nominal_glyph(typesetter.Shaper(family), U'…', &id);
    float advance = float(hb_font_get_glyph_h_advance(typesetter.Shaper(family), id)) / typesetter.UnitsPerSize(family);
    // An odd level in a text from right to left takes the dots to the left end when List turns the
    // line round. Mark 0 gives them the plain colour and size.
    dots = {id, family, uint8_t(rightToLeft), 0, 1, advance, 0, 0, 0};
}

/// Takes the marks out of the text and remembers for each letter what they say; capitals where the font has no others.
void TextBlock::Shaped::ReadMarks(const Typesetter& typesetter, std::u32string& letters,
                                  std::vector<uint16_t>& markOf) {
    // Mark 0 says nothing and stays open to the end, so open.back() can be relied on.
    marks.assign(1, {});
    std::vector<uint16_t> open{0};  // marks within marks: the last one counts
    const bool capitals = type.font == Font::BebasNeue, turkish = typesetter.Language() == "TR";
    bool inName = false;
    const auto add = [&](std::string_view part) {
        for (char32_t letter : ReadLetters(part)) {
            // A name lasts from its sign to the next blank or ’, so a Turkish ending behind the
            // apostrophe gets its dotted capital again.
            inName = letter == nameSign || (inName && !IsBlank(letter) && letter != U'’');
            if (letter == nameSign) continue;
            if (capitals)
                AppendCapital(letters, letter, turkish && !inName);
            else
                letters += letter;
        }
        // Filling up to the new length gives both letters of an ß that became SS the same mark.
        markOf.resize(letters.size(), open.back());
    };
    for (std::string_view rest = text;;) {
        const size_t begin = std::min(rest.find('<'), rest.size());
        add(rest.substr(0, begin));
        rest.remove_prefix(begin);
        const size_t end = rest.find('>');
        // Without a closing bracket nothing more can be a mark, and the rest is plain text, its
        // "<" included.
        if (end == rest.npos) return add(rest);

        const std::string_view tag = rest.substr(1, end - 1), name = tag.substr(0, tag.find('='));
        const std::string value(tag.substr(std::min(name.size() + 1, tag.size())));
        // What isn't a number gives 0, and the tag is then shown as text.
        const float units = SameLetters(name, "size") ? std::strtof(value.c_str(), nullptr) : 0;
        // Begins as a copy of the mark around it, so a size within a colour keeps that colour.
        Mark mark = marks[open.back()];
        if (SameLetters(name, "color") && !value.empty()) {
            const auto named = typesetter.colours.find(value);
            mark.colour = named != typesetter.colours.end() ? named->second : Colour::Read(value);
        } else if (units > 0) {
            // Units are absolute, not a factor on the mark around it: 45 in a type of 30 is 1.5,
            // however deep it stands.
            mark.size = units / type.size;
        } else if (!SameLetters(name, "/color") && !SameLetters(name, "/size")) {  // no mark, only a sign
            add("<");
            // Only the bracket is taken as text and reading goes on right behind it, so that in "a
            // < b <size=45>" the real mark is still found.
            rest.remove_prefix(1);
            continue;
        }
        rest.remove_prefix(end + 1);
        if (!name.starts_with('/')) {
            open.push_back(uint16_t(marks.size()));
            marks.push_back(mark);
        } else if (open.size() > 1) {
            // Either closing tag ends the innermost mark; one too many is ignored.
            open.pop_back();
        }
    }
}

// Cuts a paragraph into runs of one font, level and size, shapes them one after another and
// appends their glyphs in the order of reading, which FindWords and Break depend on.
void TextBlock::Shaped::ShapeParagraph(Typesetter& typesetter, std::u32string_view letters, const uint16_t* markOf,
                                       Font family) {
    auto count = uint32_t(letters.size());
    const auto levels = rightToLeft && count ? LevelsOf(letters) : std::vector<FriBidiLevel>(count, 0);
    std::vector<Font> fonts(count, family);
    // With Bebas Neue no search is needed: Read has made sure that it has all the letters.
    if (family != Font::BebasNeue)
        for (uint32_t i = 0; i < count; ++i)  // blanks go with the word before them
            fonts[i] = letters[i] == ' ' && i ? fonts[i - 1] : typesetter.FontFor(letters[i], family);

    auto firstGlyph = uint32_t(glyphs.size());
    hb_buffer_t* buffer = typesetter.Buffer();
    for (uint32_t from = 0, to; from < count; from = to) {
        auto joins = [&](uint32_t i) {
            // A change of colour alone doesn't end a run, so kerning and joined letters go on
            // across it.
            return fonts[i] == fonts[from] && levels[i] == levels[from] &&
                   marks[markOf[i]].size == marks[markOf[from]].size;
        };
        for (to = from + 1; to < count && joins(to); ++to) {
        }
        Font font = fonts[from];
        hb_buffer_clear_contents(buffer);
        // The buffer gets the whole paragraph and the range of the run, so that Arabic letters at
        // its edges take the shapes that suit their neighbours. It also makes the clusters count
        // from the start of the paragraph.
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(letters.data()), int(count), from,
                            int(to - from));
        hb_buffer_set_direction(buffer, levels[from] % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        // Fills in script and language; the direction set above stays.
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(typesetter.Shaper(font), buffer, nullptr, 0);
        unsigned found;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &found);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &found);
        // From font units to parts of the size: an advance of 600 at 1000 units, in a mark of 1.5,
        // becomes 0.9.
        float part = marks[markOf[from]].size, unit = part / typesetter.UnitsPerSize(font);
        for (unsigned i = 0; i < found; ++i) {
            // HarfBuzz lists a run from right to left as it stands on the page, so it is read from
            // its end: of three glyphs 2, 1, 0.
            unsigned k = levels[from] % 2 ? found - 1 - i : i;
            glyphs.push_back({infos[k].codepoint, font, uint8_t(levels[from]), markOf[infos[k].cluster], part,
                              float(positions[k].x_advance) * unit, float(positions[k].x_offset) * unit,
                              float(positions[k].y_offset) * unit, infos[k].cluster});
        }
    }
    FindWords(letters, firstGlyph, typesetter);
}

// Walks along letters and glyphs together. A word is made of blanks, openers, then one sign or a
// stretch of other letters, then closers: 日本語。 gives 日, 本 and 語。.
void TextBlock::Shaped::FindWords(std::u32string_view letters, uint32_t firstGlyph, Typesetter& typesetter) {
    auto count = uint32_t(letters.size());
    uint32_t glyph = firstGlyph;
    float x = 0;
    auto walk = [&](uint32_t letter) {
        // Glyphs are passed by the letter they came from, so a ligature counts whole with its
        // first letter. This needs letters that don't go down within the paragraph.
        for (; glyph < glyphs.size() && glyphs[glyph].letter < letter; ++glyph) x += glyphs[glyph].advance;
    };
    size_t firstWord = words.size();
    for (uint32_t at = 0; at < count;) {
        Word word{.ink = 0, .to = 0, .inkStart = 0, .end = 0, .first = words.size() == firstWord};
        while (at < count && IsBlank(letters[at])) ++at;
        walk(at);
        if (at == count) break;
        word.ink = glyph;
        word.inkStart = x;
        while (at < count && IsOpener(letters[at])) ++at;
        // Each katakana sign is a word of its own; in テレビ the second and third are inner, which
        // lets Break put them together again.
        word.inner = at && IsKatakana(letters[at]) && IsKatakana(letters[at - 1]);
        if (at < count && IsSign(letters[at]))
            ++at;
        else
            while (at < count && !IsBlank(letters[at]) && !IsSign(letters[at])) ++at;
        while (at < count && IsCloser(letters[at])) ++at;
        walk(at);
        word.to = glyph;
        word.end = x;
        if (at < count && !IsBlank(letters[at]) &&
            glyph > word.ink) {  // at a line's end no sign moves towards its neighbour
            const Glyph& last = glyphs[glyph - 1];
            // Kerning may have changed the last advance to suit the next sign. The word ends with
            // the advance that the glyph has alone, while x goes on unchanged for the words that
            // follow.
            float alone = float(hb_font_get_glyph_h_advance(typesetter.Shaper(last.font), last.id)) * last.size;
            word.end += alone / typesetter.UnitsPerSize(last.font) - last.advance;
        }
        longestWord = std::max(longestWord, word.end - word.inkStart);
        words.push_back(word);
    }
    walk(count);
    width = std::max(width, x);
    // An empty paragraph gets a word without glyphs and so a line of its own. Therefore there is
    // always a word after Read, and a line after Break with at least one allowed.
    if (words.size() == firstWord) words.push_back({glyph, glyph, 0, 0, true});
}

/// Fills each line as far as it goes. False when that takes more lines than allowed.
bool TextBlock::Shaped::Break(float room, size_t allowed) {
    lines.clear();
    const Word* begin = nullptr;  // of the line
    for (const Word& word : words) {
        // The first word of a paragraph opens a line before begin is looked at, which is still
        // null for the very first. The width counts from the ink of the line's first word, without
        // the blanks before it.
        if (word.first || word.end - begin->inkStart > room) {
            if (lines.size() == allowed) return false;
            const Word* next = &word;
            while (whole && next > begin && next->inner) --next;
            // Steps back to the start of a katakana word, unless the line itself begins there or
            // the part so far is wider than a line. With room for five signs, 日本語テレビ breaks before
            // テ, not before ビ.
            if (next == begin || word.end - next->inkStart > room) next = &word;
            if (next != &word) {
                // The line above has taken the beginning of that word already and gives it back.
                lines.back().to = next[-1].to;
                lines.back().width = next[-1].end - begin->inkStart;
            }
            lines.push_back({next->ink, word.to, 0});
            begin = next;
        }
        lines.back().to = word.to;
        lines.back().width = word.end - begin->inkStart;
    }
    return true;
}

/// Makes a few lines about equally long, so that no word stands alone on the last one. Longer paragraphs fill their
/// width.
void TextBlock::Shaped::Even() {
    // Halves the range between half the longest line and all of it six times, which leaves less
    // than one per cent. Lines of 10 and 2 draw together towards 6, as far as the words allow.
    constexpr size_t few = 4;
    const size_t count = lines.size();
    if (count < 2 || count > few) return;
    float most = LongestLine(), least = most / 2;
    for (int step = 0; step < 6; ++step) {
        // Break lets a single word stick out of its line, hence the longest line is measured as
        // well.
        const float room = (least + most) / 2;
        (Break(room, count) && LongestLine() <= room ? most : least) = room;
    }
    // The last try may have failed and left its lines unfinished.
    Break(most, count);
}

void TextBlock::Shaped::CutOff(float room) {
    Line& end = lines.back();
    cut = !text.empty();
    while (end.to > end.from && end.width + dots.advance > room) {
        // All glyphs of a letter go together, so that no accent stays behind without its letter.
        // If even the dots are too wide, they stand alone.
        uint32_t letter = glyphs[end.to - 1].letter;
        while (end.to > end.from && glyphs[end.to - 1].letter == letter) end.width -= glyphs[--end.to].advance;
    }
    end.width += dots.advance;
}

float TextBlock::Shaped::LongestLine() const {
    float longest = 0;
    for (const Line& each : lines) longest = std::max(longest, each.width);
    return longest;
}

TextBlock::TextBlock() = default;
TextBlock::~TextBlock() = default;
TextBlock::TextBlock(const TextBlock& other) : text(other.text), type(other.type), most(other.most) {}
// Keeps the old shaping and scale; Shape notices by comparison whether the wording is another one.
TextBlock& TextBlock::operator=(const TextBlock& other) {
    text = other.text;
    type = other.type;
    most = other.most;
    return *this;
}

// `most` isn't compared, because it matters to Fit alone.
void TextBlock::Shape(Typesetter& typesetter) {
    if (!shaped) shaped = std::make_unique<Shaped>();
    if (shaped->version != typesetter.Version() || shaped->text != text || shaped->type != type)
        shaped->Read(text, type, typesetter);
}

float TextBlock::Width() const { return shaped->width * FullSize(); }
float TextBlock::LeastWidth() const { return (most > 1 ? shaped->longestWord : shaped->width) * FullSize() * smallest; }
float TextBlock::FullSize() const { return shaped->size; }
size_t TextBlock::LineCount() const { return shaped->lines.size(); }
// May be asked before Shape, unlike the measures above.
bool TextBlock::IsCut() const { return shaped && shaped->cut; }
bool TextBlock::IsCramped() const { return IsCut() || scale < smallest; }
float TextBlock::FittedWidth() const { return shaped->LongestLine() * Size(); }

// Runs Fit and so replaces the lines and the scale. A single line counts at full size even if it
// had to shrink, so that its height doesn't depend on the width.
float TextBlock::HeightAt(float boxWidth) {
    Fit(boxWidth, INFINITY);
    return shaped->Height(LineCount(), LineCount() > 1 ? Size() : FullSize());
}

void TextBlock::Fit(float boxWidth, float boxHeight) {
    constexpr float slack = 0.5f, rounding = 1e-4f;  // nobody sees half a unit
    Shaped& in = *shaped;
    in.cut = false;
    // A box lower than one line at 72 per cent is taken to be that high.
    boxHeight = std::max(boxHeight, in.Height(1, in.size * smallest));
    // The lowest percentage that keeps 24 units: for size 30 it goes up from 72 to 80. A type of
    // 24 or less doesn't shrink at all.
    int lowest = 72;
    while (lowest < 100 && in.size * float(lowest) / 100 < smallestSize - rounding) lowest += 2;
    // With most at 1 it tries one line, then two; with 3 it allows three from the start.
    const size_t least = most > 1 ? size_t(most) : 1, last = std::max<size_t>(least, 2);
    const auto fits = [&](int percent, size_t allowed) {
        scale = float(percent) / 100;
        // A single line isn't broken at all, and its width is compared with the box afterwards.
        // The rounding keeps a word that fits exactly from being pushed down.
        const float room = allowed > 1 ? boxWidth / Size() + rounding : INFINITY;
        return in.Break(room, allowed) && FittedWidth() <= boxWidth + slack &&
               in.Height(LineCount(), Size()) <= boxHeight + 1;
    };
    for (const bool whole : {true, false}) {
        in.whole = whole;
        // All scales are tried before another line is allowed: at size 50 one line goes down to
        // 36, then two lines begin at 50 again. Only when all this fails may katakana words be
        // broken.
        for (size_t allowed = least; allowed <= last; ++allowed)
            for (int percent = 100; percent >= lowest; percent -= 2)
                if (fits(percent, allowed)) return in.Even();
    }
    // A word that no line can hold, such as a player's very long name in a title, is better small than cut off.
    for (int percent = lowest - 2; in.size * float(percent) / 100 >= smallestSize - rounding; percent -= 2)
        if (fits(percent, last)) return in.Even();

    scale = float(lowest) / 100;
    // Breaks without a limit, then keeps the lines that fit in the box. One stays in any case.
    in.Break(boxWidth / Size(), SIZE_MAX);
    size_t room = 1;
    // Stops at a line that is too wide as well, because only the last line kept can be cut off.
    while (room < std::min(last, LineCount()) && in.lines[room - 1].width * Size() <= boxWidth + slack &&
           in.Height(room + 1, Size()) <= boxHeight + 1)
        ++room;
    in.lines.resize(room);
    in.CutOff(boxWidth / Size());
}

void TextBlock::List(Typesetter& typesetter, float boxWidth, float boxHeight, Side side, float pixels, Colour colour,
                     std::vector<GlyphQuad>& quads) const {
    const Shaped& in = *shaped;
    float high = Size() * in.line;
    // Heights go upwards, and the lines are centred as a block: two lines of 46 in a box of 100
    // have their middles at 73 and 27.
    float middle = boxHeight / 2 + high * float(in.lines.size() - 1) / 2;  // of the first line
    std::vector<const Shaped::Glyph*> order;
    for (const Shaped::Line& each : in.lines) {
        order.clear();
        for (uint32_t i = each.from; i < each.to; ++i) order.push_back(&in.glyphs[i]);
        if (in.cut && &each == &in.lines.back()) order.push_back(&in.dots);
        // From the order of reading to the order on the page: the innermost runs are turned round first.
        for (int level = 3; level > 0 && in.rightToLeft; --level)
            for (auto from = order.begin(); from != order.end();) {
                // Turns round each stretch of this level or higher. With A B c d E at levels 1 1 2
                // 2 1, level 2 gives A B d c E and level 1 then E c d B A, so the Latin part reads
                // forwards again.
                from = std::find_if(from, order.end(), [=](const Shaped::Glyph* g) { return g->level >= level; });
                auto to = std::find_if(from, order.end(), [=](const Shaped::Glyph* g) { return g->level < level; });
                std::reverse(from, to);
                from = to;
            }

        float free = boxWidth - each.width * Size();
        float pen = side == Side::Left ? 0 : side == Side::Middle ? free / 2 : free;
        // Whole pixels, since glyphs are drawn in steps of a quarter pixel sideways only.
        float baseline = std::round((middle - in.baseline * Size()) * pixels);
        for (const Shaped::Glyph* glyph : order) {
            // Splits the place into whole pixels and quarters: 10.3 becomes 10 and one quarter,
            // 10.9 becomes 11 and none.
            float x = (pen + glyph->x * Size()) * pixels, whole = std::floor(x + 0.125f);
            int quarters = std::clamp(int((x - whole) * 4 + 0.5f), 0, 3);
            const auto& drawn = typesetter.Glyph(glyph->font, glyph->id, Size() * glyph->size * pixels, quarters);
            if (drawn.width)
                quads.push_back({whole + drawn.x, baseline + std::round(glyph->y * Size() * pixels) + drawn.y,
                                 drawn.left, drawn.top, drawn.width, drawn.height,
                                 in.marks[glyph->mark].colour.value_or(colour)});
            // The pen moves in unrounded units, so the rounding of single glyphs doesn't add up
            // along the line. Blanks have no quad but move it too.
            pen += glyph->advance * Size();
        }
        middle -= high;
    }
}
