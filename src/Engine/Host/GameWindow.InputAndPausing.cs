/*
 * Drains SDL's event queue once per pass of RunUntilClosed and passes it on as pointer actions,
 * key input, pauses, redraws and close requests. PauseWhileHidden runs later in the same pass, so
 * it judges the window after the newest events have reached HiddenWindowDetector. Minimizing and
 * hiding both pause through SetPaused, which keeps the sound device and the game in step.
 * RequestClose decides whether PollEvents reports the window as closed, which ends the loop.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    /// <summary>Queues the player's input. Returns false once the window is closed.</summary>
    public bool PollEvents()
    {
        SDL_Event input;
        while (SDL_PollEvent(&input))
        {
            // The detector hears of the input before the event itself is handled. Where there is
            // no detector, the call is skipped.
            if (IsPlayerInput(input.Type))
                HiddenWindowDetector?.MarkVisible();
            switch (input.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    RequestClose();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                    SetPaused(true);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                    SetPaused(false);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    // Frames otherwise redraw just the screen tiles that changed, which would not
                    // repair window content that the desktop has lost.
                    _renderer.ForceFullRedraw();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
                    // This sets anew both the refreshes per frame and whether the display paces
                    // the frames, since either may differ on the new display or mode.
                    UpdateRefreshRate();
                    break;
                case SDL_EventType.SDL_EVENT_NOTIFICATION_ACTION_INVOKED:
                    WindowState.RestoreIfMinimized();
                    WindowState.BringToFront();
                    _notifications.OnClicked(input.notification.which);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    // The release of a held button may go to another window once the focus is
                    // lost, so the press is cancelled where the pointer is.
                    Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                    Pointer.QueueAction(PointerAction.Move, WindowToScreen(input.motion.x, input.motion.y));
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !Pointer.IsDown:
                    Pointer.QueueAction(PointerAction.Move, -Vector2.One);
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    Pointer.QueueAction(PointerAction.Wheel, new Vector2(0, input.wheel.y - input.wheel.x));
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                    Keyboard.QueueInput(input.text.GetText() ?? "");
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN:
                    OnKey(input.key);
                    break;
                // The condition covers both patterns, so presses and releases of other buttons
                // queue nothing. A press of any button still counts as player input above.
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when input.button.Button == SDLButton.SDL_BUTTON_LEFT:
                    Pointer.QueueAction(
                        input.button.down ? PointerAction.Press : PointerAction.Release,
                        WindowToScreen(input.button.x, input.button.y)
                    );
                    break;
            }
        }
        StartOrStopTextInput();
        return !_isWindowClosed;
    }

    private void StartOrStopTextInput()
    {
        // SDL's own state is compared rather than a stored copy, so a start or stop that did not
        // take effect is tried again at the next poll.
        if (Keyboard.IsTextInputActive == SDL_TextInputActive(_window))
            return;
        if (Keyboard.IsTextInputActive)
            SDL_StartTextInput(_window);
        else
            SDL_StopTextInput(_window);
    }

    private void RequestClose()
    {
        // The answer is stored even when it is no: the loop then continues, and the window is
        // shown so that the player can see why it is still open.
        _isWindowClosed = App.CanClose();
        if (_isWindowClosed)
            return;
        WindowState.RestoreIfMinimized();
        // Brings a hidden window to the front. Some desktops hide a window without reporting it as minimized.
        if (_isWindowHidden)
            WindowState.BringToFront();
    }

    private static void OnKey(SDL_KeyboardEvent key)
    {
        if (key.key == SDL_Keycode.SDLK_BACKSPACE)
            Keyboard.QueueInput(Key.Backspace);
        // Events that the system repeats for a held key end here. Backspace has already been
        // queued, so it alone repeats.
        if (key.repeat)
            return;
        if (key.key == SDL_Keycode.SDLK_ESCAPE)
            Keyboard.QueueInput(Key.Escape);
        if (key.key == SDL_Keycode.SDLK_F2)
            Keyboard.QueueInput(Key.F2);
        if (key.key == SDL_Keycode.SDLK_F3)
            Keyboard.QueueInput(Key.F3);
        if (key.key is SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER)
            Keyboard.QueueInput(Key.Enter);
        if (key.key == SDL_Keycode.SDLK_SPACE)
            Keyboard.QueueInput(Key.Space);
    }

    /// <summary>
    /// A missing device counts as off, and so does one paused by SetPaused while the window is
    /// minimized or hidden.
    /// </summary>
    internal bool IsSoundOff => _soundDevice is null or { IsPaused: true };

    private void SetPaused(bool paused)
    {
        _soundDevice?.SetPaused(paused);
        App.SetPaused(paused);
    }

    /// <summary>A window that has the input focus is never paused, whatever the desktop reports.</summary>
    internal void PauseWhileHidden()
    {
        // The focus is checked first, so the detector is not asked about a focused window. A
        // missing detector gives null, which is not true, so the window counts as visible.
        var isHidden = !WindowState.HasInputFocus && HiddenWindowDetector?.IsHidden(SDL_GetTicks()) == true;
        if (isHidden == _isWindowHidden)
            return;
        // The flag is stored for RequestClose, which brings a hidden window to the front if the
        // game refuses to close.
        _isWindowHidden = isHidden;
        SetPaused(isHidden);
        // The window may have become visible without the player's doing, so earlier input no longer shows that the player is present.
        if (!isHidden && !WindowState.HasInputFocus)
            Pointer.ForgetLastInputTime();
    }

    /// <summary>
    /// Key presses are not listed, but they go to the focused window, which PauseWhileHidden treats
    /// as visible anyway.
    /// </summary>
    private static bool IsPlayerInput(SDL_EventType type) =>
        type
            is SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED
                or SDL_EventType.SDL_EVENT_WINDOW_RESTORED
                or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED
                or SDL_EventType.SDL_EVENT_MOUSE_MOTION
                or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                or SDL_EventType.SDL_EVENT_MOUSE_WHEEL;

    private Vector2 WindowToScreen(float x, float y)
    {
        int width,
            height;
        // The size is read for each event, so the mapping stays right after a resize. It is in
        // window coordinates, as the mouse positions are, and not in pixels, which can differ on
        // dense displays.
        SDL_GetWindowSize(_window, &width, &height);
        var surface = GetGameArea(new SKSizeI(width, height));
        // The position becomes a share of the game area before it is scaled: with Left = 100 and
        // Width = 800, x = 500 gives 400 / 800 = 0.5, the middle of the screen. Subtracting y from
        // Bottom turns the axis upward.
        return new Vector2((x - surface.Left) / surface.Width, (surface.Bottom - y) / surface.Height) * Screen.Size;
    }
}
