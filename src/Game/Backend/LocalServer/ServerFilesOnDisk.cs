namespace RibbonRoom;

/// <summary>Stores the local server's files in the open data folder.</summary>
public sealed class ServerFilesOnDisk : IServerFiles
{
    private const string Folder = "town/";

    public IEnumerable<string> FileNames => PlayerDataFiles.ListFileNames(Folder);

    public string? Read(string name) => PlayerDataFiles.ReadText(Folder + name);

    public void Write(string name, string text) => PlayerDataFiles.WriteText(Folder + name, text);

    public void BackUp(string name) => PlayerDataFiles.BackUpDamagedFile(Folder + name);

    public void Delete(string name) => PlayerDataFiles.Delete(Folder + name);
}
