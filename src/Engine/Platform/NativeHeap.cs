using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Pictures come and go, and Linux's usual allocator keeps the holes that they leave: after days of play these were more than what was in use.
/// Large blocks on their own go back to the system at once.
/// </summary>
public static partial class NativeHeap
{
    private const int MmapThresholdOption = -3,
        MaxArenasOption = -8;

    /// <summary>To be called first of all: once threads have heaps of their own, their number is settled.</summary>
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
            // Another allocator has other habits.
        }
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
