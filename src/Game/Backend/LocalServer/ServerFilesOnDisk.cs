/*
 * Puts the folder in front of each name and leaves the work to PlayerDataFiles, so the server
 * handles bare names: "abc" is stored as "town/abc".
 */
namespace RibbonRoom;

/// <summary>Stores the local server's files in a subfolder of the player's data folder.</summary>
public sealed class ServerFilesOnDisk : IServerFiles
{
    private const string FolderInPlayerData = "town/";

    /// <summary>
    /// The server passes these names straight to Read, so they must not include the folder.
    /// </summary>
    public IEnumerable<string> FileNames => PlayerDataFiles.ListFileNames(FolderInPlayerData);

    public string? Read(string name) => PlayerDataFiles.ReadText(FolderInPlayerData + name);

    public void Write(string name, string text) => PlayerDataFiles.WriteText(FolderInPlayerData + name, text);

    public void BackUp(string name) => PlayerDataFiles.BackUpDamagedFile(FolderInPlayerData + name);

    public void Delete(string name) => PlayerDataFiles.Delete(FolderInPlayerData + name);
}
