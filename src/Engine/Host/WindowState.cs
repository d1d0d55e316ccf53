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

    private readonly SDL_Cursor* _handCursor = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER);
    private SDL_WindowFlags _simulatedFlags;

    public bool IsMinimised => HasFlag(Minimised);

    public bool IsMaximised => HasFlag(Maximised);

    /// <summary>Without a title bar. The game has no key for it, but desktops have.</summary>
    public bool IsFullScreen => HasFlag(FullScreen);

    public bool IsInFront => HasFlag(InFront);

    /// <summary>The pointer is a hand, as over whatever can be pressed.</summary>
    public bool HasHandCursor { get; private set; }

    public void Minimise()
    {
        _simulatedFlags |= Minimised;
        SDL_MinimizeWindow(window);
    }

    public void Maximise()
    {
        _simulatedFlags |= Maximised;
        SDL_MaximizeWindow(window);
    }

    public void EnterFullScreen()
    {
        _simulatedFlags |= FullScreen;
        SDL_SetWindowFullscreen(window, true);
    }

    /// <summary>One that fills the screen stays as large: to restore it would make it small.</summary>
    public void RestoreIfMinimised()
    {
        if (!IsMinimised)
            return;
        _simulatedFlags &= ~Minimised;
        SDL_RestoreWindow(window);
    }

    public void BringToFront()
    {
        _simulatedFlags |= InFront;
        SDL_RaiseWindow(window);
    }

    public void SetHandCursor(bool isHand)
    {
        if (isHand == HasHandCursor)
            return;
        HasHandCursor = isHand;
        SDL_SetCursor(isHand ? _handCursor : SDL_GetDefaultCursor());
    }

    public void Dispose() => SDL_DestroyCursor(_handCursor);

    private bool HasFlag(SDL_WindowFlags flag) => ((isUnseen ? _simulatedFlags : SDL_GetWindowFlags(window)) & flag) != 0;
}
