#include "engine/graphics/Pictures.h"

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

/// Portraits drawn large take nearly 2 MB each, and an evening shows hundreds of them. So who isn't painted any more
/// leaves the graphics card, and is read again when he comes back.
constexpr int patience = 600;  // in paintings, two for each frame
std::map<const Texture*, int> lastPainted;
int paintings = 0;

Errand<std::vector<Bitmap>> Read(const std::string& path, bool half) {
    return Errand<std::vector<Bitmap>>([=] {
        Bitmap bitmap = Bitmap::Load(path);
        bitmap.Premultiply();
        if (half) bitmap = bitmap.Half();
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
    std::swap(picture.top, picture.bottom);
    return picture;
}

Pictures::Pictures(const std::filesystem::path& baked) {
    lastPainted.clear();
    Guarded([&] { ReadAtlas(baked); }, "The pictures are missing, build the project again");
}

/// tools/pictures/bake.py writes these files.
void Pictures::ReadAtlas(const std::filesystem::path& baked) {
    BinaryReader index(baked / "pictures", "pictures 1");
    const auto width = index.Read<uint32_t>(), height = index.Read<uint32_t>(), levels = index.Read<uint32_t>();
    index.Check(width > 0 && width <= 8192 && height > 0 && height <= 8192 && levels > 0 && levels <= 14);

    const MappedFile pixels(baked / "atlas");
    std::vector<const uint8_t*> pages;
    size_t size = 0;
    for (uint32_t level = 0; level < levels; level++) {
        pages.push_back(pixels.Bytes().data() + size);
        size += size_t(width >> level) * (height >> level) * 4;
    }
    index.Check(size == pixels.Bytes().size());
    atlas = std::make_unique<Texture>(width, height, pages);

    for (size_t left = index.ReadCount(20); left > 0; left--) {
        Entry& entry = named[index.ReadText()];
        Picture& picture = entry.picture;
        picture.width = index.Read<float>();
        picture.height = index.Read<float>();
        for (Picture* part : {&picture, &entry.shade}) {
            const auto place = index.Read<std::array<uint16_t, 4>>();  // left, top, width, height
            if (place[2] == 0) continue;
            part->texture = atlas.get();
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
        if (name.find('/') != name.npos) return Await(Open("assets/" + std::string(name), halves));
        Log::Error("no picture \"", name, '"');
        return nullptr;
    }
    auto& [picture, shade, file] = found->second;
    if (!picture.texture) {
        const Picture* own = Await(Open(file, files));
        if (!own) return nullptr;
        picture.texture = own->texture;
    }
    return &picture;
}

const Picture* Pictures::Load(std::string_view path) {
    File& file = Open(path, files);
    if (file.picture && !file.picture->texture && !file.pixels) file.pixels = Read(std::string(path), false);
    if (file.picture) lastPainted[&file.texture] = paintings;
    return Await(file);
}

void Pictures::Fetch(std::string_view name) {
    const auto found = named.find(name);
    if (found == named.end())
        Open("assets/" + std::string(name), halves);
    else if (!found->second.picture.texture)
        Open(found->second.file, files);
}

/// Its size is known at once.
Pictures::File& Pictures::Open(std::string_view path, Files& among) {
    if (const auto known = among.find(path); known != among.end()) return known->second;
    const auto opened = among.try_emplace(std::string(path)).first;
    File& file = opened->second;
    Guarded(
        [&] {
            const bool half = &among == &halves;
            const auto [width, height] = Bitmap::SizeOf(path);
            file.picture = {.width = float(width) / (half ? 2 : 1), .height = float(height) / (half ? 2 : 1)};
            if (half) file.picture->finer = opened->first;
            file.pixels = Read(opened->first, half);
        },
        "picture");
    return file;
}

const Picture* Pictures::Await(File& file) {
    if (!file.picture) return nullptr;
    if (file.pixels && !std::exchange(file.picture->texture, &file.texture)) awaited.push_back(&file);
    return &*file.picture;
}

void Pictures::Finish() {
    while (!awaited.empty()) {  // from the back, since the workers come from the front
        File& file = *awaited.back();
        awaited.pop_back();
        std::vector<Bitmap> pixels{{1, 1, {0, 0, 0, 0}}};
        Guarded([&] { pixels = file.pixels.Take(); }, "picture");
        file.texture = Texture(pixels, Texture::Options());
    }
    if (++paintings % patience) return;
    for (auto& [path, file] : files) {
        const auto painted = lastPainted.find(&file.texture);
        if (painted == lastPainted.end() || paintings - painted->second < patience) continue;
        lastPainted.erase(painted);
        file.picture->texture = nullptr;
        file.texture = Texture();
    }
}
