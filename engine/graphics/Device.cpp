#include "engine/graphics/Device.h"

#include <dlfcn.h>
#include <epoxy/gl.h>
#include <SDL.h>

#include <mutex>
#ifdef __GLIBC__
#include <fcntl.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#endif

#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"

namespace {
std::span<std::byte> store;  // of all memory that comes from malloc

void GLAPIENTRY Complain(GLenum, GLenum type, GLuint, GLenum, GLsizei, const GLchar* message, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR) Log::Error("GL: ", message);
}

/// A renderer in software takes and gives back megabytes in each frame. Left to itself, that memory goes back to the
/// system each time, which costs as much as half of the drawing; and it comes in pages of 4 KB, which doubles the time
/// to the first picture. So all threads share one store that only grows, in pages of 2 MB, until `GiveBackMemory`.
void KeepMemory() {
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    mallopt(M_TOP_PAD, 64 << 20);
    mallopt(M_ARENA_MAX, 1);
    size_t size = 512 << 20;  // taken from the system only where something is written
    void* const all = std::malloc(size);
    void* page = all;
    if (all && std::align(2 << 20, 2 << 20, page, size)) store = {static_cast<std::byte*>(page), size};
    madvise(store.data(), store.size(), MADV_HUGEPAGE);
    std::free(all);
#endif
}

/// A renderer in software keeps everything from which a picture was painted, even deleted textures, until another
/// picture takes its place. So this begins as many small pictures as there are places, while the frame is still being
/// painted.
void ForgetFrames() {
    constexpr int places = 16;
    RenderTarget small(1, 1);
    for (int i = 0; i < places; i++) {
        small.Begin();
        glFlush();
        small.End();
    }
}
}  // namespace

Device::Device(const Options& options) {
    static std::once_flag kept;
    std::call_once(kept, KeepMemory);
    // Epoxy asks for the desktop's GL library at each new function. Unless that library is loaded, it searches the disk
    // for it each time, which takes a tenth of a second altogether.
    dlopen("libGL.so.1", RTLD_LAZY);
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");               // the system's list of signs while somebody writes Chinese
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // else the first click after one in another window is lost
    if (!options.window) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw NoDisplay("No display can be used (" + std::string(SDL_GetError()) + ")");
    // Without a display SDL would draw out of sight. That is only right when it was asked for.
    if (options.window && !SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
        SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw NoDisplay("There is no display to open a window on");
    }

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 0);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height, flags);
    if (window) context = SDL_GL_CreateContext(window);
    if (!context) {
        const std::string why = SDL_GetError();
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("This machine has no OpenGL ES 3: on Debian, install libgl1-mesa-dri and libegl1 (" +
                                 why + ")");
    }
    SDL_GL_SetSwapInterval(1);
    SDL_DisplayMode mode;
    const bool known = SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode) == 0;
    shortest = 1.0 / (known && mode.refresh_rate > 0 ? mode.refresh_rate : 60);
    if (epoxy_has_gl_extension("GL_KHR_debug")) glDebugMessageCallbackKHR(Complain, nullptr);
    Measure();
}

Device::~Device() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Device::Measure() {
    int points = 0;
    SDL_GetWindowSize(window, &points, nullptr);
    SDL_GL_GetDrawableSize(window, &width, &height);
    pixelsPerPoint = points > 0 ? float(width) / points : 1;
}

void Device::Begin(bool clears) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, width, height);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glDepthMask(true);
    glStencilMask(0xff);
    if (!clears) return;
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void Device::Show() {
    SDL_GL_SwapWindow(window);
    const auto frequency = double(SDL_GetPerformanceFrequency());
    const double taken = double(SDL_GetPerformanceCounter() - shown) / frequency, usual = 1 / 60.0;
    if (taken < std::min(0.8 * shortest, usual)) SDL_Delay(Uint32(1000 * (usual - taken)));
    shown = SDL_GetPerformanceCounter();
}

size_t Device::MemoryInUse() {
#ifdef __GLIBC__
    std::array<char, 100> text{};
    const int file = open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
    const bool read = ::read(file, text.data(), text.size() - 1) > 0;
    close(file);
    long here = 0, ofFiles = 0;
    if (read && std::sscanf(text.data(), "%*d %ld %ld", &here, &ofFiles) == 2)
        return size_t(here - ofFiles) * size_t(sysconf(_SC_PAGESIZE));
#endif
    return 0;
}

void Device::GiveBackMemory() {
    constexpr size_t aWorld = 4 << 20;  // bytes; less isn't worth it
    constexpr int aSecond = 2, tries = 4;
    // Waits until the next page has been built. With a fast renderer, the first try may miss a place.
    if (Texture::deleted > aWorld && ++callsSince % aSecond == 0) ForgetFrames();
    if (callsSince == aSecond * tries) Texture::deleted = callsSince = 0;
#ifdef __GLIBC__
    const auto countUnused = [] {
        const size_t all = MemoryInUse();
        return all - std::min(all, mallinfo2().uordblks);
    };
    const size_t now = countUnused();
    // A renderer in software takes and frees up to three quarters of this in each frame.
    const size_t much = size_t(width) * size_t(height) * 8;
    if (std::min(now, std::exchange(unused, now)) < unusable + much) return;
    glReleaseShaderCompiler();
    madvise(store.data(), store.size(), MADV_NOHUGEPAGE);  // else anything small would keep a whole large page
    malloc_trim(0);
    unusable = countUnused();
#endif
}

Bitmap Device::Picture() const {
    Bitmap picture{width, height, std::vector<uint8_t>(size_t(width) * height * 4)};
    std::vector<uint8_t> rows(picture.pixels.size());
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    const size_t row = size_t(width) * 4;
    for (int y = 0; y < height; y++) std::copy_n(&rows[row * (height - 1 - y)], row, &picture.pixels[row * y]);
    for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
    return picture;
}
