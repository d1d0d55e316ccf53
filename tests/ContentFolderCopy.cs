namespace Tests;

/// <summary>A copy of the content folder that a test can change. The engine uses it until it is disposed.</summary>
public sealed class ContentFolderCopy : IDisposable
{
    private readonly string _originalContentFolder = Assets.ContentFolder;

    /// <param name="folder">The only folder to copy, or an empty string for the whole content.</param>
    public ContentFolderCopy(string folder = "")
    {
        var files = Assets.ListFiles(folder);
        foreach (var each in files.Select(Path.GetDirectoryName).Distinct())
            Directory.CreateDirectory(Path.Combine(FolderPath, each!));
        foreach (var file in files)
            File.Copy(Assets.GetPath(file), Path.Combine(FolderPath, file));
        Assets.ContentFolder = FolderPath;
    }

    public string FolderPath { get; } = Directory.CreateTempSubdirectory("content").FullName;

    public void WriteFile(string relativePath, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(FolderPath, relativePath))!);
        File.WriteAllText(Path.Combine(FolderPath, relativePath), text);
    }

    public void Dispose()
    {
        Assets.ContentFolder = _originalContentFolder;
        Directory.Delete(FolderPath, recursive: true);
    }
}
