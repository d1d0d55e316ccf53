using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Draws in memory without OpenGL, and copies the changed areas to the window.</summary>
internal sealed unsafe class SoftwareFramePresenter(SDL_Window* window) : IFramePresenter
{
    public InMemoryPicture InMemoryPicture { get; } = new();

    public bool TryDrawAndShow(Action<SKCanvas> draw, ScreenTilesToRedraw tilesToRedraw)
    {
        var target = SDL_GetWindowSurface(window);
        if (target is null || new SKSizeI(target->w, target->h) != tilesToRedraw.PictureSize)
        {
            // The window's old surface is released, so that the next frame gets a new one. On Wayland, a window that opens maximized would
            // otherwise keep its small surface forever.
            SDL_DestroyWindowSurface(window);
            return false;
        }
        InMemoryPicture.RedrawMarkedTiles(draw, tilesToRedraw, tile => CopyTile(InMemoryPicture.Pixels, tile, target));

        var areas = tilesToRedraw
            .GetAreasToRedraw()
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

    public bool TrySetDisplayRefreshesPerFrame(int refreshes) => false;

    public void Dispose() => InMemoryPicture.Dispose();

    /// <summary>Copies a tile to the same position in a window, which may use another pixel format.</summary>
    internal static void CopyTile(SKBitmap pixels, SKRectI tile, SDL_Surface* target)
    {
        var bytesPerPixel = SDL_BYTESPERPIXEL(target->format);
        var from = pixels.GetAddress(tile.Left, tile.Top);
        var to = target->pixels + tile.Top * target->pitch + tile.Left * bytesPerPixel;
        const SDL_PixelFormat SourceFormat = SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888;
        if (target->format != SourceFormat)
        {
            SDL_ConvertPixels(tile.Width, tile.Height, SourceFormat, from, pixels.RowBytes, target->format, to, target->pitch);
            return;
        }
        var tileRowBytes = bytesPerPixel * tile.Width;
        // The rows are copied without SDL, because for two equal formats, SDL would copy whole rows, including the pixels beside the tile.
        for (var y = 0; y < tile.Height; y++)
            Buffer.MemoryCopy((byte*)from + y * pixels.RowBytes, (byte*)to + y * target->pitch, tileRowBytes, tileRowBytes);
    }
}
