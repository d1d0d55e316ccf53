using SkiaSharp;

namespace Workbench;

/// <summary>Saves screenshots at regular intervals side by side in one picture.</summary>
/// <param name="interval">The seconds between two screenshots.</param>
/// <param name="crop">The area to show in screen units from the top left; null for the whole screen.</param>
public sealed class ScreenshotStrip(string file, int count, float interval, Rect? crop = null)
{
    private const float MaxWidthPixels = 1900;

    private readonly Rect _capturedArea = crop ?? new Rect(Vector2.Zero, Screen.Size);
    private readonly List<SKImage> _pictures = [];

    // Counted down, because the game's time starts at 0 again after a restart.
    private double _secondsToNextPicture;

    public bool HasAllPictures => _pictures.Count == count;

    private int ColumnCount => Math.Min(count, (int)MathF.Ceiling(MathF.Sqrt(1.4f * count * _capturedArea.Height / _capturedArea.Width)));

    private float PictureScale => MathF.Min(0.7f, MaxWidthPixels / ColumnCount / _capturedArea.Width);

    public void OnFrame()
    {
        _secondsToNextPicture -= Time.RealDeltaSeconds;
        if (HasAllPictures || _secondsToNextPicture > 1e-4)
            return;
        _secondsToNextPicture += interval;
        _pictures.Add(Renderer.CaptureImage(PictureScale));
        if (HasAllPictures)
            SaveStrip();
    }

    private void SaveStrip()
    {
        var source = SKRect.Create(
            _capturedArea.Min.X * PictureScale,
            _capturedArea.Min.Y * PictureScale,
            _capturedArea.Width * PictureScale,
            _capturedArea.Height * PictureScale
        );
        const int Gap = 4;
        var columnWidth = (int)source.Width + Gap;
        var rowHeight = (int)source.Height + Gap;
        var rowCount = (count + ColumnCount - 1) / ColumnCount;
        using var surface = SKSurface.Create(new SKImageInfo(ColumnCount * columnWidth, rowCount * rowHeight));
        surface.Canvas.Clear(SKColors.White);
        for (var i = 0; i < count; i++)
        {
            var corner = new SKPoint(i % ColumnCount * columnWidth, i / ColumnCount * rowHeight);
            surface.Canvas.DrawImage(_pictures[i], source, SKRect.Create(corner, source.Size), SKSamplingOptions.Default);
        }
        using var strip = surface.Snapshot();
        HeadlessEngine.WriteFile(file, strip.EncodePng());
    }
}
