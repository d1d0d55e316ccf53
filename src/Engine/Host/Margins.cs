/*
 * Fills the part of a window that the surface leaves free with a dimmed velvet pattern and puts a
 * brass edge around the surface. The pattern depends on the height of the surface and is kept
 * between calls.
 */
using SkiaSharp;

namespace Engine;

/// <summary>What a window shows beside the surface: quilted velvet, and a brass edge.</summary>
internal sealed class Margins
{
    private const float TilesInHeight = 20;

    private readonly SKPaint _velvet = new(),
        _dim = new() { Color = new SKColor(0x42, 0x19, 0x3A, 0x88) };
    private readonly SKPaint _brass = new() { Color = new SKColor(0xF7, 0xBA, 0x52) };
    private int _tile;

    public void Draw(SKCanvas canvas, SKRect window, SKRect surface)
    {
        if (window == surface)
            return;
        // A height of 1000 gives tiles of 50 pixels, and a height of 100 gives 8 instead of 5.
        var tile = Math.Max(8, (int)(surface.Height / TilesInHeight));
        if (tile != _tile)
        {
            _tile = tile;
            var velvet = Sprite.Get("velvet");
            var image = velvet.Image(tile / velvet.Points.X);
            _velvet.Shader = image.ToShader(
                SKShaderTileMode.Repeat,
                SKShaderTileMode.Repeat,
                new SKSamplingOptions(SKFilterMode.Linear),
                SKMatrix.CreateScale(tile / (float)image.Width, tile / (float)image.Height)
            );
        }

        canvas.Save();
        // Excludes the surface, so the larger brass rectangle below leaves just a thin frame
        // visible.
        canvas.ClipRect(surface, SKClipOperation.Difference);
        canvas.DrawRect(window, _velvet);
        canvas.DrawRect(window, _dim);
        canvas.DrawRect(SKRect.Inflate(surface, tile / 12f, tile / 12f), _brass);
        canvas.Restore();
    }
}
