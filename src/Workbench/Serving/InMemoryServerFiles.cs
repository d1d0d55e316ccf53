namespace Workbench;

/// <summary>A town that is gone with whoever plays.</summary>
public sealed class InMemoryServerFiles : ITownFiles
{
    public Dictionary<string, string> Texts { get; } = [];

    public LocalServer OpenTown(Func<DateTime>? clock = null) =>
        new(this, LeaderboardBots.Load(), BuildConfig.Instance.BackendSecret, clock ?? (() => Device.UtcNow), () => "US", key => key);

    public IEnumerable<string> Names => [.. Texts.Keys];

    public string? Read(string name) => Texts.GetValueOrDefault(name);

    public void Write(string name, string text) => Texts[name] = text;

    public void KeepAside(string name) { }

    public void Delete(string name) => Texts.Remove(name);
}
