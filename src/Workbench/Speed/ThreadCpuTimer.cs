using System.Diagnostics;
using System.Runtime;
using System.Runtime.InteropServices;

namespace Workbench;

/// <summary>
/// Measures the CPU time of the game's thread without compilation, because the published game is already compiled. Measures real time on
/// Windows, whose thread times are not precise enough.
/// </summary>
internal sealed class ThreadCpuTimer
{
    private double _previousCpuMilliseconds = CurrentCpuMilliseconds;

    private static double CurrentCpuMilliseconds =>
        (OperatingSystem.IsWindows() ? Stopwatch.GetElapsedTime(0).TotalMilliseconds : CpuMillisecondsOnMacAndLinux)
        - JitInfo.GetCompilationTime(currentThread: true).TotalMilliseconds;

    private static double CpuMillisecondsOnMacAndLinux
    {
        get
        {
            const int MacThreadClock = 16,
                LinuxThreadClock = 3;
            var time = new long[2];
            var error = GetClockTime(OperatingSystem.IsMacOS() ? MacThreadClock : LinuxThreadClock, time);
            return error == 0 ? time[0] * 1000.0 + time[1] / 1e6 : 0;
        }
    }

    /// <summary>Returns the milliseconds since the last call.</summary>
    public double GetCpuMillisecondsSinceLastCall()
    {
        var now = CurrentCpuMilliseconds;
        var elapsed = now - _previousCpuMilliseconds;
        _previousCpuMilliseconds = now;
        return elapsed;
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int GetClockTime(int clockId, [Out] long[] secondsAndNanoseconds);
}
