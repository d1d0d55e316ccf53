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
    private bool _isMaximised,
        _isFullScreen,
        _isInReach;

    private bool HasOwnSize => !State.IsMinimised && !State.IsMaximised && !State.IsFullScreen;

    /// <summary>Before it is first shown. On a screen that has gone, or has become too small, it has the size of the first time.</summary>
    private void ReturnToPlace()
    {
        string[] words = [];
        DataFiles.Try("The window's place cannot be read", () => words = (DataFiles.ReadText(PlaceFile) ?? "").Split(' '));
        var numbers = words.Take(4).Select(word => int.TryParse(word, CultureInfo.InvariantCulture, out var number) ? number : 0).ToList();
        if (numbers is [var x, var y, > 0 and var width, > 0 and var height] && IsOnScreen(x, y, width, height))
        {
            SDL_SetWindowSize(_window, width, height);
            SDL_SetWindowPosition(_window, x, y);
            _place = SKRectI.Create(x, y, width, height);
        }
        (_isMaximised, _isFullScreen) = (words.Contains(Maximised), words.Contains(FullScreen));
        if (_isMaximised)
            State.Maximise();
        if (_isFullScreen)
            State.FillScreen();
    }

    private static bool IsOnScreen(int x, int y, int width, int height)
    {
        var place = new SDL_Rect
        {
            x = x,
            y = y,
            w = width,
            h = height,
        };
        SDL_Rect screen;
        return SDL_GetDisplayUsableBounds(SDL_GetDisplayForRect(&place), &screen)
            && SKRectI.Create(screen.x, screen.y, screen.w, screen.h).Contains(SKRectI.Create(x, y, width, height));
    }

    /// <summary>A window that is just being maximised has its new size before it says so: what counts is where it came to rest.</summary>
    private void FollowPlace()
    {
        FollowState();
        if (!_isOpen || !HasOwnSize)
            (_seenPlace, _isInReach) = (default, false);
        else if (ReadPlace() is var place && place != _seenPlace)
            (_seenPlace, _seenPlaceAt) = (place, SDL_GetTicks());
        else if (SDL_GetTicks() - _seenPlaceAt >= SettledMs)
        {
            _place = place;
            if (!_isInReach)
                BringIntoReach(place);
            _isInReach = true;
        }
    }

    /// <summary>A place says nothing of the title bar above it, and without that nobody can move or close the window.</summary>
    private void BringIntoReach(SKRectI place)
    {
        int titleBar;
        SDL_Rect screen;
        if (
            SDL_GetWindowBordersSize(_window, &titleBar, null, null, null)
            && SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(_window), &screen)
            && place.Top < screen.y + titleBar
        )
            SDL_SetWindowPosition(_window, place.Left, screen.y + titleBar);
    }

    private void KeepPlace()
    {
        FollowState();
        if (HasOwnSize)
            _place = ReadPlace();
        var text = string.Create(
            CultureInfo.InvariantCulture,
            $"{_place.Left} {_place.Top} {_place.Width} {_place.Height}{(_isMaximised ? " " + Maximised : "")}{(_isFullScreen ? " " + FullScreen : "")}"
        );
        DataFiles.Try("The window's place cannot be written", () => DataFiles.WriteText(PlaceFile, text));
    }

    /// <summary>From full screen she may go back to a maximised window, and from a minimised one to either.</summary>
    private void FollowState()
    {
        if (State.IsMinimised)
            return;
        _isFullScreen = State.IsFullScreen;
        if (!_isFullScreen)
            _isMaximised = State.IsMaximised;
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
