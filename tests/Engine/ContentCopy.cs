namespace Tests.EngineTests;

/// <summary>Points the engine at a copy of the content that a test may change.</summary>
public sealed class ContentCopy : IDisposable
{
    private readonly string _original = Assets.ContentFolder;

    public ContentCopy()
    {
        foreach (var file in Assets.List(""))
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
