using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;

namespace Workbench;

/// <summary>
/// The processor time of the game's thread, which others who use the machine don't lengthen. Compiling is left out: a published game has
/// been compiled. On Windows, whose clocks of threads are coarse, it is the time that passes.
/// </summary>
internal sealed class ThreadWatch
{
    private double _last = Now;

    private static double Now =>
        (OperatingSystem.IsWindows() ? Stopwatch.GetElapsedTime(0).TotalMilliseconds : ThreadTime)
        - JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;

    private static double ThreadTime
    {
        get
        {
            var time = new long[2];
            return GetTime(OperatingSystem.IsMacOS() ? 16 : 3, time) == 0 ? time[0] * 1000.0 + time[1] / 1e6 : 0;
        }
    }

    /// <summary>Milliseconds since the last call.</summary>
    public double Restart()
    {
        var (last, now) = (_last, _last = Now);
        return now - last;
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int GetTime(int clock, [Out] long[] secondsAndNanoseconds);
}
