/*
 * Tests both frame presenters with a real OpenGL context in a hidden window. xUnit creates an
 * instance for each test case, so the constructor sets up SDL, the window and the context, and
 * Dispose removes them again. If a step of the setup fails, the context stays null and the tests
 * return early. The results are not taken from the presenters but from OpenGL and SDL: GetPixel
 * reads the framebuffer of the window, and the swap interval is queried.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Tests.EngineTests;

/// <summary>Uses the system's software implementation of OpenGL. Without one, the tests do nothing.</summary>
public sealed unsafe class OpenGlTests : IDisposable
{
    private static readonly SKSizeI WindowSize = new(320, 480);

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _openGlContext;

    public OpenGlTests()
    {
        // Must come before SDL_Init, which chooses the video driver. The override priority also
        // wins over an environment variable.
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            return;
        _window = SDL_CreateWindow(
            "Test",
            WindowSize.Width,
            WindowSize.Height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN
        );
        // Creating the context also makes it current on this thread, which GetPixel relies on when
        // it calls OpenGL functions.
        _openGlContext = _window is null ? null : SDL_GL_CreateContext(_window);
    }

    public void Dispose()
    {
        // The window has to go before SDL_Quit shuts down the video system. The hint is global to
        // the process, so it is reset for whatever uses SDL next.
        if (_window is not null)
            SDL_DestroyWindow(_window);
        SDL_Quit();
        SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
    }

    /// <param name="isOpenGlEmulated">True for the way in which frames are drawn on a computer without a graphics card.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyTheChangedAreaOfTheWindowIsDrawn(bool isOpenGlEmulated)
    {
        if (_openGlContext is null)
            return;
        using var presenter = CreateFramePresenter(isOpenGlEmulated);
        var tilesToRedraw = new ScreenTilesToRedraw { PictureSize = WindowSize };
        // No area has been marked yet, but both pixels must be red: the first frame has to cover
        // the whole window.
        Show(SKColors.Red);
        Assert.Equal(SKColors.Red, GetPixelInChangedCorner());
        Assert.Equal(SKColors.Red, GetPixelOutsideCorner());

        tilesToRedraw.MarkAreaForRedraw(SKRectI.Create(0, 0, 20, 20));
        // The callback clears the whole canvas, so only the presenter can keep the blue out of the
        // pixel at (300, 470), which is outside the marked 20 x 20 corner.
        Show(SKColors.Blue);
        Assert.Equal(SKColors.Blue, GetPixelInChangedCorner());
        Assert.Equal(SKColors.Red, GetPixelOutsideCorner());

        SKColor GetPixelInChangedCorner() => GetPixel(10, 10);

        SKColor GetPixelOutsideCorner() => GetPixel(300, 470);

        void Show(SKColor color)
        {
            Assert.True(presenter.TryDrawAndShow(canvas => canvas.Clear(color), tilesToRedraw));
            // Without this, areas of the previous frame would still be marked in the next one.
            tilesToRedraw.Clear();
        }
    }

    /// <param name="isOpenGlEmulated">True for the way in which frames are drawn on a computer without a graphics card.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void EachFrameIsShownForTheRequestedNumberOfRefreshes(bool isOpenGlEmulated)
    {
        if (_openGlContext is null)
            return;
        using var presenter = CreateFramePresenter(isOpenGlEmulated);
        // Where 2 is supported, the following 1 also shows that an earlier setting is replaced.
        foreach (var refreshes in new[] { 2, 1 })
        {
            // Some drivers do not support every number of display refreshes per frame.
            if (!presenter.TrySetDisplayRefreshesPerFrame(refreshes))
                continue;
            int interval;
            Assert.True(SDL_GL_GetSwapInterval(&interval));
            Assert.Equal(refreshes, interval);
        }
    }

    private Engine.IFramePresenter CreateFramePresenter(bool isOpenGlEmulated)
    {
        if (isOpenGlEmulated)
            return new EmulatedOpenGlFramePresenter(_window, _openGlContext);
        // Skia looks up its functions by name. A zero means that the function is not available, so
        // it uses none of the EGL functions.
        var functions = GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        return new OpenGlFramePresenter(_window, _openGlContext, GRContext.CreateGl(functions));
    }

    /// <summary>Row 0 is at the top of the window.</summary>
    private static SKColor GetPixel(int x, int y)
    {
        const uint Rgba = 0x1908,
            Bytes = 0x1401,
            ReadFramebuffer = 0x8CA8,
            ReadBinding = 0x8CAA;
        var bind = (delegate* unmanaged<uint, uint, void>)SDL_GL_GetProcAddress("glBindFramebuffer");
        // Remembers which framebuffer is bound for reading, because a presenter may have bound its
        // own. Framebuffer 0 is the window.
        uint before;
        ((delegate* unmanaged<uint, uint*, void>)SDL_GL_GetProcAddress("glGetIntegerv"))(ReadBinding, &before);
        bind(ReadFramebuffer, 0);
        // One pixel of four bytes. OpenGL counts rows from the bottom, so row 10 from the top is
        // read as 480 - 1 - 10 = 469.
        var pixel = stackalloc byte[4];
        ((delegate* unmanaged<int, int, int, int, uint, uint, byte*, void>)SDL_GL_GetProcAddress("glReadPixels"))(
            x,
            WindowSize.Height - 1 - y,
            1,
            1,
            Rgba,
            Bytes,
            pixel
        );
        bind(ReadFramebuffer, before);
        // The alpha value that was read is dropped. This constructor makes the color opaque, so it
        // can equal SKColors.Red.
        return new(pixel[0], pixel[1], pixel[2]);
    }
}
