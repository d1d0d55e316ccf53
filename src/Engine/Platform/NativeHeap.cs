using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Limits the memory that the default allocator of Linux keeps. When pictures are freed, they leave gaps that this allocator does not
/// return to the system. After days of play, these gaps were larger than the used memory. Large blocks are therefore allocated separately,
/// because they are returned at once.
/// </summary>
public static partial class NativeHeap
{
    private const int MmapThresholdOption = -3,
        MaxArenasOption = -8;

    /// <summary>
    /// Must be called at the start of the program, because the number of heaps cannot be changed once threads have their own.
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
            // The system uses another allocator, which does not have this function.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
