#include <cstdlib>

#include <SDL.h>
#include <gtest/gtest.h>

// What graphics drivers keep for the next window is not ours to free.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\nleak:libGL\nleak:libglapi\nleak:_dri.so\nleak:libLLVM\nleak:libSDL2\n";
}

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) SDL_GL_LoadLibrary(nullptr);  // held, or their names are gone at the end
    return RUN_ALL_TESTS();
}
