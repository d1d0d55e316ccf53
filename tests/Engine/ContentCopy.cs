namespace Tests.EngineTests;

/// <summary>A copy of the content folder that a test can change. The engine reads it until this object is disposed.</summary>
public sealed class ContentCopy : IDisposable
{
    private readonly string _originalContentFolder = Assets.ContentFolder;

    /// <param name="folder">The only folder to copy, or an empty string for the whole content.</param>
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
        Assets.ContentFolder = _originalContentFolder;
        Directory.Delete(Folder, recursive: true);
    }
}
