using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A clock that cannot be changed by the user and continues while the computer sleeps.</summary>
internal static partial class UptimeClock
{
    // The id of the clock that also counts the time during sleep. The monotonic clock, which .NET uses, stops during sleep on Linux, but
    // not on macOS.
    private static readonly int BootTimeClockId = OperatingSystem.IsMacOS() ? 6 : 7;

    public static double SecondsSinceBoot =>
        !OperatingSystem.IsWindows() && ReadClock(BootTimeClockId, out var time) == 0
            ? time.Seconds + time.Nanoseconds / 1e9
            : Environment.TickCount64 / 1000.0;

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clockId, out UnixTime time);

    private struct UnixTime
    {
        public nint Seconds;
        public nint Nanoseconds;
    }
}
