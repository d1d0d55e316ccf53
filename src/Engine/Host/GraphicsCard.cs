using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// Detects whether there is a graphics card. Without one, OpenGL is emulated, which gives the same picture but uses 50 MB more memory.
/// </summary>
internal static unsafe class GraphicsCard
{
    private const uint RendererNameId = 0x1F01;

    private static readonly string[] EmulatorNames = ["llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer", "GDI Generic"];

    /// <summary>
    /// False if there is certainly no graphics card. On Linux, this is found out from the device files, because a call to OpenGL would
    /// already load the emulation.
    /// </summary>
    public static bool MightExist =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");

    /// <summary>True if the current OpenGL context is emulated.</summary>
    public static bool IsEmulated()
    {
        var getString = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        var name = getString is null ? null : PtrToStringUTF8(getString(RendererNameId));
        return name is null || Array.Exists(EmulatorNames, emulation => name.Contains(emulation, StringComparison.OrdinalIgnoreCase));
    }
}
