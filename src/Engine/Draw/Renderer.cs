using SkiaSharp;

namespace Engine;

/// <summary>Draws the scene on a canvas, which can belong to a window or to a picture in memory.</summary>
public static class Renderer
{
    internal static readonly SKColor BackgroundColor = new(0x42, 0x19, 0x3A);
    private static readonly Matrix3x2 FlipYMatrix = Matrix3x2.CreateScale(1, -1);
    private static readonly DrawOrder DrawOrder = new();
    private static readonly SKRoundRect ClipShape = new();

    /// <summary>Draws what the current camera sees into a rectangle of pixels.</summary>
    public static void Draw(SKCanvas canvas, SKRect target)
    {
        canvas.Save();
        canvas.ClipRect(target);
        canvas.Clear(BackgroundColor);
        Draw(canvas, target, Node.Root, Camera.CurrentVisibleArea, target.Height / Screen.Height);
        canvas.Restore();
    }

    /// <summary>Returns the screen as a PNG file. The scale is the number of pixels per screen unit.</summary>
    public static byte[] TakeScreenshot(float scale = 1)
    {
        using var image = CaptureImage(scale);
        return image.EncodePng();
    }

    public static SKImage CaptureImage(float scale = 1)
    {
        var size = new SKImageInfo((int)MathF.Round(Screen.Width * scale), (int)MathF.Round(Screen.Height * scale));
        using var surface = SKSurface.Create(size);
        Draw(surface.Canvas, size.Rect);
        return surface.Snapshot();
    }

    /// <summary>Returns a picture of one node and its descendants, without other nodes in the same area of the world.</summary>
    public static Sprite CaptureImage(Node node, Rect worldArea, int width, int height)
    {
        using var recorder = new SKPictureRecorder();
        var target = SKRect.Create(width, height);
        var canvas = recorder.BeginRecording(target, useRTree: true);
        canvas.Clear();
        Draw(canvas, target, node, worldArea, height / (worldArea.Height * Screen.ScreenUnitsPerWorldUnit));
        var drawing = recorder.EndRecording();
        var image = new Lazy<SKImage>(() => RasterizeAndDispose(drawing, new SKSizeI(width, height)));

        // If there is a window, another thread makes the picture, so that the next popup can be built at the same time. Without a window,
        // the picture is made only when needed.
        var shouldRasterizeInBackground = PixelPreloader.IsGameWindowOpen;
        if (shouldRasterizeInBackground)
            Task.Run(() => image.Value);
        return Sprite.CreateFromImage(width, height, image);
    }

    private static SKImage RasterizeAndDispose(SKPicture drawing, SKSizeI size)
    {
        using var _ = drawing;
        using var picture = new InMemoryPicture();
        picture.RedrawMarkedTiles(copy => copy.DrawPicture(drawing), new ScreenTilesToRedraw { PictureSize = size });
        return SKImage.FromBitmap(picture.Pixels);
    }

    public static byte[] EncodePng(this SKImage image)
    {
        using var pixels = image.PeekPixels();
        using var data = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 1))!;
        return data.ToArray();
    }

    internal static Matrix3x2 GetMatrixToPixels(Rect view, SKRect target) =>
        Matrix3x2.CreateTranslation(-view.Min.X, -view.Max.Y)
        * Matrix3x2.CreateScale(target.Width / view.Width, -target.Height / view.Height)
        * Matrix3x2.CreateTranslation(target.Left, target.Top);

    /// <summary>Returns the matrix from the space of a node, with y pointing down, to pixels.</summary>
    internal static Matrix3x2 GetMatrixToPixels(Node node, in Matrix3x2 worldToPixels) =>
        FlipYMatrix * node.LocalToWorldMatrix * worldToPixels;

    internal static float GetLargestAxisScale(this in Matrix3x2 matrix) =>
        MathF.Max(new Vector2(matrix.M11, matrix.M12).Length(), new Vector2(matrix.M21, matrix.M22).Length());

    internal static bool IsInView(Visual visual, Rect view, in Matrix3x2 matrix) =>
        MathF.Abs(matrix.GetDeterminant()) >= 1e-6f && visual.Bounds.Transform(visual.Node.LocalToWorldMatrix).Overlaps(view);

    internal static void ClipCanvas(SKCanvas canvas, DrawOrder order, int clipAreaIndex, in Matrix3x2 worldToPixels)
    {
        while (clipAreaIndex >= 0)
        {
            var (clip, outerIndex) = order.GetClipAreaAndOuterIndex(clipAreaIndex);
            canvas.SetMatrix(GetMatrixToPixels(clip.Node, worldToPixels).ToSkia());
            ClipShape.SetRect(clip.VisibleArea.ToCanvasRect(), clip.Radius, clip.Radius);
            canvas.ClipRoundRect(ClipShape, antialias: clip.Radius > 0);
            clipAreaIndex = outerIndex;
        }
    }

    private static void Draw(SKCanvas canvas, SKRect target, Node root, Rect view, float pixelsPerScreenUnit)
    {
        var toPixels = GetMatrixToPixels(view, target);
        var unclipped = canvas.Save();
        var clipAreaIndex = -1;
        foreach (ref readonly var entry in DrawOrder.CollectSortedNodes(root, forHitTest: false))
        {
            var matrix = GetMatrixToPixels(entry.Node, toPixels);
            if (!IsInView(entry.Visual!, view, matrix))
                continue;
            if (entry.ClipAreaIndex != clipAreaIndex)
            {
                clipAreaIndex = entry.ClipAreaIndex;
                canvas.RestoreToCount(unclipped);
                canvas.Save();
                ClipCanvas(canvas, DrawOrder, clipAreaIndex, toPixels);
            }
            canvas.SetMatrix(matrix.ToSkia());
            entry.Visual!.Draw(canvas, new DrawState(entry.Alpha, matrix.GetLargestAxisScale(), pixelsPerScreenUnit));
        }
        canvas.RestoreToCount(unclipped);
        DrawOrder.Clear();
    }
}
