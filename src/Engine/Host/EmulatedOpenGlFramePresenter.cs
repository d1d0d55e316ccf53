/*
 * Shows a picture drawn in memory by way of one OpenGL texture. For each frame, TryDrawAndShow
 * redraws the marked tiles, uploads them to the texture, copies the whole texture to the window's
 * back buffer and swaps. The constructor looks up the OpenGL functions and leaves its texture and
 * read framebuffer bound, and the later steps rely on these bindings. All calls therefore need the
 * same context to be current.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// Draws in memory, and uses emulated OpenGL only to show the result. Without a graphics card, OpenGL draws slowly but shows pictures
/// quickly.
/// </summary>
internal sealed unsafe class EmulatedOpenGlFramePresenter : IFramePresenter
{
    private const uint Texture2D = 0x0DE1,
        Rgba = 0x1908,
        Bgra = 0x80E1,
        UnsignedByte = 0x1401,
        UnpackRowLength = 0x0CF2,
        ReadFramebuffer = 0x8CA8,
        ColorAttachment = 0x8CE0,
        ColorBufferBit = 0x4000,
        NearestFilter = 0x2600;

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _context;
    private readonly delegate* unmanaged<uint, int, int, int, int, int, uint, uint, nint, void> _setTextureImage,
        _setTextureImagePart;
    private readonly delegate* unmanaged<uint, int, void> _setPixelLayoutOption;
    private readonly delegate* unmanaged<uint, uint, uint, uint, int, void> _attachTexture;
    private readonly delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void> _copyFramebuffer;
    private readonly uint _texture;
    /// <summary>
    /// The size of the texture's current storage. It starts out empty, so the first frame with a
    /// real size takes the full upload in UpdateTexture.
    /// </summary>
    private SKSizeI _textureSize;

    /// <summary>The OpenGL context must be current on this thread.</summary>
    public EmulatedOpenGlFramePresenter(SDL_Window* window, SDL_GLContextState* context)
    {
        _window = window;
        _context = context;
        _setTextureImage = (delegate* unmanaged<uint, int, int, int, int, int, uint, uint, nint, void>)GetOpenGlFunction("glTexImage2D");
        _setTextureImagePart = (delegate* unmanaged<uint, int, int, int, int, int, uint, uint, nint, void>)GetOpenGlFunction(
            "glTexSubImage2D"
        );
        _setPixelLayoutOption = (delegate* unmanaged<uint, int, void>)GetOpenGlFunction("glPixelStorei");
        _attachTexture = (delegate* unmanaged<uint, uint, uint, uint, int, void>)GetOpenGlFunction("glFramebufferTexture2D");
        _copyFramebuffer = (delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void>)GetOpenGlFunction(
            "glBlitFramebuffer"
        );

        // Only the read framebuffer is bound to the new object. Drawing still goes to the window,
        // which makes it the target of the copy.
        uint texture,
            framebuffer;
        ((delegate* unmanaged<int, uint*, void>)GetOpenGlFunction("glGenTextures"))(1, &texture);
        _texture = texture;
        ((delegate* unmanaged<uint, uint, void>)GetOpenGlFunction("glBindTexture"))(Texture2D, texture);
        ((delegate* unmanaged<int, uint*, void>)GetOpenGlFunction("glGenFramebuffers"))(1, &framebuffer);
        ((delegate* unmanaged<uint, uint, void>)GetOpenGlFunction("glBindFramebuffer"))(ReadFramebuffer, framebuffer);
    }

    public InMemoryPicture InMemoryPicture { get; } = new();

    /// <summary>False for the oldest emulations, which cannot copy from a texture.</summary>
    public static bool IsSupported => GetOpenGlFunction("glBlitFramebuffer") != 0;

    public bool TryDrawAndShow(Action<SKCanvas> draw, ScreenTilesToRedraw tilesToRedraw)
    {
        InMemoryPicture.RedrawMarkedTiles(draw, tilesToRedraw);
        UpdateTexture(tilesToRedraw);
        // The whole picture is copied even if a single tile has changed, because the content of
        // the back buffer is undefined after a swap.
        CopyTextureToWindowUpsideDown(tilesToRedraw.PictureSize.Width, tilesToRedraw.PictureSize.Height);
        return SDL_GL_SwapWindow(_window);
    }

    private void UpdateTexture(ScreenTilesToRedraw tilesToRedraw)
    {
        var pixels = InMemoryPicture.Pixels;
        var size = tilesToRedraw.PictureSize;
        // Tells OpenGL how far apart the rows in memory are. For an area 64 pixels wide in a
        // picture 1920 wide, it must step 1920 pixels from row to row; otherwise it would take the
        // rows as 64 pixels long and shear the area.
        _setPixelLayoutOption(UnpackRowLength, pixels.Width);
        // A new size needs new storage. This uploads the complete picture, so the single areas can
        // be skipped for this frame.
        if (_textureSize != size)
        {
            _textureSize = size;
            // With Rgba as the internal format, OpenGL can store the texture in the color order of the window, which makes copying five
            // times as fast.
            _setTextureImage(Texture2D, 0, (int)Rgba, size.Width, size.Height, 0, Bgra, UnsignedByte, pixels.GetPixels());
            // The framebuffer can be read only once its texture has storage, so attaching comes
            // after the upload.
            _attachTexture(ReadFramebuffer, ColorAttachment, Texture2D, _texture, 0);
            return;
        }
        foreach (var area in tilesToRedraw.GetAreasToRedraw())
            _setTextureImagePart(
                Texture2D,
                0,
                area.Left,
                area.Top,
                area.Width,
                area.Height,
                Bgra,
                UnsignedByte,
                pixels.GetAddress(area.Left, area.Top)
            );
    }

    private void CopyTextureToWindowUpsideDown(int right, int bottom)
    {
        // The picture is flipped vertically, because OpenGL counts rows from the bottom.
        const int Left = 0,
            Top = 0;
        // The target's bottom and top are swapped. With a height of 600, the picture's first row
        // lands in OpenGL's row 599, which is the top of the window. Source and target have the
        // same size, so nothing is scaled.
        _copyFramebuffer(Left, Top, right, bottom, Left, bottom, right, Top, ColorBufferBit, NearestFilter);
    }

    public bool TrySetDisplayRefreshesPerFrame(int refreshes) => OpenGlFramePresenter.TrySetSwapInterval(refreshes);

    public void Dispose()
    {
        InMemoryPicture.Dispose();
        // The presenter owns the context it was given, but not the window. The texture and the
        // framebuffer have no deletion of their own, as they go with the context.
        SDL_GL_DestroyContext(_context);
    }

    private static nint GetOpenGlFunction(string function) => SDL_GL_GetProcAddress(function);
}
