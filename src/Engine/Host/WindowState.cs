using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>How the desktop holds the window: put away, filling the screen, before all others, and with which pointer above it.</summary>
/// <param name="isUnseen">No desktop holds such a window. What one would do with it is kept here.</param>
internal sealed unsafe class WindowState(SDL_Window* window, bool isUnseen) : IDisposable
{
    private const SDL_WindowFlags Minimised = SDL_WindowFlags.SDL_WINDOW_MINIMIZED,
        Maximised = SDL_WindowFlags.SDL_WINDOW_MAXIMIZED,
        FullScreen = SDL_WindowFlags.SDL_WINDOW_FULLSCREEN,
        InFront = SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS;

    private readonly SDL_Cursor* _hand = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER);
    private SDL_WindowFlags _kept;

    public bool IsMinimised => Has(Minimised);

    public bool IsMaximised => Has(Maximised);

    /// <summary>Without a title bar. The game has no key for it, but desktops have.</summary>
    public bool IsFullScreen => Has(FullScreen);

    public bool IsInFront => Has(InFront);

    /// <summary>The pointer is a hand, as over whatever can be pressed.</summary>
    public bool HasHand { get; private set; }

    public void Minimise()
    {
        _kept |= Minimised;
        SDL_MinimizeWindow(window);
    }

    public void Maximise()
    {
        _kept |= Maximised;
        SDL_MaximizeWindow(window);
    }

    public void FillScreen()
    {
        _kept |= FullScreen;
        SDL_SetWindowFullscreen(window, true);
    }

    /// <summary>One that fills the screen stays as large: to restore it would make it small.</summary>
    public void BringBack()
    {
        if (!IsMinimised)
            return;
        _kept &= ~Minimised;
        SDL_RestoreWindow(window);
    }

    public void Raise()
    {
        _kept |= InFront;
        SDL_RaiseWindow(window);
    }

    public void ShowHand(bool isHand)
    {
        if (isHand == HasHand)
            return;
        HasHand = isHand;
        SDL_SetCursor(isHand ? _hand : SDL_GetDefaultCursor());
    }

    public void Dispose() => SDL_DestroyCursor(_hand);

    private bool Has(SDL_WindowFlags flag) => ((isUnseen ? _kept : SDL_GetWindowFlags(window)) & flag) != 0;
}
