/*
 * Fills the part of the window that the game leaves free, and reuses the velvet shader between
 * draws until the game's height gives another tile size.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Draws the margins of a window beside the game: quilted velvet with a brass edge.</summary>
internal sealed class WindowMargins
{
    private const float VelvetTilesPerGameHeight = 20;

    private readonly SKPaint _velvetPaint = new(),
        _dimPaint = new() { Color = new SKColor(0x42, 0x19, 0x3A, 0x88) };
    private readonly SKPaint _brassPaint = new() { Color = new SKColor(0xF7, 0xBA, 0x52) };
    private int _velvetTileSize;

    public void Draw(SKCanvas canvas, SKRect windowArea, SKRect gameArea)
    {
        if (windowArea == gameArea)
            return;
        const int MinTileSize = 8;
        // A game 1080 high gives tiles of 54; below 160 the minimum of 8 applies.
        var tileSize = Math.Max(MinTileSize, (int)(gameArea.Height / VelvetTilesPerGameHeight));
        if (tileSize != _velvetTileSize)
        {
            _velvetTileSize = tileSize;
            _velvetPaint.Shader = CreateVelvetPattern(tileSize);
        }

        canvas.Save();
        // Keeps the drawing below out of the game area, so the filled brass rectangle leaves only
        // a rim, 4.5 wide for tiles of 54.
        canvas.ClipRect(gameArea, SKClipOperation.Difference);
        canvas.DrawRect(windowArea, _velvetPaint);
        canvas.DrawRect(windowArea, _dimPaint);
        var brassWidth = tileSize / 12f;
        canvas.DrawRect(SKRect.Inflate(gameArea, brassWidth, brassWidth), _brassPaint);
        canvas.Restore();
    }

    private static SKShader CreateVelvetPattern(int tileSize)
    {
        var velvet = Sprite.Get("velvet");
        var image = velvet.GetImage(tileSize / velvet.SizeInPoints.X);
        // Whatever the pixel size of the image, the matrix makes each repeat exactly tileSize wide
        // and high.
        return image.ToShader(
            SKShaderTileMode.Repeat,
            SKShaderTileMode.Repeat,
            new SKSamplingOptions(SKFilterMode.Linear),
            SKMatrix.CreateScale(tileSize / (float)image.Width, tileSize / (float)image.Height)
        );
    }
}
