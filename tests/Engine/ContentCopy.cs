namespace Tests.EngineTests;

/// <summary>Points the engine at a copy of the content that a test may change.</summary>
public sealed class ContentCopy : IDisposable
{
    private readonly string _original = Assets.ContentFolder;

    /// <param name="folder">All that is copied; empty: the whole content.</param>
    public ContentCopy(string folder = "")
    {
        foreach (var file in Assets.List(folder))
            Write(file, Assets.Text(file));
        Assets.ContentFolder = Folder;
    }

    public string Folder { get; } = Directory.CreateTempSubdirectory("content").FullName;

    public void Write(string file, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(Folder, file))!);
        File.WriteAllText(Path.Combine(Folder, file), text);
    }

    public void Dispose()
    {
        Assets.ContentFolder = _original;
        Directory.Delete(Folder, recursive: true);
    }
}
