using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Limits the memory that the default allocator of Linux keeps. The allocator does not return the gaps that freed pictures leave, and after
/// days of play these gaps were larger than the used memory. Large blocks that are allocated separately are returned at once.
/// </summary>
public static partial class NativeHeap
{
    private const int MmapThresholdOption = -3,
        MaxArenasOption = -8;

    /// <summary>Must be called first, because the number of heaps cannot be changed once threads have their own.</summary>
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
            // Other allocators do not have this function.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
