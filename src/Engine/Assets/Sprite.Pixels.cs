using SkiaSharp;

namespace Engine;

public sealed partial class Sprite
{
    private const float MaxPixelsPerSide = 3000,
        MinPixelsForBackgroundJob = 400_000;

    private static readonly SKSamplingOptions LinearSampling = new(SKFilterMode.Linear),
        MipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    private static int _refinementCount;

    private SKImage? _image,
        _opaqueAreaImage;
    private Lazy<SKImage>? _pendingImage;
    private SKRectI _opaqueArea;
    private float _pixelsPerPoint,
        _shadowSize;
    private readonly bool _isCropped;
    private readonly Lock _pixelLock = new();

    // Just now, on another thread.
    private volatile bool _isBeingRefined;

    // Light without edges, which looks the same from fewer pixels.
    private bool _isBlurry;
    private SKRect? _croppedArea;

    /// <summary>How often any picture has been made anew because it was needed finer.</summary>
    internal static int RefinementCount => _refinementCount;

    /// <summary>What the pixels cover, in points. Never empty, though a part of a figure may draw nothing.</summary>
    internal SKRect DrawnArea
    {
        get
        {
            if (!_isCropped)
                return SKRect.Create(SizeInPoints.X, SizeInPoints.Y);
            lock (_readSvg!)
                return _croppedArea ??= Drawing.CullRect is { IsEmpty: false } ink ? ink : SKRect.Create(1, 1);
        }
    }

    /// <summary>Finer pixels are made only when clearly too few are there, and then with some to spare: a thing that grows is not drawn anew in each frame.</summary>
    internal SKImage GetImage(float pixelsPerPoint, float minPixelsPerPoint = 0)
    {
        _lastUsed = Time.RealSeconds;
        if (_isBlurry && minPixelsPerPoint > 0)
            pixelsPerPoint = MathF.Min(pixelsPerPoint, minPixelsPerPoint);
        if (HasEnoughPixels(pixelsPerPoint))
            return _image!;
        if (_image is { } coarse && CanRefineLater(pixelsPerPoint))
        {
            RefineInBackground(pixelsPerPoint, minPixelsPerPoint);
            return coarse;
        }
        lock (_pixelLock)
            if (!HasEnoughPixels(pixelsPerPoint))
                MakePixels(pixelsPerPoint, minPixelsPerPoint);
        TrimCache();
        return _image!;
    }

    /// <summary>Whoever zooms in on a room would rather see it soft for a moment than standing still.</summary>
    private bool CanRefineLater(float pixelsPerPoint) =>
        PixelPreloader.HasWindow
        && GameThread.IsCurrent
        && DrawnArea.Width * DrawnArea.Height * pixelsPerPoint * pixelsPerPoint > MinPixelsForBackgroundJob;

    private void RefineInBackground(float pixelsPerPoint, float minPixelsPerPoint)
    {
        if (_isBeingRefined)
            return;
        _isBeingRefined = true;
        RunPixelJobsInBackground([(this, Refine)]);

        void Refine()
        {
            lock (_pixelLock)
                MakePixels(pixelsPerPoint, minPixelsPerPoint);
            _isBeingRefined = false;
        }
    }

    private bool HasEnoughPixels(float pixelsPerPoint) =>
        _image is not null && (_readSvg is null || pixelsPerPoint <= _pixelsPerPoint * 1.1f);

    private void MakePixels(float pixelsPerPoint, float minPixelsPerPoint)
    {
        if (_pendingImage is { } coming)
        {
            (_image, _pendingImage) = (coming.Value, null);
            return;
        }
        if (_image is not null)
            Interlocked.Increment(ref _refinementCount);
        var frame = DrawnArea;
        var wanted = MathF.Max(pixelsPerPoint * (_image is null ? 1 : 1.3f), minPixelsPerPoint);
        var scale = MathF.Min(wanted, MaxPixelsPerSide / MathF.Max(frame.Width, frame.Height));

        var size = new SKImageInfo(
            Math.Max(1, (int)MathF.Ceiling(frame.Width * scale)),
            Math.Max(1, (int)MathF.Ceiling(frame.Height * scale))
        );
        using var surface = SKSurface.Create(size);
        surface.Canvas.Scale(size.Width / frame.Width, size.Height / frame.Height);
        surface.Canvas.Translate(-frame.Left, -frame.Top);
        using var shadow =
            _shadowSize > 0
                ? SKImageFilter.CreateDropShadow(
                    0,
                    _shadowSize,
                    _shadowSize * 0.6f,
                    _shadowSize * 0.6f,
                    new SKColor(0x5C, 0x24, 0x30, 0x55)
                )
                : null;
        using var paint = shadow is null ? null : new SKPaint { ImageFilter = shadow };
        surface.Canvas.DrawPicture(Drawing, paint);
        // Whoever finds the number finds the picture, too.
        _image = surface.Snapshot();
        _pixelsPerPoint = wanted;
        UpdateCachedBytes();
    }

    /// <summary>A large part around the middle, without a pixel through which anything could be seen.</summary>
    internal SKRectI GetOpaqueArea(SKImage image)
    {
        if (_opaqueAreaImage != image)
        {
            using var pixels = image.PeekPixels();
            (_opaqueAreaImage, _opaqueArea) = (image, FindOpaqueArea(pixels));
        }
        return _opaqueArea;
    }

    private static SKRectI FindOpaqueArea(SKPixmap pixels)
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
    internal SKImage GetImageForArea(SKRect area, in DrawState state)
    {
        var (needed, atRest) = (GetPixelsPerPoint(area, state.PixelsPerUnit), GetPixelsPerPoint(area, state.PixelsPerScreenUnit));
        var asDrawn = state.PixelsPerScreenUnit * Screen.UnitsPerPoint;
        return GetImage(
            needed,
            _isCropped ? 1.25f * MathF.Max(needed, atRest)
                : _isBlurry ? asDrawn
                : MathF.Max(asDrawn, atRest)
        );
    }

    internal void Draw(SKCanvas canvas, SKRect area, in DrawState state, SKPaint paint)
    {
        var image = GetImageForArea(area, state);
        canvas.DrawImage(image, area, GetSampling(image.Width, GetPixelsPerPoint(area, state.PixelsPerUnit) * DrawnArea.Width), paint);
    }

    private float GetPixelsPerPoint(SKRect area, float pixelsPerUnit)
    {
        var frame = DrawnArea;
        return pixelsPerUnit * MathF.Max(area.Width / frame.Width, area.Height / frame.Height);
    }

    internal static SKSamplingOptions GetSampling(float imagePixels, float shownPixels) =>
        imagePixels > 2 * shownPixels ? MipmapSampling : LinearSampling;
}
