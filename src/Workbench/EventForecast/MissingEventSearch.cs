using System.Diagnostics;

namespace Workbench;

/// <summary>Searches for missed events in a separate process, because a process can run only one game at a time.</summary>
internal sealed class MissingEventSearch
{
    private readonly Task<string>[] _processOutputs;

    /// <param name="folder">A copy of <c>content/</c> to check; null for the project's own folder.</param>
    public MissingEventSearch(string? folder)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true, RedirectStandardError = true };
        start.ArgumentList.Add(typeof(MissingEventSearch).Assembly.Location);
        start.ArgumentList.Add("weeks");
        start.ArgumentList.Add("--missed");
        if (folder != null)
        {
            start.ArgumentList.Add("--folder");
            start.ArgumentList.Add(folder);
        }
        var process = Process.Start(start)!;
        _processOutputs = [process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync()];
    }

    /// <summary>Waits for the other processes. If the game could not run, the result is its error message.</summary>
    public string[] EventsPlayersWillMiss =>
        string.Concat(_processOutputs.Select(output => output.Result)).Split('\n', StringSplitOptions.RemoveEmptyEntries);
}
