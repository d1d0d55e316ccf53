using System.Globalization;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

// The window comes back as the player left it: its size, its place, and whether it filled the screen.
public sealed unsafe partial class GameWindow
{
    private const string PlaceFile = "window";
    private const string Maximised = "maximised";
    private const ulong SettledMs = 500;

    private SKRectI _place,
        _seenPlace;
    private ulong _seenPlaceAt;

    /// <summary>Before it is first shown. On a screen that has gone, or has become too small, it opens as if for the first time.</summary>
    private void ReturnToPlace()
    {
        string[] words = [];
        DataFiles.Try("The window's place cannot be read", () => words = (DataFiles.ReadText(PlaceFile) ?? "").Split(' '));
        var numbers = words.Take(4).Select(word => int.TryParse(word, CultureInfo.InvariantCulture, out var number) ? number : 0).ToList();
        if (numbers is not [var x, var y, > 0 and var width, > 0 and var height])
            return;
        var place = SKRectI.Create(x, y, width, height);
        var rect = new SDL_Rect
        {
            x = x,
            y = y,
            w = width,
            h = height,
        };
        SDL_Rect screen;
        if (
            !SDL_GetDisplayUsableBounds(SDL_GetDisplayForRect(&rect), &screen)
            || !SKRectI.Create(screen.x, screen.y, screen.w, screen.h).Contains(place)
        )
            return;
        SDL_SetWindowSize(_window, width, height);
        SDL_SetWindowPosition(_window, x, y);
        _place = place;
        if (words is [_, _, _, _, Maximised])
            State.Maximise();
    }

    /// <summary>A window that is just being maximised has its new size before it says so: what counts is where it came to rest.</summary>
    private void FollowPlace()
    {
        if (State.IsMaximised || State.IsMinimised)
            return;
        if (ReadPlace() is var place && place != _seenPlace)
            (_seenPlace, _seenPlaceAt) = (place, SDL_GetTicks());
        else if (SDL_GetTicks() - _seenPlaceAt >= SettledMs)
            _place = place;
    }

    private void KeepPlace()
    {
        if (!State.IsMaximised && !State.IsMinimised)
            _place = ReadPlace();
        var text = string.Create(
            CultureInfo.InvariantCulture,
            $"{_place.Left} {_place.Top} {_place.Width} {_place.Height}{(State.IsMaximised ? " " + Maximised : "")}"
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
