using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Keeps the picture of a window, draws the changed areas again and shows it.</summary>
internal interface IFramePresenter : IDisposable
{
    /// <summary>The picture that the window shows. Null if the scene is not drawn in memory.</summary>
    InMemoryPicture? InMemoryPicture { get; }

    /// <summary>Draws and shows a frame. Returns false if the window has no surface to draw on yet.</summary>
    bool TryDrawAndShow(Action<SKCanvas> draw, ScreenTilesToRedraw tilesToRedraw);

    /// <summary>
    /// Sets for how many display refreshes each frame is visible. Showing the next frame then waits for these refreshes. Returns false if
    /// this is not supported.
    /// </summary>
    bool TrySetDisplayRefreshesPerFrame(int refreshes);
}

internal sealed unsafe class OpenGlFramePresenter(SDL_Window* window, SDL_GLContextState* context, GRContext skia) : IFramePresenter
{
    private const uint Rgba8 = 0x8058;

    // The frame is kept on a surface of its own, because only changed areas are drawn again. The window's own buffers have undefined
    // content after each frame.
    private SKSurface? _frameSurface,
        _windowSurface;
    private SKSizeI _surfaceSize;

    public InMemoryPicture? InMemoryPicture => null;

    public static IFramePresenter? TryCreate(SDL_Window* window, bool waitForDisplayRefresh, bool allowEmulation)
    {
        var context = SDL_GL_CreateContext(window);
        if (context is null)
            return null;
        SDL_GL_SetSwapInterval(waitForDisplayRefresh ? 1 : 0);
        if (GraphicsCard.IsEmulated())
        {
            if (allowEmulation && EmulatedOpenGlFramePresenter.IsSupported)
                return new EmulatedOpenGlFramePresenter(window, context);
            SDL_GL_DestroyContext(context);
            return null;
        }

        // Skia must not get the functions of EGL. On X11, SDL returns addresses for them, but calling them crashes the game.
        var functions = GRGlInterface.Create(name =>
        {
            var wouldCrashWhenCalled = name.StartsWith("egl", StringComparison.Ordinal);
            return wouldCrashWhenCalled ? 0 : SDL_GL_GetProcAddress(name);
        });
        var skia = functions is null ? null : GRContext.CreateGl(functions);
        if (skia is not null)
            return new OpenGlFramePresenter(window, context, skia);
        SDL_GL_DestroyContext(context);
        return null;
    }

    public bool TryDrawAndShow(Action<SKCanvas> draw, ScreenTilesToRedraw tilesToRedraw)
    {
        if (_surfaceSize != tilesToRedraw.PictureSize)
            Resize(tilesToRedraw.PictureSize);
        if (_frameSurface is null || _windowSurface is null)
            return false;
        foreach (var area in tilesToRedraw.GetAreasToRedraw())
        {
            _frameSurface.Canvas.Save();
            _frameSurface.Canvas.ClipRect(area);
            draw(_frameSurface.Canvas);
            _frameSurface.Canvas.Restore();
        }
        _windowSurface.Canvas.DrawSurface(_frameSurface, SKPoint.Empty);
        skia.Flush();
        return SDL_GL_SwapWindow(window);
    }

    public bool TrySetDisplayRefreshesPerFrame(int refreshes) => TrySetSwapInterval(refreshes);

    /// <summary>
    /// Returns false if the value was not accepted. Some systems report success but keep the value 1, so it is read back.
    /// </summary>
    public static bool TrySetSwapInterval(int refreshes)
    {
        int kept;
        if (SDL_GL_SetSwapInterval(refreshes) && SDL_GL_GetSwapInterval(&kept) && kept == refreshes)
            return true;
        SDL_GL_SetSwapInterval(1);
        return false;
    }

    public void Dispose()
    {
        _frameSurface?.Dispose();
        _windowSurface?.Dispose();
        skia.AbandonContext();
        SDL_GL_DestroyContext(context);
    }

    private void Resize(SKSizeI size)
    {
        _surfaceSize = size;
        _frameSurface?.Dispose();
        _windowSurface?.Dispose();
        _frameSurface = SKSurface.Create(
            skia,
            budgeted: false,
            new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Opaque)
        );
        var windowFramebuffer = new GRGlFramebufferInfo(0, Rgba8);
        using var target = new GRBackendRenderTarget(size.Width, size.Height, sampleCount: 0, stencilBits: 8, windowFramebuffer);
        _windowSurface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
    }
}
