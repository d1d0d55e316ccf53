using SkiaSharp;

namespace Engine;

/// <summary>
/// A picture in memory that is kept between frames. Drawing commands are recorded once and then played into the tiles on all cores.
/// </summary>
internal sealed class InMemoryPicture : IDisposable
{
    // Up to this number of tiles, one thread is faster than several.
    private const int MaxTilesDrawnOnOneThread = 40;

    private readonly SKPictureRecorder _recorder = new();

    /// <summary>The color channels are in the order blue, green, red, alpha. All pixels are opaque.</summary>
    public SKBitmap Pixels { get; private set; } = new();

    /// <param name="onTileDrawn">Called for each tile that has been drawn, on any thread.</param>
    public void RedrawMarkedTiles(Action<SKCanvas> draw, ScreenTilesToRedraw tilesToRedraw, Action<SKRectI>? onTileDrawn = null)
    {
        Resize(tilesToRedraw.PictureSize);
        draw(_recorder.BeginRecording(SKRect.Create(tilesToRedraw.PictureSize), useRTree: true));
        using var recording = _recorder.EndRecording();

        var tiles = tilesToRedraw.GetTilesToRedraw();
        if (tiles.Count <= MaxTilesDrawnOnOneThread)
            tiles.ForEach(DrawTile);
        else
            Parallel.ForEach(tiles, DrawTile);

        void DrawTile(SKRectI tile)
        {
            using var canvas = new SKCanvas(Pixels);
            canvas.ClipRect(tile);
            canvas.DrawPicture(recording);
            onTileDrawn?.Invoke(tile);
        }
    }

    public void CopyFrom(InMemoryPicture other)
    {
        Resize(other.Pixels.Info.Size);
        other.Pixels.GetPixelSpan().CopyTo(Pixels.GetPixelSpan());
    }

    public void Dispose()
    {
        Pixels.Dispose();
        _recorder.Dispose();
    }

    private void Resize(SKSizeI size)
    {
        if (Pixels.Info.Size == size)
            return;
        Pixels.Dispose();
        Pixels = new SKBitmap(size.Width, size.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
    }
}
