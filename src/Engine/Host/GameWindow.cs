/*
 * Opens the native window, chooses how frames reach it, and shows the scene there. The constructor
 * starts SDL, creates the window hidden, tries OpenGL and falls back to drawing in memory, then
 * connects placement, sound, locale and the device functions. For a frame, the renderer marks the
 * tiles that changed, and the presenter draws these areas through a callback and shows them. The
 * marks are shared by both and are cleared after a successful show. Dispose takes everything down
 * again, with SDL itself last.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>The native window. Only this folder uses SDL; the rest of the engine gets a canvas and queued input.</summary>
public sealed unsafe partial class GameWindow : IDisposable
{
    private readonly SDL_Window* _window;
    private readonly IFramePresenter _framePresenter;
    private readonly SoundDevice? _soundDevice;
    private readonly WindowMargins _margins = new();
    private readonly SystemNotifications _notifications;
    private readonly IncrementalRenderer _renderer;
    private readonly WindowPlacement _placement;
    private readonly bool _waitsForDisplayRefresh;
    private bool _isWindowClosed,
        _isWindowHidden;
    /// <summary>
    /// Counts the calls of DrawFrame since the scene was last handed to the presenter, including
    /// calls that drew nothing.
    /// </summary>
    private int _framesSinceLastShownFrame;
    /// <summary>
    /// Adds up the largest movement of those calls, so slow movement accumulates: three calls with
    /// 0.4 pixels each give 1.2.
    /// </summary>
    private float _visualMovementPixelsSinceLastShownFrame;

    /// <param name="title">The text of the title bar.</param>
    /// <param name="icon">The name of a sprite.</param>
    /// <param name="waitForDisplayRefresh">True to show frames in step with the refreshes of the display.</param>
    /// <param name="isUnseen">For tests: everything works as in a real window, but nothing is visible or audible.</param>
    /// <exception cref="PlatformNotSupportedException">There is no display.</exception>
    public GameWindow(string title, string icon, bool waitForDisplayRefresh = true, bool isUnseen = false)
    {
        InitializeSdl(title, isUnseen);
        X11ErrorHandler.LogErrorsInsteadOfExiting();

        var (width, height) = WindowPlacement.GetDefaultSize(SDL_GetPrimaryDisplay());
        const SDL_WindowFlags Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

        var drawing = AppSettings.Get("Drawing");
        // "opengl" tries OpenGL even if no graphics card was found and also permits emulation,
        // "cpu" rules it out, and other values, or none, try it if a card might exist.
        if (drawing == "opengl" || (drawing != "cpu" && GraphicsCard.MightExist))
        {
            // SDL reads these attributes when it creates a window, so they must be set before. The
            // 8 stencil bits match what OpenGlFramePresenter tells Skia about the window's
            // framebuffer.
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
            _window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        }
        // The result is also null if a window exists but its context is refused, is emulated
        // without permission, or cannot be used by Skia.
        var gpu = _window is null
            ? null
            : OpenGlFramePresenter.TryCreate(_window, waitForDisplayRefresh, allowEmulation: drawing == "opengl");
        if (gpu is null)
        {
            // The OpenGL window is replaced, not reused, because the software presenter needs a
            // window created without the OpenGL flag.
            if (_window is not null)
                SDL_DestroyWindow(_window);
            // Keeps SDL from putting the window surface on the graphics card, so this path stays
            // free of OpenGL. It must be set before the presenter first asks for the surface.
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
            _window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
            if (_window is null)
                throw new PlatformNotSupportedException($"No window could be opened: {SDL_GetError()}");
        }
        _framePresenter = gpu ?? new SoftwareFramePresenter(_window);
        _notifications = new(isUnseen);
        // With OpenGL the in-memory picture is null, so the renderer has no picture in memory to
        // work with.
        _renderer = new() { InMemoryPicture = _framePresenter.InMemoryPicture };
        _waitsForDisplayRefresh = waitForDisplayRefresh;
        SDL_SetWindowMinimumSize(_window, 200, 400);
        WindowState = new(_window, isUnseen);
        HiddenWindowDetector = WaylandSurface.TryCreateHiddenWindowDetector(_window);
        // Needs the two properties set just before: if there is a detector for hidden windows, the
        // display is passed on as unreliable.
        _placement = new(_window, WindowState, isDisplayReliable: HiddenWindowDetector is null);
        _placement.Restore();
        SetWindowIcon(icon);

        _soundDevice = SoundDevice.TryOpen();
        SetDisplaySizeOfDevice();
        RegisterDeviceFunctions();
        SetLocaleFromSystem();
        PixelPreloader.IsGameWindowOpen = true;
    }

    private static void InitializeSdl(string title, bool useDummyDrivers)
    {
        if (useDummyDrivers)
        {
            // SDL chooses its drivers when a subsystem starts, so these hints must come before
            // SDL_Init and before SoundDevice.TryOpen.
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        }
        // The identifier is the title without spaces: "My Game" becomes "MyGame".
        SDL_SetAppMetadata(title, App.Version, title.Replace(" ", ""));
        // Lets the click that brings the window to the front also reach the game, instead of being
        // swallowed.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // Turns off XInput2, because SDL would otherwise receive each click on X11 in two ways, and count a very short click twice.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2", "0");
        DisableDBusIfMissing();
        var hasVideo = SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO);
        // A successful start does not prove that there is a display, because SDL may run on a
        // driver that shows nothing. Unseen windows ask for such a driver, so they skip this
        // check.
        var hasDisplay = useDummyDrivers || SDL_GetCurrentVideoDriver() is not ("offscreen" or "dummy");
        if (!hasVideo || !hasDisplay)
            throw new PlatformNotSupportedException(
                "There is no display: start the game from a desktop session (on Linux, with X11 or Wayland)."
            );
    }

    private static void DisableDBusIfMissing()
    {
        // If no D-Bus session is running, SDL would start programs to look for one and wait for them.
        var runtimeFolder = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        // An address that is already set in the environment is kept, because overwrite is 0.
        if (OperatingSystem.IsLinux() && !File.Exists(Path.Combine(runtimeFolder, "bus")))
            SDL_setenv_unsafe("DBUS_SESSION_BUS_ADDRESS", "disabled:", overwrite: 0);
    }

    private void SetDisplaySizeOfDevice()
    {
        var displayMode = SDL_GetDesktopDisplayMode(SDL_GetDisplayForWindow(_window));
        if (displayMode is null)
            return;
        // The mode is given in desktop units, and the density turns them into pixels: a width of
        // 1920 at density 2 gives 3840. Fractions are cut off.
        var width = (int)(displayMode->w * displayMode->pixel_density);
        var height = (int)(displayMode->h * displayMode->pixel_density);
        Device.DisplaySize = (width, height);
    }

    private void RegisterDeviceFunctions()
    {
        // These delegates are static state that outlives the window, so Dispose sets them back to
        // null before SDL shuts down.
        Device.UrlOpener = address => SDL_OpenURL(address);
        Device.SystemNotificationSender = _notifications.Show;
        Device.ClipboardWriter = text => SDL_SetClipboardText(text);
    }

    /// <summary>Shows a message box of the operating system.</summary>
    public static void ShowError(string title, string text)
    {
        // SDL can show this box before it is initialized and without a parent window, so errors
        // during startup can be reported too. The library is loaded at the first call, which
        // throws if it is missing.
        try
        {
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
        }
        catch (DllNotFoundException)
        {
            SystemFunctionsWithoutSdl.ShowError(title, text);
        }
    }

    public static void SetLocaleFromSystem()
    {
        try
        {
            int count;
            var locales = SDL_GetPreferredLocales(&count);
            // The first entry is the one the user prefers most. A locale may lack a country, and
            // then the previous value stays.
            if (count > 0)
            {
                Device.Language = PtrToStringUTF8(locales[0]->language) ?? Device.Language;
                Device.Country = PtrToStringUTF8(locales[0]->country) ?? Device.Country;
            }
            // Frees the list together with its strings, so they must have been copied into managed
            // strings by now.
            SDL_free(locales);
        }
        catch (DllNotFoundException)
        {
            Device.Language = SystemFunctionsWithoutSdl.SystemLanguageCode;
        }
    }

    internal WindowState WindowState { get; }

    /// <summary>The place and size of the window are remembered if they have not changed for this time. Tests use a shorter time.</summary>
    internal ulong MsBeforeRememberingPlacement { get; init; } = 500;

    /// <summary>Detects whether the window is hidden. Null if the desktop reports this itself.</summary>
    internal HiddenWindowDetector? HiddenWindowDetector { get; set; }

    /// <summary>
    /// Also true for the presenter for emulated OpenGL, since it is compared with the software
    /// presenter alone.
    /// </summary>
    public bool UsesOpenGl => _framePresenter is not SoftwareFramePresenter;

    /// <summary>Shows the current scene. Does nothing if nothing has changed.</summary>
    public void DrawFrame()
    {
        var size = SizeInPixels;
        var gameArea = GetGameArea(size);
        // Must run before the check below, because it marks the tiles that the check looks for. A
        // skipped frame keeps its marks, so its changes are drawn later.
        DetectChangesSinceLastShownFrame(size, gameArea);
        if (!_renderer.ScreenTilesToRedraw.HasTilesToRedraw || CanSkipFrame(size, gameArea) || PixelPreloader.IsDrawingPostponed)
            return;
        _framesSinceLastShownFrame = 0;
        _visualMovementPixelsSinceLastShownFrame = 0;
        // The window was created hidden and is shown here, when there is a frame to put into it.
        _placement.ShowWindow();
        // The presenter may call this once for each changed area, with the canvas clipped to it,
        // so the callback must draw the same picture each time.
        var isShown = _framePresenter.TryDrawAndShow(
            canvas =>
            {
                _margins.Draw(canvas, SKRect.Create(size), gameArea);
                _renderer.Draw(canvas);
            },
            _renderer.ScreenTilesToRedraw
        );
        // The marks are kept after a failure, for example while the window has no surface of the
        // right size, so the next call tries the same areas again.
        if (!isShown)
            return;
        _renderer.ScreenTilesToRedraw.Clear();
        HiddenWindowDetector?.OnFrameShown(SDL_GetTicks());
    }

    private void DetectChangesSinceLastShownFrame(SKSizeI size, SKRect gameArea)
    {
        _renderer.DetectChanges(size, gameArea);
        var mustShowUnchangedFrame = !WindowState.HasInputFocus && HiddenWindowDetector?.MustShowUnchangedFrame(SDL_GetTicks()) == true;
        // One marked pixel is enough to get DrawFrame past its check for changes. The detector can
        // then send its request along with the shown frame.
        if (mustShowUnchangedFrame)
            _renderer.ScreenTilesToRedraw.MarkAreaForRedraw(SKRectI.Create(width: 1, height: 1));
        _framesSinceLastShownFrame++;
        _visualMovementPixelsSinceLastShownFrame += _renderer.LargestMovementPixels;
    }

    public void ForceFullRedraw() => _renderer.ForceFullRedraw();

    /// <summary>Draws something other than the scene. The next frame of the scene is then drawn completely.</summary>
    public void DrawFrame(Action<SKCanvas, SKSizeI> draw)
    {
        var size = SizeInPixels;
        // The presenters compare this size with their surface, and DetectChanges, which otherwise
        // receives it, does not run here. The marks are not cleared afterwards, which is why the
        // next scene is drawn completely.
        _renderer.ScreenTilesToRedraw.PictureSize = size;
        _renderer.ForceFullRedraw();
        _placement.ShowWindow();
        _framePresenter.TryDrawAndShow(canvas => draw(canvas, size), _renderer.ScreenTilesToRedraw);
    }

    public void Dispose()
    {
        (Device.UrlOpener, Device.SystemNotificationSender, Device.ClipboardWriter) = (null, null, null);
        PixelPreloader.IsGameWindowOpen = false;
        _soundDevice?.Dispose();
        // The presenter goes before the window, because its OpenGL context or window surface
        // belongs to that window.
        _framePresenter.Dispose();
        WindowState.Dispose();
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    private SKSizeI SizeInPixels
    {
        get
        {
            int width,
                height;
            SDL_GetWindowSizeInPixels(_window, &width, &height);
            return new SKSizeI(width, height);
        }
    }

    /// <summary>
    /// Gives the largest area with the proportions of the screen, in whole pixels. With proportions
    /// of 1 to 2, a window of 1000 by 1000 has an area 500 wide and 1000 high.
    /// </summary>
    private static SKRect GetGameArea(SKSizeI windowSize) =>
        SKRectI.Round(SKRect.Create(windowSize).FitRectWithAspectRatio(Screen.Width, Screen.Height));

    private void SetWindowIcon(string icon)
    {
        using var bitmap = SKBitmap.FromImage(Sprite.Get(icon).GetImage(1));
        // The bytes B, G, R, A in memory are what SDL calls ARGB8888 on a little-endian processor,
        // so the two formats agree.
        using var pixels = bitmap.Copy(SKColorType.Bgra8888);
        // The surface borrows the memory of the bitmap, which must therefore live until the
        // surface is destroyed. SDL keeps a copy of its own for the icon.
        var surface = SDL_CreateSurfaceFrom(
            pixels.Width,
            pixels.Height,
            SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888,
            pixels.GetPixels(),
            pixels.RowBytes
        );
        SDL_SetWindowIcon(_window, surface);
        SDL_DestroySurface(surface);
    }
}
