using System.Globalization;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>The place and size of the window on the desktop. They are saved when the game closes, and restored at its next start.</summary>
/// <param name="isDisplayReliable">
/// False on Wayland, where a window that merely touches another display is reported as being on that display.
/// </param>
internal sealed unsafe class WindowPlacement(SDL_Window* window, WindowState windowState, bool isDisplayReliable)
{
    private const string PlacementFile = "window";
    private const string MaximizedKeywordInPlacementFile = "maximised",
        FullScreenKeywordInPlacementFile = "full";

    private SKRectI _rememberedPlacement,
        _placementAtLastCheck;
    private ulong _placementChangedAtMs;
    private SDL_DisplayID _placementDisplayId;
    private bool _isMaximized,
        _isFullScreen,
        _hasShownWindow;

    private int TitleBarHeight
    {
        get
        {
            int height;
            return SDL_GetWindowBordersSize(window, &height, null, null, null) ? height : 0;
        }
    }

    /// <summary>Restores the last placement before the window is first shown.</summary>
    public void Restore()
    {
        var text = "";
        PlayerDataFiles.TryFileActionOrLogError("The position of the window cannot be read", () =>
            text = PlayerDataFiles.ReadText(PlacementFile) ?? ""
        );
        var words = text.Split(' ');
        RestorePositionAndSize(words);
        _isMaximized = words.Contains(MaximizedKeywordInPlacementFile);
        _isFullScreen = words.Contains(FullScreenKeywordInPlacementFile);
        if (_isMaximized)
            windowState.Maximize();
        if (_isFullScreen)
            windowState.EnterFullScreen();
    }

    /// <summary>Shows the window if it is still hidden.</summary>
    public void ShowWindow()
    {
        if (_hasShownWindow)
            return;
        // The position is set again, because SDL may have lost it.
        if (!_rememberedPlacement.IsEmpty)
            SDL_SetWindowPosition(window, _rememberedPlacement.Left, _rememberedPlacement.Top);
        _hasShownWindow = SDL_ShowWindow(window);
    }

    private void RestorePositionAndSize(string[] savedValues)
    {
        var numbers = savedValues
            .Take(4)
            .Select(word => int.TryParse(word, CultureInfo.InvariantCulture, out var number) ? number : 0)
            .ToList();
        if (numbers is not [var x, var y, var width, var height] || width <= 0 || height <= 0)
            return;
        var savedArea = new SDL_Rect
        {
            x = x,
            y = y,
            w = width,
            h = height,
        };
        _rememberedPlacement = FitToDisplay(SKRectI.Create(x, y, width, height), SDL_GetDisplayForRect(&savedArea));
        MoveWindow(_rememberedPlacement);
    }

    /// <summary>
    /// Stores the placement in memory once it has not changed for this time. It waits because a window that is being maximized gets its new
    /// size before it reports that it is maximized.
    /// </summary>
    public void RememberIfStable(ulong minStableMs)
    {
        if (windowState.IsMinimized)
            return;
        if (windowState.IsMaximized || windowState.IsFullScreen)
        {
            RememberMaximizedOrFullScreen();
            return;
        }
        var placement = ReadPlacement();
        var display = SDL_GetDisplayForWindow(window);
        var hasNewDisplay = display != _placementDisplayId;
        var stableMs = UpdateMsSincePlacementChange(placement, hasNewDisplay);
        if (stableMs < minStableMs)
            return;
        if (hasNewDisplay && CanCorrectPlacementOnNewDisplay(placement))
            placement = MoveWindowIfMisplaced(placement, display);
        _rememberedPlacement = placement;
        _placementDisplayId = display;
        _isMaximized = false;
        _isFullScreen = false;
    }

    private bool CanCorrectPlacementOnNewDisplay(SKRectI placement)
    {
        var isFirstPlacement = _placementDisplayId == default;
        var wasMovedToDisplay = isDisplayReliable && placement.Size == _rememberedPlacement.Size;
        return isFirstPlacement || wasMovedToDisplay;
    }

    private void RememberMaximizedOrFullScreen()
    {
        // A full-screen window may not report that it is also maximized, so the earlier value is kept.
        if (windowState.IsMaximized)
            _isMaximized = true;
        _isFullScreen = windowState.IsFullScreen;
        _placementAtLastCheck = default;
    }

    /// <summary>Returns for how many milliseconds the placement has not changed.</summary>
    private ulong UpdateMsSincePlacementChange(SKRectI placement, bool hasNewDisplay)
    {
        var isBeingDragged = hasNewDisplay && SDL_GetGlobalMouseState(null, null) != 0;
        var isStillChanging = !_hasShownWindow || isBeingDragged || placement != _placementAtLastCheck;
        if (isStillChanging)
        {
            _placementAtLastCheck = placement;
            _placementChangedAtMs = SDL_GetTicks();
        }
        return SDL_GetTicks() - _placementChangedAtMs;
    }

    /// <summary>
    /// Corrects the placement of a window that has appeared on another display, and returns where the window is then. Some desktops open it
    /// too low or on a display that is too small. If the player has moved the window, it is only corrected if its title bar is out of
    /// reach.
    /// </summary>
    private SKRectI MoveWindowIfMisplaced(SKRectI placement, SDL_DisplayID display)
    {
        if (WasShiftedByDesktop(placement))
        {
            var unshiftedPlacement = FitToDisplay(SKRectI.Create(_rememberedPlacement.Location, placement.Size), display);
            MoveWindow(unshiftedPlacement);
            return unshiftedPlacement;
        }
        var fittedPlacement = FitToDisplay(placement, display);
        var isTooLarge = fittedPlacement.Size != placement.Size;
        var isTitleBarAboveDisplay = placement.Top < fittedPlacement.Top;
        if (!isTooLarge && !isTitleBarAboveDisplay)
            return placement;
        MoveWindow(fittedPlacement);
        return fittedPlacement;
    }

    private bool WasShiftedByDesktop(SKRectI placement)
    {
        var wasJustOpenedAtSavedPlace = _placementDisplayId == default && !_rememberedPlacement.IsEmpty;
        var shift = placement.Location - _rememberedPlacement.Location;
        return wasJustOpenedAtSavedPlace && Math.Abs(shift.X) <= TitleBarHeight && Math.Abs(shift.Y) <= TitleBarHeight;
    }

    /// <summary>
    /// Returns a placement that lies completely on a display, below the title bar. A window that is too large gets its default size.
    /// </summary>
    private SKRectI FitToDisplay(SKRectI placement, SDL_DisplayID display)
    {
        SDL_Rect usable;
        // A display that was switched off may still be listed with an empty area.
        if (!SDL_GetDisplayUsableBounds(display, &usable) || usable.w == 0)
            return placement;
        var room = new SKRectI(usable.x, usable.y + TitleBarHeight, usable.x + usable.w, usable.y + usable.h);
        var isTooLarge = placement.Width > room.Width || placement.Height > room.Height;
        var (width, height) = placement.IsEmpty || isTooLarge ? GetDefaultSize(display) : (placement.Width, placement.Height);
        var centered = new SKPointI(room.MidX - width / 2, room.MidY - height / 2);
        var wantedLocation = room.IntersectsWith(placement) ? placement.Location : centered;
        return SKRectI.Create(
            Math.Max(room.Left, Math.Min(wantedLocation.X, room.Right - width)),
            Math.Max(room.Top, Math.Min(wantedLocation.Y, room.Bottom - height)),
            width,
            height
        );
    }

    public static (int Width, int Height) GetDefaultSize(SDL_DisplayID display)
    {
        SDL_Rect usable;
        var height = SDL_GetDisplayUsableBounds(display, &usable) ? (int)(usable.h * 0.92f) : 900;
        return ((int)MathF.Round(height * Screen.Width / Screen.Height), height);
    }

    private void MoveWindow(SKRectI placement)
    {
        SDL_SetWindowSize(window, placement.Width, placement.Height);
        SDL_SetWindowPosition(window, placement.Left, placement.Top);
    }

    /// <summary>Saves the placement. If the window fills a display, its normal position is moved to this display.</summary>
    public void Save()
    {
        RememberIfStable(minStableMs: 0);
        _rememberedPlacement = FitToDisplay(_rememberedPlacement, SDL_GetDisplayForWindow(window));
        var text = string.Create(
            CultureInfo.InvariantCulture,
            $"{_rememberedPlacement.Left} {_rememberedPlacement.Top} {_rememberedPlacement.Width} {_rememberedPlacement.Height}"
        );
        if (_isMaximized)
            text += " " + MaximizedKeywordInPlacementFile;
        if (_isFullScreen)
            text += " " + FullScreenKeywordInPlacementFile;
        PlayerDataFiles.TryFileActionOrLogError("The position of the window cannot be saved", () =>
            PlayerDataFiles.WriteText(PlacementFile, text)
        );
    }

    private SKRectI ReadPlacement()
    {
        int x,
            y,
            width,
            height;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_GetWindowSize(window, &width, &height);
        return SKRectI.Create(x, y, width, height);
    }
}
