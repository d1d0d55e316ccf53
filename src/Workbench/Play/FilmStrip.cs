using SkiaSharp;

namespace Workbench;

/// <summary>Pictures taken at even intervals while the play goes on, laid side by side: motion can be looked at.</summary>
/// <param name="file">Where the strip is written.</param>
/// <param name="count">How many pictures.</param>
/// <param name="interval">Seconds between them.</param>
/// <param name="crop">In screen units from the top left.</param>
public sealed class FilmStrip(string file, int count, float interval, Rect? crop = null)
{
    private const float MaxWidth = 1900;

    private readonly Rect _crop = crop ?? new Rect(Vector2.Zero, Screen.Size);
    private readonly List<SKImage> _pictures = [];

    // The game's own time begins anew with each restart.
    private double _secondsToNextPicture;

    public bool IsComplete => _pictures.Count == count;

    private int ColumnCount => Math.Min(count, (int)MathF.Ceiling(MathF.Sqrt(1.4f * count * _crop.Height / _crop.Width)));

    private float Scale => MathF.Min(0.7f, MaxWidth / ColumnCount / _crop.Width);

    public void OnFrame()
    {
        _secondsToNextPicture -= Time.RealDeltaSeconds;
        if (IsComplete || _secondsToNextPicture > 1e-4)
            return;
        _secondsToNextPicture += interval;
        _pictures.Add(Renderer.CaptureImage(Scale));
        if (IsComplete)
            SaveStrip();
    }

    private void SaveStrip()
    {
        var source = SKRect.Create(_crop.Min.X * Scale, _crop.Min.Y * Scale, _crop.Width * Scale, _crop.Height * Scale);
        var columnWidth = (int)source.Width + 4;
        var rowHeight = (int)source.Height + 4;
        var rowCount = (count + ColumnCount - 1) / ColumnCount;
        using var surface = SKSurface.Create(new SKImageInfo(ColumnCount * columnWidth, rowCount * rowHeight));
        surface.Canvas.Clear(SKColors.White);
        for (var i = 0; i < count; i++)
        {
            var corner = new SKPoint(i % ColumnCount * columnWidth, i / ColumnCount * rowHeight);
            surface.Canvas.DrawImage(_pictures[i], source, SKRect.Create(corner, source.Size), SKSamplingOptions.Default);
        }
        using var strip = surface.Snapshot();
        HeadlessEngine.SaveFile(file, strip.EncodePng());
    }
}
