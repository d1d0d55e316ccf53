/*
 * Draws through a presenter into a hidden window and reads single pixels back to see which parts
 * were redrawn. The constructor starts SDL and creates the window and its context, and Dispose
 * ends SDL again. The test runs once for each of two presenters that share this window and
 * context, and returns early if there is no context. PixelAt calls OpenGL directly, so the context
 * has to be current on the test's thread.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Tests.EngineTests;

/// <summary>As on a graphics card, played by the system's emulation of one and without a display. Where there is none, nothing can be seen.</summary>
public sealed unsafe class OpenGlTests : IDisposable
{
    private static readonly SKSizeI Size = new(320, 480);

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _context;

    public OpenGlTests()
    {
        // SDL picks its video driver during SDL_Init, so the hint has to come first.
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen", SDL_HintPriority.SDL_HINT_OVERRIDE);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO))
            return;
        _window = SDL_CreateWindow("Test", Size.Width, Size.Height, SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        _context = _window is null ? null : SDL_GL_CreateContext(_window);
    }

    public void Dispose()
    {
        if (_window is not null)
            SDL_DestroyWindow(_window);
        SDL_Quit();
        SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void OnlyWhatHasChangedIsDrawnAndEachPictureStaysForItsTurns(bool isEmulated)
    {
        if (_context is null)
            return;
        using var presenter = isEmulated ? new EmulatedGlPresenter(_window, _context) : OnCard();
        var damage = new Damage { PictureSize = Size };
        Show(SKColors.Red);
        Assert.Equal((SKColors.Red, SKColors.Red), (PixelAt(10, 10), PixelAt(300, 470)));
        // The canvas is cleared to blue as a whole, but only this corner is damaged, so (300, 470)
        // stays red only if drawing is limited to the damage.
        damage.DamageArea(SKRectI.Create(0, 0, 20, 20));
        Show(SKColors.Blue);
        Assert.Equal((SKColors.Blue, SKColors.Red), (PixelAt(10, 10), PixelAt(300, 470)));

        // A presenter may refuse an interval, and then nothing is checked for it.
        foreach (var refreshes in new[] { 2, 1 })
        {
            int kept;
            if (presenter.TrySetRefreshesPerFrame(refreshes))
                Assert.Equal((true, refreshes), ((bool)SDL_GL_GetSwapInterval(&kept), kept));
        }

        void Show(SKColor color)
        {
            Assert.True(presenter.Present(canvas => canvas.Clear(color), damage));
            damage.Clear();
        }
    }

    private Engine.IPresenter OnCard()
    {
        // Names that begin with "egl" are answered with 0, which reports them as absent.
        var functions = GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        return new GlPresenter(_window, _context, GRContext.CreateGl(functions));
    }

    /// <summary>Of the window. OpenGL counts rows from the bottom.</summary>
    private static SKColor PixelAt(int x, int y)
    {
        const uint Rgba = 0x1908,
            Bytes = 0x1401,
            ReadFramebuffer = 0x8CA8,
            ReadBinding = 0x8CAA;
        var bind = (delegate* unmanaged<uint, uint, void>)SDL_GL_GetProcAddress("glBindFramebuffer");
        uint before;
        ((delegate* unmanaged<uint, uint*, void>)SDL_GL_GetProcAddress("glGetIntegerv"))(ReadBinding, &before);
        // Framebuffer 0 is the window's own. The previous binding is put back after reading.
        bind(ReadFramebuffer, 0);
        // Row 470 from the top is read as row 480 - 1 - 470 = 9.
        var pixel = stackalloc byte[4];
        ((delegate* unmanaged<int, int, int, int, uint, uint, byte*, void>)SDL_GL_GetProcAddress("glReadPixels"))(
            x,
            Size.Height - 1 - y,
            1,
            1,
            Rgba,
            Bytes,
            pixel
        );
        bind(ReadFramebuffer, before);
        return new(pixel[0], pixel[1], pixel[2]);
    }
}
