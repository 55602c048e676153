#include "engine/system/window.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <unistd.h>

#include "engine/base/error.h"
#include "engine/draw/gpu.h"
#include "engine/flow/loop.h"

// Xlib's header has macros such as `None`.
struct _XDisplay;
extern "C" int (*XSetIOErrorHandler(int (*)(_XDisplay*)))(_XDisplay*);

namespace {
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
Subject<SDL_Event> onEvent;
Subject<> onDrawn;
Subscription polling;
bool wantsFrame = true, isUnsaved = false;
std::optional<double> minimisedAt;  // by `Loop::Uptime`

void Wake() {
    if (!minimisedAt) return;
    Loop::PassRealTime(Loop::Uptime() - *minimisedAt);
    minimisedAt.reset();
    Loop::SetFocus(true);
}

void Receive(const SDL_Event& event) {
    if (event.type == SDL_WINDOWEVENT) wantsFrame = true;
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
        minimisedAt = Loop::Uptime();
        Loop::SetFocus(false);
    }
    if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_RESTORED) Wake();
    if (event.type == SDL_USEREVENT) {  // by `ComeForward`
        SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }
    if (event.type == SDL_QUIT) {
        Wake();
        Loop::RequestClose();
    }
    onEvent.Publish(event);
}

// With its display, as when one logs out, the program ends wherever it is, and with less than this by a crash.
int LeaveWithDisplay(_XDisplay*) {
    Loop::RequestClose();
    _exit(isUnsaved ? 1 : 0);
}

// A minimised game rests here until it is back or shall close.
void Poll() {
    SDL_Event event;
    while (minimisedAt ? SDL_WaitEvent(&event) : SDL_PollEvent(&event)) Receive(event);
}
}  // namespace

void Window::Open(const std::string& title, ivec2 size, ivec2 smallest) {
    // With no display at hand SDL would quietly draw off screen.
    bool found = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    if (!found || (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")))
        throw Error("No display. Start from a desktop session, or set SDL_VIDEODRIVER=offscreen to run unseen.{}{}",
                    found ? "" : " SDL says: ", found ? "" : SDL_GetError());
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    // Where the screen is smaller, a window manager gives all of it; without one the window has to fit by itself.
    SDL_Rect usable;
    bool isSeen = SDL_GetCurrentVideoDriver() != std::string_view("offscreen");
    bool fits = !isSeen || SDL_GetDisplayUsableBounds(0, &usable) != 0 || (size.x <= usable.w && size.y <= usable.h);
    if (!fits) size = min(size, ivec2(usable.w, usable.h));
    window = SDL_CreateWindow(
        title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (fits ? 0 : SDL_WINDOW_MAXIMIZED));
    if (window) SDL_SetWindowMinimumSize(window, smallest.x, smallest.y);
    if (window) context = SDL_GL_CreateContext(window);
    if (!context) {
        Error error("No OpenGL 3.3: {}. Update the graphics driver, or set LIBGL_ALWAYS_SOFTWARE=1.", SDL_GetError());
        Close();
        throw error;
    }
    XSetIOErrorHandler(LeaveWithDisplay);
    wantsFrame = true;
    SDL_GL_SetSwapInterval(0);  // the loop keeps the pace
}

void Window::Close() {
    if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
    Gpu::LoseContext();
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Start() { polling = Loop::On(Phase::Input).Subscribe(Poll); }

ivec2 Window::Size() {
    ivec2 size(0);
    if (window) SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return size;
}

void Window::Resize(ivec2 to) { SDL_SetWindowSize(window, to.x, to.y); }

float Window::Scale() {
    int units;
    SDL_GetWindowSize(window, &units, nullptr);
    return float(Size().x) / float(units);
}

Observable<SDL_Event>& Window::OnEvent() { return onEvent; }
Observable<>& Window::OnDrawn() {
    wantsFrame = true;
    return onDrawn;
}
void Window::ComeForward() {
    SDL_Event event{.type = SDL_USEREVENT};
    SDL_PushEvent(&event);
}

void Window::SetUnsaved(bool on) { isUnsaved = on; }

bool Window::WantsFrame() { return wantsFrame; }

void Window::Present() {
    wantsFrame = false;
    onDrawn.Publish();
    glFlush();  // else a picture off screen would only be begun when somebody reads it
    SDL_GL_SwapWindow(window);
}

std::vector<uint8_t> Window::Pixels() {
    ivec2 size = Size();
    size_t row = size_t(size.x) * 4;
    std::vector<uint8_t> pixels(row * size.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (int y = 0; y < size.y / 2; y++)
        std::swap_ranges(&pixels[y * row], &pixels[y * row] + row, &pixels[(size.y - 1 - y) * row]);
    return pixels;
}
