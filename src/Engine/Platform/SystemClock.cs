using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The system's clock that no one can set and that goes on while the computer sleeps.</summary>
internal static partial class SystemClock
{
    // CLOCK_BOOTTIME; the monotonic clock, which .NET reads, stands still in a sleeping Linux but not in a sleeping macOS.
    private static readonly int UnixClockId = OperatingSystem.IsMacOS() ? 6 : 7;

    public static double SecondsSinceBoot =>
        !OperatingSystem.IsWindows() && ReadClock(UnixClockId, out var time) == 0
            ? time.Seconds + time.Nanoseconds / 1e9
            : Environment.TickCount64 / 1000.0;

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, out UnixTime time);

    private struct UnixTime
    {
        public nint Seconds;
        public nint Nanoseconds;
    }
}
