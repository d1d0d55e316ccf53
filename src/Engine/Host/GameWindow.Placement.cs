using System.Globalization;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

// The window comes back as the player left it: its size, its place, and whether it filled the screen.
public sealed unsafe partial class GameWindow
{
    private const string PlacementFile = "window";
    private const string MaximisedWord = "maximised",
        FullScreenWord = "full";
    private const ulong PlacementSettledMs = 500;

    private SKRectI _placement,
        _observedPlacement;
    private ulong _observedPlacementAtMs;
    private SDL_DisplayID _displayId;
    private bool _isMaximised,
        _isFullScreen;

    private int TitleBarHeight
    {
        get
        {
            int height;
            return SDL_GetWindowBordersSize(_window, &height, null, null, null) ? height : 0;
        }
    }

    /// <summary>Before it is first shown.</summary>
    private void RestorePlacement()
    {
        string[] words = [];
        DataFiles.TryAndLogError("The position of the window cannot be read", () =>
            words = (DataFiles.ReadText(PlacementFile) ?? "").Split(' ')
        );
        var numbers = words.Take(4).Select(word => int.TryParse(word, CultureInfo.InvariantCulture, out var number) ? number : 0).ToList();
        if (numbers is [var x, var y, > 0 and var width, > 0 and var height])
        {
            var kept = new SDL_Rect
            {
                x = x,
                y = y,
                w = width,
                h = height,
            };
            MoveWindow(_placement = FitToDisplay(SKRectI.Create(x, y, width, height), SDL_GetDisplayForRect(&kept)));
        }
        (_isMaximised, _isFullScreen) = (words.Contains(MaximisedWord), words.Contains(FullScreenWord));
        if (_isMaximised)
            State.Maximise();
        if (_isFullScreen)
            State.EnterFullScreen();
    }

    /// <summary>A window that is just being maximised has its new size before it says so: what counts is where it came to rest.</summary>
    private void TrackPlacement(ulong settledMs = PlacementSettledMs)
    {
        if (State.IsMinimised)
            return;
        if (State.IsMaximised || State.IsFullScreen)
        {
            // In full screen it may not say that it is maximised, too.
            (_isMaximised, _isFullScreen, _observedPlacement) = (_isMaximised || State.IsMaximised, State.IsFullScreen, default);
            return;
        }
        var (place, screen) = (ReadPlacement(), SDL_GetDisplayForWindow(_window));
        var isHeld = screen != _displayId && SDL_GetGlobalMouseState(null, null) != 0;
        if (!_isOpen || isHeld || place != _observedPlacement)
            (_observedPlacement, _observedPlacementAtMs) = (place, SDL_GetTicks());
        if (SDL_GetTicks() - _observedPlacementAtMs < settledMs)
            return;
        // Wayland names the screen that she touched last, be it with a corner: there only her opening counts.
        if (screen != _displayId && (_displayId == default || (Visibility is null && place.Size == _placement.Size)))
            place = CorrectPlacement(place, screen);
        (_placement, _displayId, _isMaximised, _isFullScreen) = (place, screen, false, false);
    }

    /// <summary>
    /// As it has come to a screen: some desktops open it a title bar lower than they were told, or on one that is too small for it. Where she let it go
    /// it stays, unless its title bar is out of reach.
    /// </summary>
    private SKRectI CorrectPlacement(SKRectI placement, SDL_DisplayID display)
    {
        var shift = placement.Location - _placement.Location;
        var isNear = _displayId == default && !_placement.IsEmpty && Math.Max(Math.Abs(shift.X), Math.Abs(shift.Y)) <= TitleBarHeight;
        var fit = FitToDisplay(isNear ? SKRectI.Create(_placement.Location, placement.Size) : placement, display);
        if (!isNear && fit.Size == placement.Size && fit.Top <= placement.Top)
            return placement;
        MoveWindow(fit);
        return fit;
    }

    /// <summary>Wholly on that screen, below its title bar. What is too large there gets the size of the first time.</summary>
    private SKRectI FitToDisplay(SKRectI placement, SDL_DisplayID display)
    {
        SDL_Rect usable;
        // One that was switched off may still be listed, with no room at all.
        if (!SDL_GetDisplayUsableBounds(display, &usable) || usable.w == 0)
            return placement;
        var room = new SKRectI(usable.x, usable.y + TitleBarHeight, usable.x + usable.w, usable.y + usable.h);
        var isTooLarge = placement.Width > room.Width || placement.Height > room.Height;
        var (width, height) = placement.IsEmpty || isTooLarge ? GetDefaultSize(display) : (placement.Width, placement.Height);
        if (!room.IntersectsWith(placement))
            placement.Location = new(room.MidX - width / 2, room.MidY - height / 2);
        return SKRectI.Create(
            Math.Max(room.Left, Math.Min(placement.Left, room.Right - width)),
            Math.Max(room.Top, Math.Min(placement.Top, room.Bottom - height)),
            width,
            height
        );
    }

    private static (int Width, int Height) GetDefaultSize(SDL_DisplayID display)
    {
        SDL_Rect usable;
        var height = SDL_GetDisplayUsableBounds(display, &usable) ? (int)(usable.h * 0.92f) : 900;
        return ((int)MathF.Round(height * Screen.Width / Screen.Height), height);
    }

    private void MoveWindow(SKRectI placement)
    {
        SDL_SetWindowSize(_window, placement.Width, placement.Height);
        SDL_SetWindowPosition(_window, placement.Left, placement.Top);
    }

    /// <summary>Her own place lies on the screen that it filled, so that it fills the same one next time.</summary>
    private void SavePlacement()
    {
        TrackPlacement(0);
        _placement = FitToDisplay(_placement, SDL_GetDisplayForWindow(_window));
        var text = string.Create(
            CultureInfo.InvariantCulture,
            $"{_placement.Left} {_placement.Top} {_placement.Width} {_placement.Height}{(_isMaximised ? " " + MaximisedWord : "")}{(_isFullScreen ? " " + FullScreenWord : "")}"
        );
        DataFiles.TryAndLogError("The position of the window cannot be saved", () => DataFiles.WriteText(PlacementFile, text));
    }

    private SKRectI ReadPlacement()
    {
        int x,
            y,
            width,
            height;
        SDL_GetWindowPosition(_window, &x, &y);
        SDL_GetWindowSize(_window, &width, &height);
        return SKRectI.Create(x, y, width, height);
    }
}
