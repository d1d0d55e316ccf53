using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The state of the window on the desktop: minimized, maximized, in full screen or focused, and its mouse cursor.</summary>
/// <param name="isUnseen">True for an invisible window, as in tests. Its state is then simulated.</param>
internal sealed unsafe class WindowState(SDL_Window* window, bool isUnseen) : IDisposable
{
    private const SDL_WindowFlags MinimizedFlag = SDL_WindowFlags.SDL_WINDOW_MINIMIZED,
        MaximizedFlag = SDL_WindowFlags.SDL_WINDOW_MAXIMIZED,
        FullScreenFlag = SDL_WindowFlags.SDL_WINDOW_FULLSCREEN,
        InputFocusFlag = SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS;

    private readonly SDL_Cursor* _handCursor = SDL_CreateSystemCursor(SDL_SystemCursor.SDL_SYSTEM_CURSOR_POINTER);
    private SDL_WindowFlags _simulatedFlags;

    public bool IsMinimized => HasFlag(MinimizedFlag);

    public bool IsMaximized => HasFlag(MaximizedFlag);

    public bool IsFullScreen => HasFlag(FullScreenFlag);

    public bool HasInputFocus => HasFlag(InputFocusFlag);

    /// <summary>True if the mouse cursor is a hand, as over buttons.</summary>
    public bool HasHandCursor { get; private set; }

    public void Minimize()
    {
        _simulatedFlags |= MinimizedFlag;
        SDL_MinimizeWindow(window);
    }

    public void Maximize()
    {
        _simulatedFlags |= MaximizedFlag;
        SDL_MaximizeWindow(window);
    }

    public void EnterFullScreen()
    {
        _simulatedFlags |= FullScreenFlag;
        SDL_SetWindowFullscreen(window, true);
    }

    /// <summary>Does nothing if the window is not minimized, because restoring a maximized window would make it small.</summary>
    public void RestoreIfMinimized()
    {
        if (!IsMinimized)
            return;
        _simulatedFlags &= ~MinimizedFlag;
        SDL_RestoreWindow(window);
    }

    public void BringToFront()
    {
        _simulatedFlags |= InputFocusFlag;
        SDL_RaiseWindow(window);
    }

    public void SetHandCursor(bool useHand)
    {
        if (useHand == HasHandCursor)
            return;
        HasHandCursor = useHand;
        SDL_SetCursor(useHand ? _handCursor : SDL_GetDefaultCursor());
    }

    public void Dispose() => SDL_DestroyCursor(_handCursor);

    private bool HasFlag(SDL_WindowFlags flag) => ((isUnseen ? _simulatedFlags : SDL_GetWindowFlags(window)) & flag) != 0;
}
