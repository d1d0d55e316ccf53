namespace RibbonRoom;

/// <summary>Stores the local server's files in the open data folder.</summary>
public sealed class ServerFilesOnDisk : IServerFiles
{
    private const string Folder = "town/";

    public IEnumerable<string> FileNames => DataFiles.ListFileNames(Folder);

    public string? Read(string name) => DataFiles.ReadText(Folder + name);

    public void Write(string name, string text) => DataFiles.WriteText(Folder + name, text);

    public void BackUp(string name) => DataFiles.BackUpDamagedFile(Folder + name);

    public void Delete(string name) => DataFiles.Delete(Folder + name);
}
