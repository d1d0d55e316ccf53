/*
 * Checks incremental drawing against complete drawing while the game runs. After every frame of
 * the engine, the renderer finds changes and repaints only the marked tiles of one picture. Every
 * eighth frame, it draws everything into a second picture, and the first differing byte raises an
 * exception naming the visuals there. Both pictures share one renderer and its tile marks, so the
 * order of steps within a frame matters.
 */
using SkiaSharp;

namespace Workbench;

/// <summary>
/// Compares two pictures of a running game: one is drawn incrementally, as in a window, and one completely. A difference means that a
/// visual did not report a change, draws outside its reported bounds, or covers less than it reports.
/// </summary>
public sealed class RenderingComparison : IDisposable
{
    public const int FramesBetweenComparisons = 8;

    private static readonly SKSizeI PictureSize = new(435, 942);

    private readonly InMemoryPicture _incrementalPicture = new(),
        _fullyDrawnPicture = new();
    private readonly IncrementalRenderer _renderer;
    private readonly HeadlessEngine _engine;
    private int _frameCount;

    public RenderingComparison(HeadlessEngine engine)
    {
        _engine = engine;
        _renderer = new IncrementalRenderer { InMemoryPicture = _incrementalPicture };
        engine.FrameCompleted += OnFrame;
    }

    public int ComparisonCount { get; private set; }

    /// <summary>The current picture of the incremental renderer.</summary>
    public SKBitmap IncrementallyDrawnPixels => _incrementalPicture.Pixels;

    public void Dispose()
    {
        // Unsubscribes first, since a later frame would otherwise draw into a disposed picture.
        _engine.FrameCompleted -= OnFrame;
        _incrementalPicture.Dispose();
        _fullyDrawnPicture.Dispose();
    }

    private void OnFrame()
    {
        _renderer.DetectChanges(PictureSize, SKRect.Create(PictureSize));
        if (_renderer.ScreenTilesToRedraw.HasTilesToRedraw)
            _incrementalPicture.RedrawMarkedTiles(canvas => _renderer.Draw(canvas), _renderer.ScreenTilesToRedraw);
        _frameCount++;
        if (_frameCount % FramesBetweenComparisons == 0)
            CompareWithFullyDrawnPicture();
        // Must come after the comparison, which marks all tiles. Marks left over would make the
        // next frame repaint everything in the incremental picture and hide the very errors that
        // are sought.
        _renderer.ScreenTilesToRedraw.Clear();
    }

    private void CompareWithFullyDrawnPicture()
    {
        _renderer.ScreenTilesToRedraw.MarkAllForRedraw();
        _fullyDrawnPicture.RedrawMarkedTiles(canvas => _renderer.Draw(canvas, includeHiddenVisuals: true), _renderer.ScreenTilesToRedraw);
        ComparisonCount++;
        var incrementalBytes = _incrementalPicture.Pixels.GetPixelSpan();
        // The length of the common prefix is also the index of the first differing byte, and
        // equals the full length if the pictures match.
        var equalByteCount = incrementalBytes.CommonPrefixLength(_fullyDrawnPicture.Pixels.GetPixelSpan());
        if (equalByteCount == incrementalBytes.Length)
            return;
        // Each pixel has four bytes, stored row by row. With 4000 equal bytes, the pixel index is
        // 1000, which at a width of 435 is x 130, y 2.
        var pixel = equalByteCount / 4;
        var x = pixel % PictureSize.Width;
        var y = pixel / PictureSize.Width;
        var visuals = string.Join(", ", _renderer.FindVisualsAt(x, y).Select(visual => $"{visual.GetType().Name} {visual.Node}"));
        throw new HeadlessGameException(
            $"The kept picture is out of date at {x},{y} of {PictureSize.Width} x {PictureSize.Height}, where there are: {visuals}"
        );
    }
}
