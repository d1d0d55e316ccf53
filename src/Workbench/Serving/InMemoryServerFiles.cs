/*
 * Keeps a local server's files as texts in a dictionary, so nothing written through it reaches the
 * disk and it all goes with the instance.
 */
namespace Workbench;

/// <summary>Stores the files of a local server in memory.</summary>
public sealed class InMemoryServerFiles : IServerFiles
{
    public Dictionary<string, string> TextsByFileName { get; } = [];

    public LocalServer CreateServer(Func<DateTime>? clock = null) =>
        new(this, LeaderboardBots.Load(), BuildConfig.Instance.BackendSecret, clock ?? (() => Device.UtcNow), () => "US", key => key);

    /// <summary>
    /// Copies the names, so that files can be added while a caller goes through them.
    /// </summary>
    public IEnumerable<string> FileNames => [.. TextsByFileName.Keys];

    public string? Read(string name) => TextsByFileName.GetValueOrDefault(name);

    public void Write(string name, string text) => TextsByFileName[name] = text;

    public void BackUp(string name) { }

    public void Delete(string name) => TextsByFileName.Remove(name);
}
