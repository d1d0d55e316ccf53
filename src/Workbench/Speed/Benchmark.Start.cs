using System.Diagnostics;

namespace Workbench;

// What a start costs with something to hear it on, and without.
internal sealed partial class Benchmark
{
    private const int ComparedStartCount = 3;

    /// <summary>In turn, so that a busy machine treats both alike. The first ones fill the cache.</summary>
    private static void CompareStarts()
    {
        // SDL's "dummy" plays into nothing; a driver that does not exist is as no device.
        var ratios = Enumerable.Range(0, ComparedStartCount + 1).Select(_ => CpuOfStart("dummy") / CpuOfStart("none")).ToList();
        var usual = ratios[1..].Order().ElementAt(ComparedStartCount / 2);
        Console.WriteLine($"a start with sound to one without: {usual:0.00} (at most 1.15); the very first: {ratios[0]:0.00}");

        static double CpuOfStart(string soundDriver) => double.Parse(RunInNewProcess(StartPart, soundDriver).TrimEnd().Split('\n')[^1]);
    }

    /// <summary>A second more than until the board can be played: sounds are brought on another thread.</summary>
    private void MeasureStart()
    {
        StartGame();
        RunFor(1);
        Console.WriteLine(Process.GetCurrentProcess().TotalProcessorTime.TotalSeconds);
    }
}
