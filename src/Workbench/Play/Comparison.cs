using SkiaSharp;

namespace Workbench;

/// <summary>
/// Draws a play both ways, as it goes on: only where something changed and can be seen, as a window does, and whole. The pictures must not
/// differ in a single pixel; where they do, a visual has changed without a word of it in its look, reaches further than it says, or hides less.
/// </summary>
public sealed class Comparison : IDisposable
{
    public const int FramesBetween = 8;

    private static readonly SKSizeI Size = new(435, 942);

    private readonly TiledPicture _kept = new(),
        _whole = new();
    private readonly IncrementalRenderer _stage;
    private readonly HeadlessEngine _bench;
    private int _frame;

    public Comparison(HeadlessEngine bench)
    {
        (_bench, _stage) = (bench, new IncrementalRenderer { Shown = _kept });
        bench.AfterFrame += OnFrame;
    }

    public int Compared { get; private set; }

    /// <summary>What a window shows now.</summary>
    public SKBitmap Shown => _kept.Pixels;

    public void Dispose()
    {
        _bench.AfterFrame -= OnFrame;
        _kept.Dispose();
        _whole.Dispose();
    }

    private void OnFrame()
    {
        _stage.LayOut(Size, SKRect.Create(Size));
        if (_stage.Damage.Any)
            _kept.Draw(canvas => _stage.Draw(canvas), _stage.Damage);
        if (++_frame % FramesBetween == 0)
            Compare();
        _stage.Damage.Clear();
    }

    private void Compare()
    {
        _stage.Damage.AddAll();
        _whole.Draw(canvas => _stage.Draw(canvas, evenHidden: true), _stage.Damage);
        Compared++;
        var kept = _kept.Pixels.GetPixelSpan();
        var same = kept.CommonPrefixLength(_whole.Pixels.GetPixelSpan());
        if (same == kept.Length)
            return;
        var (x, y) = (same / 4 % Size.Width, same / 4 / Size.Width);
        var there = string.Join(", ", _stage.At(x, y).Select(visual => $"{visual.GetType().Name} {visual.Node}"));
        throw new PlayException($"The kept picture is out of date at {x},{y} of {Size.Width} x {Size.Height}, where there are: {there}");
    }
}
