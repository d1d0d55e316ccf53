using SkiaSharp;

namespace Engine;

/// <summary>A picture in memory that is kept from frame to frame. What is drawn is recorded once and played into its tiles on all cores.</summary>
internal sealed class TiledPicture : IDisposable
{
    // Fewer tiles are done before other threads are awake.
    private const int TilesForOneThread = 40;

    private readonly SKPictureRecorder _recorder = new();

    /// <summary>Blue first, without alpha.</summary>
    public SKBitmap Pixels { get; private set; } = new();

    /// <param name="then">Runs for each tile that has been drawn, on any thread.</param>
    public void Draw(Action<SKCanvas> draw, Damage damage, Action<SKRectI>? then = null)
    {
        if (Pixels.Info.Size != damage.Size)
        {
            Pixels.Dispose();
            Pixels = new SKBitmap(damage.Size.Width, damage.Size.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        }
        draw(_recorder.BeginRecording(SKRect.Create(damage.Size), useRTree: true));
        using var frame = _recorder.EndRecording();

        var tiles = damage.Tiles();
        if (tiles.Count <= TilesForOneThread)
            tiles.ForEach(Play);
        else
            Parallel.ForEach(tiles, Play);

        void Play(SKRectI tile)
        {
            using var canvas = new SKCanvas(Pixels);
            canvas.ClipRect(tile);
            canvas.DrawPicture(frame);
            then?.Invoke(tile);
        }
    }

    /// <summary>Gives the memory back; the next picture has to be drawn whole.</summary>
    public void Forget()
    {
        if (Pixels.Info.IsEmpty)
            return;
        Pixels.Dispose();
        Pixels = new();
    }

    public void Dispose()
    {
        Pixels.Dispose();
        _recorder.Dispose();
    }
}
