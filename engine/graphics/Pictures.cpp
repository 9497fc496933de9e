/*
 * Looks pictures up by name and gets their pixels ready for painting. Opening a file takes just
 * its size and starts a read in the background, so the returned picture may point at a texture
 * that is still empty. Await marks what is about to be painted; Finish, called after the last
 * Await and before drawing, waits for those reads and fills the textures. Atlas pictures have no
 * file, so Await passes over them. Pointers stay valid because std::map doesn't move its entries.
 */
#include "engine/graphics/Pictures.h"

#include <epoxy/gl.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Binary.h"
#include "engine/core/Log.h"

namespace {
/// A file as it lies in the system's memory: nothing is copied before the graphics card gets it.
class MappedFile {
public:
    explicit MappedFile(const std::filesystem::path& path) {
        const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat about;
        if (file >= 0 && fstat(file, &about) == 0) {
            size = size_t(about.st_size);
            // An empty file ends in the exception below too, since mmap refuses a length of 0.
            data = mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file, 0);
        }
        if (file >= 0) close(file);
        if (data == MAP_FAILED) throw std::runtime_error(path.string() + ": can't be read");
    }
    ~MappedFile() { munmap(data, size); }
    MappedFile(const MappedFile&) = delete;

    std::span<const uint8_t> Bytes() const { return {static_cast<const uint8_t*>(data), size}; }

private:
    void* data = MAP_FAILED;
    size_t size = 0;
};

void Read(PictureFile& file) {
    // The path is a view of the key in the map of files, so that entry has to outlive the read.
    file.texture.Fetch([path = file.path, half = file.half] {
        Bitmap bitmap = Bitmap::Load(path);
        bitmap.Premultiply();
        if (half) bitmap = bitmap.Half();
        // Judged after halving: 1600 x 1200 becomes 800 x 600, which is 480,000 pixels, and gets
        // smaller levels; 1280 x 800 unhalved has 1,024,000 and stays a single level.
        const bool fillsScreen = bitmap.width * bitmap.height > 1'000'000;
        if (!fillsScreen) return Bitmap::WithHalves(std::move(bitmap));
        return std::vector{std::move(bitmap)};
    });
}
}  // namespace

Picture Picture::Of(const Texture& texture) {
    Picture picture;
    picture.texture = &texture;
    picture.width = float(texture.Width());
    picture.height = float(texture.Height());
    return picture;
}

Picture Picture::Of(const RenderTarget& target) {
    Picture picture = Of(target.Result());
    // OpenGL's first row is the lowest one, so `top` becomes 1 and `bottom` 0.
    std::swap(picture.top, picture.bottom);
    return picture;
}

Pictures::Pictures(const std::filesystem::path& baked) {
    Guarded([&] { ReadAtlas(baked); }, "The pictures are missing, build the project again");
}

/// tools/pictures/bake.py writes these files.
void Pictures::ReadAtlas(const std::filesystem::path& baked) {
    BinaryReader index(baked / "pictures", "pictures 1");
    const auto width = index.Read<uint32_t>(), height = index.Read<uint32_t>(), levels = index.Read<uint32_t>();
    // 8192 is 2 to the power of 13, so halving it down to 1 gives 14 levels at most.
    index.Check(width > 0 && width <= 8192 && height > 0 && height <= 8192 && levels > 0 && levels <= 14);

    int screen[4];  // left, bottom, width, height
    glGetIntegerv(GL_VIEWPORT, screen);
    const bool narrow = screen[2] <= 800;  // for which there is a smaller copy
    const uint32_t wide = narrow ? width * 3 / 4 : width, high = narrow ? height * 3 / 4 : height;
    const MappedFile pixels(baked / (narrow ? "atlas-narrow" : "atlas"));
    std::vector<const uint8_t*> pages;
    size_t size = 0;
    for (uint32_t level = 0; level < levels; level++) {
        pages.push_back(pixels.Bytes().data() + size);
        size += size_t(wide >> level) * (high >> level) * 4;
    }
    // Has to hold before the upload, which reads each level through a bare pointer into the
    // mapping.
    index.Check(size == pixels.Bytes().size());
    atlas = std::make_unique<Texture>(wide, high, pages);

    for (size_t left = index.ReadCount(20); left > 0; left--) {
        Entry& entry = named[index.ReadText()];
        Picture& picture = entry.picture;
        picture.width = index.Read<float>();
        picture.height = index.Read<float>();
        for (Picture* part : {&picture, &entry.shade}) {
            const auto place = index.Read<std::array<uint16_t, 4>>();  // left, top, width, height
            // Without a place in the atlas the texture stays null. Find then loads the picture's
            // own file; a shade is left out.
            if (place[2] == 0) continue;
            part->texture = atlas.get();
            // Divided by the full atlas's size even if the narrow one is loaded, since the share
            // is the same: 512 of 2048 is 0.25, as is 384 of 1536.
            part->left = float(place[0]) / width;
            part->top = float(place[1]) / height;
            part->right = float(place[0] + place[2]) / width;
            part->bottom = float(place[1] + place[3]) / height;
        }
        if (entry.shade.texture) picture.shade = &entry.shade;
        if (std::string file = index.ReadText(); !file.empty()) entry.file = (baked / file).string();
        if (picture.texture) picture.finer = entry.file;
    }
    index.Finish();
}

const Picture* Pictures::Find(std::string_view name) {
    const auto found = named.find(name);
    if (found == named.end()) {
        if (name.find('/') != name.npos) {
            const PictureFile& file = Open("assets/" + std::string(name), halves);
            return file.picture ? &*file.picture : nullptr;
        }
        Log::Error("no picture \"", name, '"');
        return nullptr;
    }
    auto& [picture, shade, file] = found->second;
    if (!picture.texture) {
        const Picture* own = Load(file);
        if (!own) return nullptr;
        // The pointer stays good while the texture behind it is loaded and unloaded. Width and
        // height remain those of the index.
        picture.texture = own->texture;
        picture.file = own->file;
    }
    return &picture;
}

const Picture* Pictures::Load(std::string_view path) {
    const PictureFile& file = Open(path, files);
    return file.picture ? &*file.picture : nullptr;
}

void Pictures::Fetch(std::string_view name) {
    const auto found = named.find(name);
    if (found == named.end())
        Open("assets/" + std::string(name), halves);
    else if (!found->second.picture.texture)
        Open(found->second.file, files);
}

/// Reads only the picture's size; its pixels are loaded when they are needed.
PictureFile& Pictures::Open(std::string_view path, Files& among) {
    if (const auto known = among.find(path); known != among.end()) return known->second;
    // Entered before anything is read, so a file whose size can't be read is remembered without a
    // `picture` and isn't tried again.
    const auto opened = among.try_emplace(std::string(path)).first;
    PictureFile& file = opened->second;
    Guarded(
        [&] {
            const auto [width, height] = Bitmap::SizeOf(path);
            file.path = opened->first;
            file.half = &among == &halves;
            file.picture = {.texture = &file.texture.Get(),
                            .width = float(width) / (file.half ? 2 : 1),
                            .height = float(height) / (file.half ? 2 : 1),
                            .finer = file.half ? file.path : "",
                            .file = &file};
            Read(file);
        },
        "picture");
    return file;
}

void Pictures::Await(const Picture& picture) {
    PictureFile* file = picture.file;
    // Stay also marks the texture as seen in this painting, so that Come doesn't unload it to make
    // room for another. `awaited` is set just when the texture is missing, and queues a file once
    // however often it is drawn.
    if (!file || file->texture.Stay() || std::exchange(file->awaited, true)) return;
    // Does nothing while an earlier read is still held; begins a new one if the texture was
    // unloaded or the read was dropped.
    Read(*file);
    awaited.push_back(file);
}

void Pictures::Finish() {
    while (!awaited.empty()) {  // from the back, since the worker threads begin at the front
        PictureFile& file = *awaited.back();
        awaited.pop_back();
        file.awaited = false;
        // This transparent pixel remains if Take throws. Its 4 bytes count as loaded, so the file
        // isn't read again for each painting.
        std::vector<Bitmap> pixels{{1, 1, {0, 0, 0, 0}}};
        Guarded([&] { pixels = file.texture.Take(); }, "picture");
        file.texture.Come(pixels);
    }
}
