using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Limits the memory that the default allocator of Linux keeps. Freed pictures leave gaps that it does not return to the system, so large
/// blocks are allocated separately.
/// </summary>
public static partial class NativeHeap
{
    private const int MmapThresholdOption = -3,
        MaxArenasOption = -8;

    /// <summary>
    /// Must be called at the start of the program. The number of heaps cannot be changed once threads have heaps of their own.
    /// </summary>
    public static void LimitMemoryUse()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = mallopt(MmapThresholdOption, 64 << 10);
            _ = mallopt(MaxArenasOption, 4);
        }
        catch (EntryPointNotFoundException)
        {
            // Some systems use another allocator, which does not have this function.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
