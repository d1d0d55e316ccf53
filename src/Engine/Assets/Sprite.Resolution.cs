using SkiaSharp;

namespace Engine;

public sealed partial class Sprite
{
    private const float MaxPixelsPerSide = 3000,
        MinPixelsForBackgroundRasterJob = 400_000;
    private const float MaxUpscalingBeforeRasterizingAgain = 1.1f,
        OversamplingFactorWhenRasterizingAgain = 1.3f,
        OversamplingFactorForFigureParts = 1.25f;

    private static readonly SKSamplingOptions LinearSampling = new(SKFilterMode.Linear),
        MipmapSampling = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    private static int _resolutionIncreaseCount;

    private SKImage? _image,
        _imageUsedForOpaqueArea;
    private Lazy<SKImage>? _pendingImage;
    private SKRectI _opaqueArea;
    private float _imagePixelsPerPoint,
        _shadowSize;
    private readonly bool _isCropped;
    private readonly Lock _imageLock = new();

    private volatile bool _isIncreasingResolution;

    // True for a picture of soft light without edges, which looks the same at a low resolution.
    private bool _hasNoSharpEdges;
    private SKRect? _areaAfterCropping;

    internal static int ResolutionIncreaseCount => _resolutionIncreaseCount;

    private bool HasFixedResolution => _readSvg is null;

    /// <summary>The area that the sprite's pixels cover, in points. It is never empty, even if the sprite draws nothing.</summary>
    internal SKRect AreaInPoints
    {
        get
        {
            if (!_isCropped)
                return SKRect.Create(SizeInPoints.X, SizeInPoints.Y);
            lock (_readSvg!)
                return _areaAfterCropping ??= FindAreaAfterCropping();
        }
    }

    /// <summary>
    /// Returns the rasterized sprite. It is rasterized again only if its resolution is clearly too low, and then with a higher resolution
    /// than needed, so that a growing picture is not rasterized in each frame.
    /// </summary>
    internal SKImage GetImage(float pixelsPerPoint, float minPixelsPerPoint = 0)
    {
        _lastUsedTime = Time.RealSeconds;
        var isMinResolutionSharpEnough = _hasNoSharpEdges && minPixelsPerPoint > 0;
        var neededPixelsPerPoint = isMinResolutionSharpEnough ? MathF.Min(pixelsPerPoint, minPixelsPerPoint) : pixelsPerPoint;
        if (HasEnoughResolution(neededPixelsPerPoint))
            return _image!;
        if (_image is { } currentImage && CanIncreaseResolutionLater(neededPixelsPerPoint))
        {
            IncreaseResolutionInBackground(neededPixelsPerPoint, minPixelsPerPoint);
            return currentImage;
        }
        lock (_imageLock)
            if (!HasEnoughResolution(neededPixelsPerPoint))
                Rasterize(neededPixelsPerPoint, minPixelsPerPoint);
        TrimCache();
        return _image!;
    }

    /// <summary>True if a blurry picture may be shown until another thread has rasterized a sharper one.</summary>
    private bool CanIncreaseResolutionLater(float pixelsPerPoint) =>
        PixelPreloader.IsGameWindowOpen
        && GameThreadSynchronizationContext.IsCurrentThread
        && AreaInPoints.Width * AreaInPoints.Height * pixelsPerPoint * pixelsPerPoint > MinPixelsForBackgroundRasterJob;

    private SKRect FindAreaAfterCropping()
    {
        var drawnArea = Drawing.CullRect;
        return drawnArea.IsEmpty ? SKRect.Create(1, 1) : drawnArea;
    }

    private void IncreaseResolutionInBackground(float pixelsPerPoint, float minPixelsPerPoint)
    {
        if (_isIncreasingResolution)
            return;
        _isIncreasingResolution = true;
        RunRasterJobsInBackground([(this, IncreaseResolution)]);

        void IncreaseResolution()
        {
            lock (_imageLock)
                Rasterize(pixelsPerPoint, minPixelsPerPoint);
            _isIncreasingResolution = false;
        }
    }

    private bool HasEnoughResolution(float pixelsPerPoint) =>
        _image is not null && (HasFixedResolution || pixelsPerPoint <= _imagePixelsPerPoint * MaxUpscalingBeforeRasterizingAgain);

    private void Rasterize(float pixelsPerPoint, float minPixelsPerPoint)
    {
        if (_pendingImage is not null)
        {
            _image = _pendingImage.Value;
            _pendingImage = null;
            return;
        }
        var isResolutionIncrease = _image is not null;
        if (isResolutionIncrease)
            Interlocked.Increment(ref _resolutionIncreaseCount);
        var oversampling = isResolutionIncrease ? OversamplingFactorWhenRasterizingAgain : 1;
        var targetPixelsPerPoint = MathF.Max(pixelsPerPoint * oversampling, minPixelsPerPoint);
        // The image is set first: a thread that reads the new resolution must also find the new image.
        _image = PaintImage(targetPixelsPerPoint);
        // The requested resolution is stored even if the image was limited to its maximum size. Otherwise each request would rasterize the
        // sprite again.
        _imagePixelsPerPoint = targetPixelsPerPoint;
        UpdateCachedByteCount();
    }

    private SKImage PaintImage(float targetPixelsPerPoint)
    {
        var area = AreaInPoints;
        var maxPixelsPerPoint = MaxPixelsPerSide / MathF.Max(area.Width, area.Height);
        var scale = MathF.Min(targetPixelsPerPoint, maxPixelsPerPoint);
        var size = new SKImageInfo(
            Math.Max(1, (int)MathF.Ceiling(area.Width * scale)),
            Math.Max(1, (int)MathF.Ceiling(area.Height * scale))
        );
        using var surface = SKSurface.Create(size);
        surface.Canvas.Scale(size.Width / area.Width, size.Height / area.Height);
        surface.Canvas.Translate(-area.Left, -area.Top);
        using var shadow = CreateShadowFilter();
        using var paint = shadow is null ? null : new SKPaint { ImageFilter = shadow };
        surface.Canvas.DrawPicture(Drawing, paint);
        return surface.Snapshot();
    }

    private SKImageFilter? CreateShadowFilter()
    {
        if (_shadowSize <= 0)
            return null;
        var blur = _shadowSize * 0.6f;
        return SKImageFilter.CreateDropShadow(0, _shadowSize, blur, blur, new SKColor(0x5C, 0x24, 0x30, 0x55));
    }

    /// <summary>Returns a large area around the middle in which every pixel is opaque.</summary>
    internal SKRectI GetOpaqueArea(SKImage image)
    {
        if (_imageUsedForOpaqueArea != image)
        {
            using var pixels = image.PeekPixels();
            _opaqueArea = FindLargeOpaqueAreaAroundMiddle(pixels);
            _imageUsedForOpaqueArea = image;
        }
        return _opaqueArea;
    }

    private static SKRectI FindLargeOpaqueAreaAroundMiddle(SKPixmap pixels)
    {
        var largestArea = SKRectI.Empty;
        var area = FindOpaquePixelsInRow(pixels, pixels.Height / 2);
        while (area.Width > 0)
        {
            if (area.Width * area.Height > largestArea.Width * largestArea.Height)
                largestArea = area;
            // Adds the row above or below, whichever leaves the area wider. If no row can be added, the area becomes empty and the loop
            // ends.
            var withRowAbove = ExtendOpaqueAreaByRow(pixels, area, area.Top - 1);
            var withRowBelow = ExtendOpaqueAreaByRow(pixels, area, area.Bottom);
            area = withRowAbove.Width > withRowBelow.Width ? withRowAbove : withRowBelow;
        }
        return largestArea;
    }

    private static SKRectI ExtendOpaqueAreaByRow(SKPixmap pixels, SKRectI area, int y)
    {
        if (y < 0 || y >= pixels.Height)
            return SKRectI.Empty;
        var opaquePixels = FindOpaquePixelsInRow(pixels, y);
        return new SKRectI(
            Math.Max(area.Left, opaquePixels.Left),
            Math.Min(area.Top, y),
            Math.Min(area.Right, opaquePixels.Right),
            Math.Max(area.Bottom, y + 1)
        );
    }

    /// <summary>Returns the opaque pixels around the middle of a row.</summary>
    private static SKRectI FindOpaquePixelsInRow(SKPixmap pixels, int y)
    {
        const uint LastTransparentColor = 0xFEFFFFFF;
        var row = pixels.GetPixelSpan<uint>(0, y)[..pixels.Width];
        var middle = row.Length / 2;
        var left = row[..middle].LastIndexOfAnyInRange(0u, LastTransparentColor) + 1;
        var opaqueRightOfMiddle = row[middle..].IndexOfAnyInRange(0u, LastTransparentColor);
        var right = opaqueRightOfMiddle < 0 ? row.Length : middle + opaqueRightOfMiddle;
        return new SKRectI(left, y, right, y + 1);
    }

    /// <summary>
    /// Returns an image that is sharp enough for the current size. In a popup that is still growing, the image is also sharp enough for the
    /// final size.
    /// </summary>
    internal SKImage GetImageForCanvasArea(SKRect area, in DrawState state)
    {
        var neededNow = GetPixelsPerPoint(area, state.PixelsPerNodeUnit);
        var neededAtFullSize = GetPixelsPerPoint(area, state.PixelsPerScreenUnit);
        var originalSize = state.PixelsPerScreenUnit * Screen.ScreenUnitsPerPoint;
        if (_isCropped)
            return GetImage(neededNow, OversamplingFactorForFigureParts * MathF.Max(neededNow, neededAtFullSize));
        if (_hasNoSharpEdges)
            return GetImage(neededNow, originalSize);
        return GetImage(neededNow, MathF.Max(originalSize, neededAtFullSize));
    }

    internal void Draw(SKCanvas canvas, SKRect area, in DrawState state, SKPaint paint)
    {
        var image = GetImageForCanvasArea(area, state);
        canvas.DrawImage(
            image,
            area,
            GetSampling(image.Width, GetPixelsPerPoint(area, state.PixelsPerNodeUnit) * AreaInPoints.Width),
            paint
        );
    }

    private float GetPixelsPerPoint(SKRect area, float pixelsPerUnit)
    {
        var frame = AreaInPoints;
        return pixelsPerUnit * MathF.Max(area.Width / frame.Width, area.Height / frame.Height);
    }

    internal static SKSamplingOptions GetSampling(float imagePixels, float shownPixels) =>
        imagePixels > 2 * shownPixels ? MipmapSampling : LinearSampling;
}
