/*
 * Redraws the damaged tiles in a TiledPicture, converts each into the window's surface through
 * Copy, and then has SDL show just the damaged areas. The surface is fetched for each frame, since
 * SDL replaces it when the window is resized.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Without OpenGL: draws in memory and hands the window what has changed.</summary>
internal sealed unsafe class CpuPresenter(SDL_Window* window) : IPresenter
{
    private readonly TiledPicture _picture = new();

    public bool Present(Action<SKCanvas> draw, Damage damage)
    {
        var target = SDL_GetWindowSurface(window);
        // The damage must match the surface's size, or Copy could write outside its memory; on a
        // mismatch nothing is drawn.
        if (target is null || new SKSizeI(target->w, target->h) != damage.Size)
            return false;
        _picture.Draw(draw, damage, tile => Copy(tile, target));

        var areas = damage
            .Areas()
            .ConvertAll(area => new SDL_Rect
            {
                x = area.Left,
                y = area.Top,
                w = area.Width,
                h = area.Height,
            });
        fixed (SDL_Rect* first = areas.ToArray())
            return SDL_UpdateWindowSurfaceRects(window, first, areas.Count);
    }

    public void Dispose() => _picture.Dispose();

    private void Copy(SKRectI tile, SDL_Surface* target)
    {
        var pixels = _picture.Pixels;
        // The target offset counts in the surface's own format: Top rows of pitch bytes, then Left
        // pixels.
        SDL_ConvertPixels(
            tile.Width,
            tile.Height,
            SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888,
            pixels.GetAddress(tile.Left, tile.Top),
            pixels.RowBytes,
            target->format,
            target->pixels + tile.Top * target->pitch + tile.Left * SDL_BYTESPERPIXEL(target->format),
            target->pitch
        );
    }
}
