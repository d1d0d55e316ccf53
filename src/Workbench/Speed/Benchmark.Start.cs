using System.Diagnostics;

namespace Workbench;

// Compares the CPU time of a start with and without a sound device.
internal sealed partial class Benchmark
{
    private const int GameStartComparisonCount = 3;

    /// <summary>
    /// Alternates between starts with and without a sound device, so that other programs affect both equally. The first starts fill the
    /// cache.
    /// </summary>
    private static void CompareStartupTimesWithAndWithoutSound()
    {
        // SDL's "dummy" driver discards the sound. With a driver name that does not exist ("none"), the game behaves as without a sound
        // device.
        var ratios = Enumerable.Range(0, GameStartComparisonCount + 1).Select(_ => CpuOfStart("dummy") / CpuOfStart("none")).ToList();
        var usual = ratios[1..].Order().ElementAt(GameStartComparisonCount / 2);
        Console.WriteLine($"a start with sound to one without: {usual:0.00} (at most 1.15); the very first: {ratios[0]:0.00}");

        static double CpuOfStart(string soundDriver) =>
            double.Parse(RunInNewProcess(GameStartBenchmarkName, soundDriver).TrimEnd().Split('\n')[^1]);
    }

    /// <summary>
    /// Measures the start until one second after the board can be played, because sounds are still being loaded on another thread.
    /// </summary>
    private void MeasureGameStart()
    {
        StartGame();
        RunFor(1);
        Console.WriteLine(Process.GetCurrentProcess().TotalProcessorTime.TotalSeconds);
    }
}
