using SkiaSharp;

namespace Engine;

public sealed partial class Sprite
{
    private const float LongestSide = 3000,
        ManyPixels = 400_000;

    private static readonly SKSamplingOptions Near = new(SKFilterMode.Linear),
        Far = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    private static int _timesRefined;

    private SKImage? _image,
        _checked;
    private Lazy<SKImage>? _coming;
    private SKRectI _opaque;
    private float _pixelsPerPoint,
        _shadow;
    private readonly bool _cropped;
    private readonly Lock _making = new();

    // Just now, on another thread.
    private volatile bool _isRefined;

    // Light without edges, which looks the same from fewer pixels.
    private bool _isSoft;
    private SKRect? _ink;

    /// <summary>How often any picture has been made anew because it was needed finer.</summary>
    internal static int TimesRefined => _timesRefined;

    /// <summary>What the pixels cover, in points. Never empty, though a part of a figure may draw nothing.</summary>
    internal SKRect Frame
    {
        get
        {
            if (!_cropped)
                return SKRect.Create(Points.X, Points.Y);
            lock (_svg!)
                return _ink ??= Drawing.CullRect is { IsEmpty: false } ink ? ink : SKRect.Create(1, 1);
        }
    }

    /// <summary>Finer pixels are made only when clearly too few are there, and then with some to spare: a thing that grows is not drawn anew in each frame.</summary>
    internal SKImage Image(float pixelsPerPoint, float atLeast = 0)
    {
        _lastUsed = Time.RealNow;
        if (_isSoft && atLeast > 0)
            pixelsPerPoint = MathF.Min(pixelsPerPoint, atLeast);
        if (IsFineEnough(pixelsPerPoint))
            return _image!;
        if (_image is { } coarse && MayWait(pixelsPerPoint))
        {
            RefineAside(pixelsPerPoint, atLeast);
            return coarse;
        }
        lock (_making)
            if (!IsFineEnough(pixelsPerPoint))
                MakePixels(pixelsPerPoint, atLeast);
        MakeRoom();
        return _image!;
    }

    /// <summary>Whoever zooms in on a room would rather see it soft for a moment than standing still.</summary>
    private bool MayWait(float pixelsPerPoint) =>
        PixelPreloader.IsOpen && GameThread.IsCurrent && Frame.Width * Frame.Height * pixelsPerPoint * pixelsPerPoint > ManyPixels;

    private void RefineAside(float pixelsPerPoint, float atLeast)
    {
        if (_isRefined)
            return;
        _isRefined = true;
        MakeAside([(this, Refine)]);

        void Refine()
        {
            lock (_making)
                MakePixels(pixelsPerPoint, atLeast);
            _isRefined = false;
        }
    }

    private bool IsFineEnough(float pixelsPerPoint) => _image is not null && (_svg is null || pixelsPerPoint <= _pixelsPerPoint * 1.1f);

    private void MakePixels(float pixelsPerPoint, float atLeast)
    {
        if (_coming is { } coming)
        {
            (_image, _coming) = (coming.Value, null);
            return;
        }
        if (_image is not null)
            Interlocked.Increment(ref _timesRefined);
        var frame = Frame;
        var wanted = MathF.Max(pixelsPerPoint * (_image is null ? 1 : 1.3f), atLeast);
        var scale = MathF.Min(wanted, LongestSide / MathF.Max(frame.Width, frame.Height));

        var size = new SKImageInfo(
            Math.Max(1, (int)MathF.Ceiling(frame.Width * scale)),
            Math.Max(1, (int)MathF.Ceiling(frame.Height * scale))
        );
        using var surface = SKSurface.Create(size);
        surface.Canvas.Scale(size.Width / frame.Width, size.Height / frame.Height);
        surface.Canvas.Translate(-frame.Left, -frame.Top);
        using var shadow =
            _shadow > 0
                ? SKImageFilter.CreateDropShadow(0, _shadow, _shadow * 0.6f, _shadow * 0.6f, new SKColor(0x5C, 0x24, 0x30, 0x55))
                : null;
        using var paint = shadow is null ? null : new SKPaint { ImageFilter = shadow };
        surface.Canvas.DrawPicture(Drawing, paint);
        // Whoever finds the number finds the picture, too.
        _image = surface.Snapshot();
        _pixelsPerPoint = wanted;
        Count();
    }

    /// <summary>A large part around the middle, without a pixel through which anything could be seen.</summary>
    internal SKRectI OpaquePart(SKImage image)
    {
        if (_checked != image)
        {
            using var pixels = image.PeekPixels();
            (_checked, _opaque) = (image, FindOpaque(pixels));
        }
        return _opaque;
    }

    private static SKRectI FindOpaque(SKPixmap pixels)
    {
        const uint LastClear = 0xFEFFFFFF;
        var (best, area) = (SKRectI.Empty, RunIn(pixels.Height / 2));
        while (area.Width > 0)
        {
            if (area.Width * area.Height > best.Width * best.Height)
                best = area;
            // Of the next rows above and below, the one that leaves more is taken in.
            var (above, below) = (With(area.Top - 1), With(area.Bottom));
            area = above.Width > below.Width ? above : below;
        }
        return best;

        SKRectI With(int y)
        {
            if (y < 0 || y >= pixels.Height)
                return SKRectI.Empty;
            var run = RunIn(y);
            var (left, right) = (Math.Max(area.Left, run.Left), Math.Min(area.Right, run.Right));
            return new SKRectI(left, Math.Min(area.Top, y), right, Math.Max(area.Bottom, y + 1));
        }
        SKRectI RunIn(int y)
        {
            var row = pixels.GetPixelSpan<uint>(0, y)[..pixels.Width];
            var middle = row.Length / 2;
            var toRight = row[middle..].IndexOfAnyInRange(0u, LastClear);
            return new SKRectI(
                row[..middle].LastIndexOfAnyInRange(0u, LastClear) + 1,
                y,
                toRight < 0 ? row.Length : middle + toRight,
                y + 1
            );
        }
    }

    /// <summary>As fine as it is needed now, and as it will be once a popup that grows has its size: pixels are not made for each step of the way.</summary>
    internal SKImage ImageFor(SKRect area, in DrawState state)
    {
        var (needed, atRest) = (PixelsPerPoint(area, state.PixelsPerUnit), PixelsPerPoint(area, state.PixelsPerScreenUnit));
        var asDrawn = state.PixelsPerScreenUnit * Screen.UnitsPerPoint;
        return Image(
            needed,
            _cropped ? 1.25f * MathF.Max(needed, atRest)
                : _isSoft ? asDrawn
                : MathF.Max(asDrawn, atRest)
        );
    }

    internal void Draw(SKCanvas canvas, SKRect area, in DrawState state, SKPaint paint)
    {
        var image = ImageFor(area, state);
        canvas.DrawImage(image, area, SamplingFor(image.Width, PixelsPerPoint(area, state.PixelsPerUnit) * Frame.Width), paint);
    }

    private float PixelsPerPoint(SKRect area, float pixelsPerUnit)
    {
        var frame = Frame;
        return pixelsPerUnit * MathF.Max(area.Width / frame.Width, area.Height / frame.Height);
    }

    internal static SKSamplingOptions SamplingFor(float pixels, float shownPixels) => pixels > 2 * shownPixels ? Far : Near;
}
