using System.Diagnostics;

namespace Workbench;

// What a start costs with something to hear it on, and without.
internal sealed partial class Benchmark
{
    private const string OnlyStart = "start";
    private const int ComparedStarts = 3;

    /// <summary>Processes of their own, in turn, so that a busy machine treats both alike. The first ones fill the cache.</summary>
    private static void CompareStarts()
    {
        double CpuOfStart(string soundDriver)
        {
            var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true };
            foreach (var word in (string[])[typeof(Benchmark).Assembly.Location, "bench", OnlyStart])
                start.ArgumentList.Add(word);
            start.Environment["SDL_AUDIO_DRIVER"] = soundDriver;
            using var process = Process.Start(start)!;
            return double.Parse(process.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries)[^1]);
        }

        // SDL's "dummy" plays into nothing; a driver that does not exist is as no device.
        (double Heard, double Silent)[] pairs = [.. Enumerable.Range(0, ComparedStarts + 1).Select(_ => (CpuOfStart("dummy"), CpuOfStart("none")))];
        var ratio = pairs[1..].Select(pair => pair.Heard / pair.Silent).Order().ElementAt(ComparedStarts / 2);
        Console.WriteLine($"a start with sound to one without: {ratio:0.00} (at most 1.15), the very first {pairs[0].Heard / pairs[0].Silent:0.00}");
    }

    /// <summary>A second more than until the board can be played: sounds are brought on another thread.</summary>
    private void StartOnly()
    {
        StartGame();
        Pause(1);
        Console.WriteLine(Process.GetCurrentProcess().TotalProcessorTime.TotalSeconds);
    }
}
