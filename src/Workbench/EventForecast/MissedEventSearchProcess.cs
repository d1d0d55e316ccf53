using System.Diagnostics;

namespace Workbench;

/// <summary>Searches for missed events in a separate process, because a process can run only one game at a time.</summary>
internal sealed class MissedEventSearchProcess
{
    private readonly Task<string>[] _standardOutputAndErrorTexts;

    /// <param name="folder">A copy of <c>content/</c> to check; null for the project's own folder.</param>
    public MissedEventSearchProcess(string? folder)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true, RedirectStandardError = true };
        start.ArgumentList.Add(typeof(MissedEventSearchProcess).Assembly.Location);
        start.ArgumentList.Add("weeks");
        start.ArgumentList.Add("--missed");
        if (folder != null)
        {
            start.ArgumentList.Add("--folder");
            start.ArgumentList.Add(folder);
        }
        var process = Process.Start(start)!;
        _standardOutputAndErrorTexts = [process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync()];
    }

    /// <summary>Waits for the other process. If the game could not run, the result is its error message.</summary>
    public string[] EventsPlayersWillMiss =>
        string.Concat(_standardOutputAndErrorTexts.Select(output => output.Result)).Split('\n', StringSplitOptions.RemoveEmptyEntries);
}
