/*
 * Lets a callback draw straight into the window's framebuffer with Skia on OpenGL. TryCreate sets
 * up the context, the function table and Skia, and returns null if a step fails. Present adapts
 * the surface to the window's size, calls the callback, and swaps the buffers.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Brings a drawn frame into the window.</summary>
internal interface IPresenter : IDisposable
{
    void Present(Action<SKCanvas, SKSizeI> draw);
}

internal sealed unsafe class GlPresenter(SDL_Window* window, SDL_GLContextState* context, GRContext skia) : IPresenter
{
    private const uint Rgba8 = 0x8058;

    private SKSurface? _surface;
    private SKSizeI _size;

    public static GlPresenter? TryCreate(SDL_Window* window, bool waitForDisplay, bool evenEmulated)
    {
        var context = SDL_GL_CreateContext(window);
        if (context is null)
            return null;
        // Acts on the current context, which SDL_GL_CreateContext has just set.
        SDL_GL_SetSwapInterval(waitForDisplay ? 1 : 0);

        // Under X11 the look-up also answers for EGL's names, with functions that crash when Skia calls them.
        var functions = GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        // The emulation check also needs the current context, and is skipped if emulation is
        // accepted.
        if (functions is not null && (evenEmulated || !GraphicsCard.IsEmulated()) && GRContext.CreateGl(functions) is { } skia)
            return new GlPresenter(window, context, skia);
        SDL_GL_DestroyContext(context);
        return null;
    }

    public void Present(Action<SKCanvas, SKSizeI> draw)
    {
        int width,
            height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        // The size starts at zero, so the first call for a visible area creates the surface.
        if (_size != new SKSizeI(width, height))
        {
            _size = new SKSizeI(width, height);
            _surface?.Dispose();
            // Framebuffer 0 is the window itself, and OpenGL counts its rows from the bottom.
            using var target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
            _surface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        }
        if (_surface is null)
            return;
        draw(_surface.Canvas, _size);
        // Skia collects drawing commands, so they must be sent before the swap.
        skia.Flush();
        SDL_GL_SwapWindow(window);
    }

    public void Dispose()
    {
        _surface?.Dispose();
        skia.AbandonContext();
        SDL_GL_DestroyContext(context);
    }
}
