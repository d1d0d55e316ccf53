using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>Without OpenGL: the frame is recorded once and played in bands of rows, one for each core.</summary>
internal sealed unsafe class CpuPresenter(SDL_Window* window) : IPresenter
{
    private static readonly int Bands = Math.Clamp(Environment.ProcessorCount, 1, 8);

    private readonly SKPictureRecorder _recorder = new();
    private SKBitmap _pixels = new();

    public void Present(Action<SKCanvas, SKSizeI> draw)
    {
        var target = SDL_GetWindowSurface(window);
        if (target is null)
            return;
        var size = new SKSizeI(target->w, target->h);
        if (_pixels.Info.Size != size)
        {
            _pixels.Dispose();
            _pixels = new SKBitmap(size.Width, size.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        }

        draw(_recorder.BeginRecording(SKRect.Create(size), useRTree: true), size);
        using var frame = _recorder.EndRecording();
        var rows = (size.Height + Bands - 1) / Bands;
        Parallel.For(0, Bands, band =>
        {
            using var canvas = new SKCanvas(_pixels);
            canvas.ClipRect(SKRect.Create(0, band * rows, size.Width, rows));
            canvas.DrawPicture(frame);
        });

        SDL_ConvertPixels(
            size.Width,
            size.Height,
            SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888,
            _pixels.GetPixels(),
            _pixels.RowBytes,
            target->format,
            target->pixels,
            target->pitch
        );
        SDL_UpdateWindowSurface(window);
    }

    public void Dispose()
    {
        _pixels.Dispose();
        _recorder.Dispose();
    }
}
