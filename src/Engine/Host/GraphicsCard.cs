using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Without a card OpenGL is emulated: the same picture for 50 MB more.</summary>
internal static unsafe class GraphicsCard
{
    private const uint RendererNameId = 0x1F01;

    private static readonly string[] EmulatorNames = ["llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer", "GDI Generic"];

    /// <summary>Linux shows a card as a device. Asking OpenGL instead would already load the emulation.</summary>
    public static bool CanExist =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");

    /// <summary>Asks the current OpenGL context.</summary>
    public static bool IsEmulated()
    {
        var getString = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        var name = getString is null ? null : PtrToStringUTF8(getString(RendererNameId));
        return name is null || Array.Exists(EmulatorNames, emulation => name.Contains(emulation, StringComparison.OrdinalIgnoreCase));
    }
}
