#pragma once
#include <epoxy/gl.h>

extern long allocations;  // by `new`, so far

// While it lives, all is prepared and handed to the driver, but nothing is drawn: what is left is our own work.
class NoRasterizer {
public:
    NoRasterizer() {
        epoxy_glDrawElementsInstanced = [](GLenum, GLsizei, GLenum, const void*, GLsizei) {};
        epoxy_glMultiDrawElements = [](GLenum, const GLsizei*, GLenum, const void* const*, GLsizei) {};
        epoxy_glDrawArraysInstanced = [](GLenum, GLint, GLsizei, GLsizei) {};
        epoxy_glClear = [](GLbitfield) {};
        epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
    }
    ~NoRasterizer() {
        epoxy_glDrawElementsInstanced = elements;
        epoxy_glMultiDrawElements = runs;
        epoxy_glDrawArraysInstanced = arrays;
        epoxy_glClear = clear;
        epoxy_glBlitFramebuffer = blit;
    }

private:
    PFNGLDRAWELEMENTSINSTANCEDPROC elements = epoxy_glDrawElementsInstanced;
    PFNGLMULTIDRAWELEMENTSPROC runs = epoxy_glMultiDrawElements;
    PFNGLDRAWARRAYSINSTANCEDPROC arrays = epoxy_glDrawArraysInstanced;
    PFNGLCLEARPROC clear = epoxy_glClear;
    PFNGLBLITFRAMEBUFFERPROC blit = epoxy_glBlitFramebuffer;
};
