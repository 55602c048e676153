#include "stage/test_window.h"

#include <cstdlib>

#include <SDL.h>

#include "engine/draw/gpu.h"
#include "engine/system/window.h"

void OpenTestWindow(ivec2 size) {
    static ivec2 open(0);
    if (open == size) return;
    if (open != ivec2(0)) {
        Window::Close();
        Gpu::LoseContext();
    } else {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        SDL_InitSubSystem(SDL_INIT_VIDEO);  // for good: the leak report must still find the driver, see main.cpp
        SDL_GL_LoadLibrary(nullptr);
    }
    Window::Open("Test", size);
    open = size;
}
