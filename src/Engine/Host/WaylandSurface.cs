using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Asks a Wayland desktop for information that SDL does not provide.</summary>
internal static unsafe partial class WaylandSurface
{
    private const string LibraryFileName = "libwayland-client.so.0";
    private const uint FrameCallbackRequestCode = 3;

    // The listener must stay at the same address, because the library reads it for each callback.
    private static readonly delegate* unmanaged[Cdecl]<nint, nint, uint, void>* FrameCallbackListener = CreateFrameCallbackListener();

    private static nint _callbackInterfacePointer;
    private static Action _onFrameShown = () => { };

    /// <summary>Returns null if no detector is needed, because the system itself reports hidden windows.</summary>
    public static HiddenWindowDetector? TryCreateHiddenWindowDetector(SDL_Window* window)
    {
        if (SDL_GetCurrentVideoDriver() != "wayland")
            return null;
        if (!NativeLibrary.TryLoad(LibraryFileName, out var library))
            return null;
        if (!NativeLibrary.TryGetExport(library, "wl_callback_interface", out _callbackInterfacePointer))
            return null;
        return new HiddenWindowDetector(onFrameShown => RequestFrameCallback(window, onFrameShown));
    }

    /// <summary>Asks for a callback when the next frame is shown.</summary>
    private static bool RequestFrameCallback(SDL_Window* window, Action onFrameShown)
    {
        // SDL may have created a new surface since the last call.
        var surface = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0);
        if (surface == 0)
            return false;
        _onFrameShown = onFrameShown;
        nint idToBeGiven = 0;
        var question = wl_proxy_marshal_array_constructor(surface, FrameCallbackRequestCode, &idToBeGiven, _callbackInterfacePointer);
        return wl_proxy_add_listener(question, FrameCallbackListener, 0) == 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnFrameCallback(nint data, nint callback, uint time)
    {
        wl_proxy_destroy(callback);
        _onFrameShown();
    }

    private static delegate* unmanaged[Cdecl]<nint, nint, uint, void>* CreateFrameCallbackListener()
    {
        var listener = (delegate* unmanaged[Cdecl]<nint, nint, uint, void>*)
            RuntimeHelpers.AllocateTypeAssociatedMemory(typeof(WaylandSurface), sizeof(nint));
        *listener = &OnFrameCallback;
        return listener;
    }

    [LibraryImport(LibraryFileName)]
    private static partial nint wl_proxy_marshal_array_constructor(nint proxy, uint request, nint* arguments, nint kind);

    [LibraryImport(LibraryFileName)]
    private static partial int wl_proxy_add_listener(nint proxy, void* listener, nint data);

    [LibraryImport(LibraryFileName)]
    private static partial void wl_proxy_destroy(nint proxy);
}
