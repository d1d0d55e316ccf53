using SkiaSharp;

namespace Engine;

/// <summary>Draws the margins of a window beside the game: quilted velvet with a brass edge.</summary>
internal sealed class WindowMargins
{
    private const float TilesPerGameHeight = 20;

    private readonly SKPaint _velvetPaint = new(),
        _dimPaint = new() { Color = new SKColor(0x42, 0x19, 0x3A, 0x88) };
    private readonly SKPaint _brassPaint = new() { Color = new SKColor(0xF7, 0xBA, 0x52) };
    private int _tileSize;

    public void Draw(SKCanvas canvas, SKRect window, SKRect surface)
    {
        if (window == surface)
            return;
        const int MinTileSize = 8;
        var tile = Math.Max(MinTileSize, (int)(surface.Height / TilesPerGameHeight));
        if (tile != _tileSize)
        {
            _tileSize = tile;
            var velvet = Sprite.Get("velvet");
            var image = velvet.GetImage(tile / velvet.SizeInPoints.X);
            _velvetPaint.Shader = image.ToShader(
                SKShaderTileMode.Repeat,
                SKShaderTileMode.Repeat,
                new SKSamplingOptions(SKFilterMode.Linear),
                SKMatrix.CreateScale(tile / (float)image.Width, tile / (float)image.Height)
            );
        }

        canvas.Save();
        canvas.ClipRect(surface, SKClipOperation.Difference);
        canvas.DrawRect(window, _velvetPaint);
        canvas.DrawRect(window, _dimPaint);
        var brassWidth = tile / 12f;
        canvas.DrawRect(SKRect.Inflate(surface, brassWidth, brassWidth), _brassPaint);
        canvas.Restore();
    }
}
