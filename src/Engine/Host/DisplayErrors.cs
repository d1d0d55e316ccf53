using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// An X server's complaint ends a program that does not listen. SDL doesn't while it loads OpenGL, and a driver that can't be loaded is one.
/// </summary>
internal static unsafe partial class DisplayErrors
{
    public static void LogErrorsInsteadOfExit()
    {
        if (SDL_GetCurrentVideoDriver() == "x11")
            XSetErrorHandler(&OnError);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int OnError(nint display, XError* error)
    {
        Log.Info($"The X server rejected request {error->Request}.{error->Part}: error {error->Code}");
        return 0;
    }

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, XError*, int> handler);

    private readonly record struct XError(int Type, nint Display, nuint Resource, nuint Number, byte Code, byte Request, byte Part);
}
