using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>The native window. This folder alone knows SDL: all else gets a canvas and queued input.</summary>
public sealed unsafe partial class GameWindow : IDisposable
{
    // While nobody touches anything, the small movements of a resting scene are as pleasant in every other frame, and breathing
    // or drifting, which takes several frames for a pixel, in every fourth.
    private const double RestsAfterSeconds = 4;
    private const float RestingShare = 0.4f,
        VisibleMovement = 1;
    private const int RestingFrames = 2,
        CreepingFrames = 4;

    private readonly SDL_Window* _window;
    private readonly IPresenter _presenter;
    private readonly SoundDevice? _sound;
    private readonly Margins _margins = new();
    private readonly SystemNotifications _notices;
    private readonly IncrementalRenderer _stage;
    private readonly bool _waitForDisplay;
    private bool _closed,
        _isOpen,
        _isOutOfSight;
    private int _framesSinceShown;
    private float _movedSinceShown;

    /// <param name="title">Stands above it.</param>
    /// <param name="icon">The name of a picture.</param>
    /// <param name="waitForDisplay">Shows each frame when its turn comes.</param>
    /// <param name="isUnseen">For tests: all is as in a window, but no display shows it, and nobody hears it.</param>
    /// <exception cref="PlatformNotSupportedException">There is no display.</exception>
    public GameWindow(string title, string icon, bool waitForDisplay = true, bool isUnseen = false)
    {
        if (isUnseen)
        {
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "dummy");
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy");
        }
        SDL_SetAppMetadata(title, App.Version, title.Replace(" ", ""));
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        // On X11, SDL would hear each click by two roads. One as short as the tap on a touchpad would then count twice.
        SDL_SetHint("SDL_VIDEO_X11_XINPUT2", "0");
        // Where no session bus runs, SDL would start programs to look for one, and wait for them.
        var runtimeFolder = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "";
        if (OperatingSystem.IsLinux() && !File.Exists(Path.Combine(runtimeFolder, "bus")))
            SDL_setenv_unsafe("DBUS_SESSION_BUS_ADDRESS", "disabled:", overwrite: 0);
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO) || (!isUnseen && SDL_GetCurrentVideoDriver() is ("offscreen" or "dummy")))
            throw new PlatformNotSupportedException(
                "There is no display: start the game from a desktop session (on Linux, with X11 or Wayland)."
            );
        DisplayErrors.Survive();

        var (width, height) = FirstSize(SDL_GetPrimaryDisplay());
        const SDL_WindowFlags Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;

        var drawing = Settings.Get("Drawing");
        if (drawing == "opengl" || (drawing != "cpu" && GraphicsCard.MayExist))
        {
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
            SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
            _window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
        }
        var gpu = _window is null ? null : GlPresenter.TryCreate(_window, waitForDisplay, evenEmulated: drawing == "opengl");
        if (gpu is null)
        {
            if (_window is not null)
                SDL_DestroyWindow(_window);
            SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
            _window = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_HIDDEN);
            if (_window is null)
                throw new PlatformNotSupportedException($"No window could be opened: {SDL_GetError()}");
        }
        _presenter = gpu ?? new CpuPresenter(_window);
        _notices = new(isUnseen);
        _stage = new() { Shown = _presenter.Picture };
        _waitForDisplay = waitForDisplay;
        SDL_SetWindowMinimumSize(_window, 200, 400);
        State = new(_window, isUnseen);
        Visibility = WaylandSurface.TryFollow(_window);
        ReturnToPlace();
        SetIcon(icon);

        _sound = SoundDevice.TryOpen();
        if (SDL_GetDesktopDisplayMode(SDL_GetDisplayForWindow(_window)) is var mode && mode is not null)
            Device.DisplaySize = ((int)(mode->w * mode->pixel_density), (int)(mode->h * mode->pixel_density));
        Device.AddressOpener = address => SDL_OpenURL(address);
        Device.Notifier = _notices.Show;
        Device.ClipboardWriter = text => SDL_SetClipboardText(text);
        ReadLocale();
        PixelPreloader.IsOpen = true;
    }

    /// <summary>The system's own message box, for a game that cannot open a window of its own.</summary>
    public static void ShowError(string title, string text)
    {
        try
        {
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
        }
        catch (DllNotFoundException)
        {
            DesktopPrograms.ShowError(title, text);
        }
    }

    /// <summary>The languages can be asked for before there is a window.</summary>
    public static void ReadLocale()
    {
        try
        {
            int count;
            var locales = SDL_GetPreferredLocales(&count);
            if (count > 0)
            {
                Device.Language = PtrToStringUTF8(locales[0]->language) ?? Device.Language;
                Device.Country = PtrToStringUTF8(locales[0]->country) ?? Device.Country;
            }
            SDL_free(locales);
        }
        catch (DllNotFoundException)
        {
            Device.Language = DesktopPrograms.Language;
        }
    }

    internal WindowState State { get; }

    /// <summary>Only where the desktop does not tell that it puts a window away.</summary>
    internal Visibility? Visibility { get; set; }

    public bool UsesOpenGl => _presenter is not CpuPresenter;

    /// <summary>Shows the scene as it is now. Where nothing has changed there is nothing to do.</summary>
    public void Show()
    {
        var (size, surface) = (SizeInPixels, SurfaceIn(SizeInPixels));
        _stage.LayOut(size, surface);
        if (!State.IsInFront && Visibility?.WantsPicture(SDL_GetTicks()) == true)
            _stage.Damage.Add(SKRectI.Create(1, 1));
        _framesSinceShown++;
        _movedSinceShown += _stage.Movement;
        if (!_stage.Damage.Any || MayWait(size, surface) || PixelPreloader.HasNews)
            return;
        (_framesSinceShown, _movedSinceShown) = (0, 0);
        Open();
        var isShown = _presenter.Present(
            canvas =>
            {
                _margins.Draw(canvas, SKRect.Create(size), surface);
                _stage.Draw(canvas);
            },
            _stage.Damage
        );
        if (!isShown)
            return;
        _stage.Damage.Clear();
        Visibility?.Follow(SDL_GetTicks());
    }

    /// <summary>Has the next frame drawn whole.</summary>
    public void Forget() => _stage.Forget();

    /// <summary>Shows something else; the scene is drawn whole when it comes back.</summary>
    public void Show(Action<SKCanvas, SKSizeI> draw)
    {
        var size = _stage.Damage.Size = SizeInPixels;
        _stage.Forget();
        Open();
        _presenter.Present(canvas => draw(canvas, size), _stage.Damage);
    }

    public void Dispose()
    {
        Device.Notifier = null;
        PixelPreloader.IsOpen = false;
        _sound?.Dispose();
        _presenter.Dispose();
        State.Dispose();
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    // In a wide window the game is a small part of the picture, and all of it may move.
    private bool MayWait(SKSizeI size, SKRect surface) =>
        _framesSinceShown < (_movedSinceShown < VisibleMovement ? CreepingFrames : RestingFrames)
        && Time.RealNow > Pointer.LastUsed + RestsAfterSeconds
        && _stage.Damage.Share * size.Width * size.Height < RestingShare * surface.Width * surface.Height;

    // Opened before there is a picture, the window would be empty for a moment.
    private void Open()
    {
        if (_isOpen)
            return;
        // Meanwhile SDL may have forgotten where it is, and would fill another screen.
        if (!_place.IsEmpty)
            SDL_SetWindowPosition(_window, _place.Left, _place.Top);
        _isOpen = SDL_ShowWindow(_window);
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

    private static SKRect SurfaceIn(SKSizeI window) => SKRectI.Round(SKRect.Create(window).Fit(Screen.Width, Screen.Height));

    private void SetIcon(string icon)
    {
        using var bitmap = SKBitmap.FromImage(Sprite.Get(icon).Image(1));
        using var pixels = bitmap.Copy(SKColorType.Bgra8888);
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
