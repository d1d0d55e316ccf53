namespace Tests.EngineTests;

public class OutdatedContentTests
{
    /// <summary>
    /// A player may unpack a new version of the game over an older one. The file list says which files belong to the new version.
    /// </summary>
    [Fact]
    public void ContentFilesOfAnOlderVersionAreIgnored()
    {
        using var content = new ContentFolderCopy();
        string[] currentFiles = Assets.ListFiles("");
        const string OldPathOfMovedFile = "views/a/NoticePopup.xml",
            RemovedFile = "defaults/default_level_reward_config_newspawner.json";
        Assert.Contains("views/popups/NoticePopup.xml", currentFiles);
        // The file list contains the coin, but not the gem.
        content.WriteFile("files.txt", string.Join('\n', currentFiles.Select(file => "content/" + file).Append("art/ui/coin.svg")));
        content.WriteFile(OldPathOfMovedFile, "<popup/>");
        content.WriteFile(RemovedFile, "{}");

        Assets.ContentFolder = content.FolderPath;

        Assert.Equal(currentFiles, Assets.ListFiles(""));
        Assert.False(Assets.Exists(OldPathOfMovedFile));
        Assert.False(Assets.Exists(RemovedFile));
        Assert.True(Assets.Exists(currentFiles[0]));
        Assert.True(Sprite.Exists("coin"));
        Assert.False(Sprite.Exists("gem"));
    }
}
