using System.Globalization;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

// The window comes back as the player left it: its size, its place, and whether it filled the screen.
public sealed unsafe partial class GameWindow
{
    private const string PlaceFile = "window";
    private const string Maximised = "maximised",
        FullScreen = "full";
    private const ulong SettledMs = 500;

    private SKRectI _place,
        _seenPlace;
    private ulong _seenPlaceAt;
    private SDL_DisplayID _screen;
    private bool _isMaximised,
        _isFullScreen;

    private int TitleBar
    {
        get
        {
            int height;
            return SDL_GetWindowBordersSize(_window, &height, null, null, null) ? height : 0;
        }
    }

    /// <summary>Before it is first shown.</summary>
    private void ReturnToPlace()
    {
        string[] words = [];
        DataFiles.Try("The window's place cannot be read", () => words = (DataFiles.ReadText(PlaceFile) ?? "").Split(' '));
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
            PutAt(_place = Fit(SKRectI.Create(x, y, width, height), SDL_GetDisplayForRect(&kept)));
        }
        (_isMaximised, _isFullScreen) = (words.Contains(Maximised), words.Contains(FullScreen));
        if (_isMaximised)
            State.Maximise();
        if (_isFullScreen)
            State.FillScreen();
    }

    /// <summary>A window that is just being maximised has its new size before it says so: what counts is where it came to rest.</summary>
    private void FollowPlace(ulong settledMs = SettledMs)
    {
        if (State.IsMinimised)
            return;
        if (State.IsMaximised || State.IsFullScreen)
        {
            // In full screen it may not say that it is maximised, too.
            (_isMaximised, _isFullScreen, _seenPlace) = (_isMaximised || State.IsMaximised, State.IsFullScreen, default);
            return;
        }
        var (place, screen) = (ReadPlace(), SDL_GetDisplayForWindow(_window));
        var isHeld = screen != _screen && SDL_GetGlobalMouseState(null, null) != 0;
        if (!_isOpen || isHeld || place != _seenPlace)
            (_seenPlace, _seenPlaceAt) = (place, SDL_GetTicks());
        if (SDL_GetTicks() - _seenPlaceAt < settledMs)
            return;
        // Wayland names the screen that she touched last, be it with a corner: there only her opening counts.
        if (screen != _screen && (_screen == default || (Visibility is null && place.Size == _place.Size)))
            place = PutRight(place, screen);
        (_place, _screen, _isMaximised, _isFullScreen) = (place, screen, false, false);
    }

    /// <summary>
    /// As it has come to a screen: some desktops open it a title bar lower than they were told, or on one that is too small for it. Where she let it go
    /// it stays, unless its title bar is out of reach.
    /// </summary>
    private SKRectI PutRight(SKRectI place, SDL_DisplayID screen)
    {
        var shift = place.Location - _place.Location;
        var isNear = _screen == default && !_place.IsEmpty && Math.Max(Math.Abs(shift.X), Math.Abs(shift.Y)) <= TitleBar;
        var fit = Fit(isNear ? SKRectI.Create(_place.Location, place.Size) : place, screen);
        if (!isNear && fit.Size == place.Size && fit.Top <= place.Top)
            return place;
        PutAt(fit);
        return fit;
    }

    /// <summary>Wholly on that screen, below its title bar. What is too large there gets the size of the first time.</summary>
    private SKRectI Fit(SKRectI place, SDL_DisplayID screen)
    {
        SDL_Rect usable;
        // One that was switched off may still be listed, with no room at all.
        if (!SDL_GetDisplayUsableBounds(screen, &usable) || usable.w == 0)
            return place;
        var room = new SKRectI(usable.x, usable.y + TitleBar, usable.x + usable.w, usable.y + usable.h);
        var isTooLarge = place.Width > room.Width || place.Height > room.Height;
        var (width, height) = place.IsEmpty || isTooLarge ? FirstSize(screen) : (place.Width, place.Height);
        if (!room.IntersectsWith(place))
            place.Location = new(room.MidX - width / 2, room.MidY - height / 2);
        return SKRectI.Create(
            Math.Max(room.Left, Math.Min(place.Left, room.Right - width)),
            Math.Max(room.Top, Math.Min(place.Top, room.Bottom - height)),
            width,
            height
        );
    }

    private static (int Width, int Height) FirstSize(SDL_DisplayID screen)
    {
        SDL_Rect usable;
        var height = SDL_GetDisplayUsableBounds(screen, &usable) ? (int)(usable.h * 0.92f) : 900;
        return ((int)MathF.Round(height * Screen.Width / Screen.Height), height);
    }

    private void PutAt(SKRectI place)
    {
        SDL_SetWindowSize(_window, place.Width, place.Height);
        SDL_SetWindowPosition(_window, place.Left, place.Top);
    }

    /// <summary>Her own place lies on the screen that it filled, so that it fills the same one next time.</summary>
    private void KeepPlace()
    {
        FollowPlace(0);
        _place = Fit(_place, SDL_GetDisplayForWindow(_window));
        var text = string.Create(
            CultureInfo.InvariantCulture,
            $"{_place.Left} {_place.Top} {_place.Width} {_place.Height}{(_isMaximised ? " " + Maximised : "")}{(_isFullScreen ? " " + FullScreen : "")}"
        );
        DataFiles.Try("The window's place cannot be written", () => DataFiles.WriteText(PlaceFile, text));
    }

    private SKRectI ReadPlace()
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
