namespace Tests.EngineTests;

/// <summary>Points the engine at a copy of the content that a test may change.</summary>
public sealed class ContentCopy : IDisposable
{
    private readonly string _original = Assets.ContentFolder;

    /// <param name="folder">All that is copied; empty: the whole content.</param>
    public ContentCopy(string folder = "")
    {
        var files = Assets.ListFiles(folder);
        foreach (var each in files.Select(Path.GetDirectoryName).Distinct())
            Directory.CreateDirectory(Path.Combine(Folder, each!));
        foreach (var file in files)
            File.Copy(Assets.GetPath(file), Path.Combine(Folder, file));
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
