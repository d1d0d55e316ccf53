using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// Logs errors from the X server, which would end the program by default. SDL does not handle such errors while it loads OpenGL.
/// </summary>
internal static unsafe partial class X11ErrorHandler
{
    public static void LogErrorsInsteadOfExiting()
    {
        if (SDL_GetCurrentVideoDriver() == "x11")
            XSetErrorHandler(&OnError);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int OnError(nint display, XError* error)
    {
        Log.Info($"The X server rejected request {error->RequestCode}.{error->MinorRequestCode}: error {error->ErrorCode}");
        return 0;
    }

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, XError*, int> handler);

    private readonly record struct XError(
        int EventType,
        nint Display,
        nuint ResourceId,
        nuint SerialNumber,
        byte ErrorCode,
        byte RequestCode,
        byte MinorRequestCode
    );
}
