/*
 * Turns SDL's window, mouse and keyboard events into queued pointer and keyboard input, and into
 * pausing, resuming and closing. Run calls PollEvents at the start of each pass of its loop and
 * then FollowVisibility, which pauses the game when the window is lost from sight. Both pause
 * through SetPaused, so the sound stops and starts together with the game. Run ends once Close has
 * set _closed, and Close reads the _isOutOfSight flag that FollowVisibility keeps.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

public sealed unsafe partial class GameWindow
{
    /// <summary>Queues what the player did; false once the window is closed.</summary>
    public bool PollEvents()
    {
        SDL_Event input;
        while (SDL_PollEvent(&input))
        {
            if (IsSignOfUse(input.Type))
                Visibility?.Regain();
            switch (input.Type)
            {
                case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                    Close();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                    SetPaused(true);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                    SetPaused(false);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                    _stage.Forget();
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
                    // Another display may need another pace: at 144 Hz each frame stays for 144 /
                    // 60 = 2 refreshes, at 60 Hz for one.
                    FollowDisplay();
                    break;
                case SDL_EventType.SDL_EVENT_NOTIFICATION_ACTION_INVOKED:
                    State.BringBack();
                    State.Raise();
                    _notices.Click(input.notification.which);
                    break;
                case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                    Pointer.Queue(PointerAction.Cancel, Pointer.Position);
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                    Pointer.Queue(PointerAction.Move, ToScreen(input.motion.x, input.motion.y));
                    break;
                // ToScreen counts from 0 at the lower left of the game's surface, so (-1, -1) lies
                // just outside it. While the button is down the event is ignored, and a drag keeps
                // its last position.
                case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !Pointer.IsDown:
                    Pointer.Queue(PointerAction.Move, -Vector2.One);
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                    // Both wheel directions become one: a scroll of 1 to the right gives 0 - 1 =
                    // -1, the same as one step down.
                    Pointer.Queue(PointerAction.Wheel, new Vector2(0, input.wheel.y - input.wheel.x));
                    break;
                case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                    Keyboard.Queue(input.text.GetText() ?? "");
                    break;
                case SDL_EventType.SDL_EVENT_KEY_DOWN:
                    OnKey(input.key);
                    break;
                case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when input.button.Button == SDLButton.SDL_BUTTON_LEFT:
                    Pointer.Queue(
                        input.button.down ? PointerAction.Press : PointerAction.Release,
                        ToScreen(input.button.x, input.button.y)
                    );
                    break;
            }
        }
        // SDL is called only when the wanted state differs from the actual one, so text input is
        // not restarted on every pass.
        if (Keyboard.WantsText != SDL_TextInputActive(_window))
            _ = Keyboard.WantsText ? SDL_StartTextInput(_window) : SDL_StopTextInput(_window);
        return !_closed;
    }

    private void Close()
    {
        // If the game refuses, _closed stays false, Run goes on and the window is brought back
        // into view. Each close event asks again, so the last answer in a poll counts.
        _closed = App.MayClose();
        if (_closed)
            return;
        State.BringBack();
        // Such a desktop calls no window minimised, but may bring one back that asks to be in front.
        if (_isOutOfSight)
            State.Raise();
    }

    private static void OnKey(SDL_KeyboardEvent key)
    {
        if (key.key == SDL_Keycode.SDLK_BACKSPACE)
            Keyboard.Queue(Key.Backspace);
        // Backspace is queued before this check, so holding it down repeats it. The keys below
        // count once per press.
        if (key.repeat)
            return;
        if (key.key == SDL_Keycode.SDLK_ESCAPE)
            Keyboard.Queue(Key.Escape);
        if (key.key == SDL_Keycode.SDLK_F2)
            Keyboard.Queue(Key.F2);
        if (key.key == SDL_Keycode.SDLK_F3)
            Keyboard.Queue(Key.F3);
        if (key.key is SDL_Keycode.SDLK_RETURN or SDL_Keycode.SDLK_KP_ENTER)
            Keyboard.Queue(Key.Enter);
        if (key.key == SDL_Keycode.SDLK_SPACE)
            Keyboard.Queue(Key.Space);
    }

    /// <summary>It has no sound device, or that waits.</summary>
    internal bool IsSilent => _sound is null or { IsPaused: true };

    private void SetPaused(bool paused)
    {
        _sound?.SetPaused(paused);
        App.SetPaused(paused);
    }

    /// <summary>Pauses while the window is out of sight. One that she uses is not, whatever the desktop answers.</summary>
    internal void FollowVisibility()
    {
        // Without Visibility the comparison yields false, and the window counts as in sight.
        var isLost = !State.IsInFront && Visibility?.IsLost(SDL_GetTicks()) == true;
        // Acting on changes alone keeps this method from lifting, on the next pass, the pause that
        // PollEvents set for a minimised window.
        if (isLost == _isOutOfSight)
            return;
        SetPaused(_isOutOfSight = isLost);
        // It may have come into sight beside what she is here for.
        if (!isLost && !State.IsInFront)
            Pointer.AwaitUse();
    }

    private static bool IsSignOfUse(SDL_EventType type) =>
        type
            is SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED
                or SDL_EventType.SDL_EVENT_WINDOW_RESTORED
                or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED
                or SDL_EventType.SDL_EVENT_MOUSE_MOTION
                or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN
                or SDL_EventType.SDL_EVENT_MOUSE_WHEEL;

    /// <summary>
    /// Maps window coordinates, with y pointing down, to the game's, with y pointing up. On a
    /// surface from y = 0 to 600, y = 150 gives (600 - 150) / 600 = 0.75 of the screen's height.
    /// Nothing is clamped: points beside the surface give values below 0 or above the screen's
    /// size.
    /// </summary>
    private Vector2 ToScreen(float x, float y)
    {
        int width,
            height;
        SDL_GetWindowSize(_window, &width, &height);
        var surface = SurfaceIn(new SKSizeI(width, height));
        return new Vector2((x - surface.Left) / surface.Width, (surface.Bottom - y) / surface.Height) * Screen.Size;
    }
}
