/*
 * Puts a content folder with leftover files in place of the usual one and checks that listing and
 * lookup ignore them.
 */
namespace Tests.EngineTests;

public class UnpackedOverTests
{
    /// <summary>An older archive had the view in another folder, and a record that is gone.</summary>
    [Fact]
    public void FilesOfAnOlderArchiveBelowANewerOneAreNotRead()
    {
        using var content = new ContentCopy();
        string[] brought = Assets.ListFiles("");
        const string Moved = "views/a/NoticePopup.xml",
            Gone = "defaults/default_level_reward_config_newspawner.json";
        Assert.Contains("views/popups/NoticePopup.xml", brought);
        // The list names the current files and one sprite, but neither leftover written below, so
        // these exist on disk without being listed. "gem" is not listed either.
        content.Write("files.txt", string.Join('\n', brought.Select(file => "content/" + file).Append("art/ui/coin.svg")));
        content.Write(Moved, "<popup/>");
        content.Write(Gone, "{}");

        Assets.ContentFolder = content.Folder;

        Assert.Equal(brought, Assets.ListFiles(""));
        Assert.Equal((false, false, true), (Assets.Exists(Moved), Assets.Exists(Gone), Assets.Exists(brought[0])));
        Assert.Equal((true, false), (Sprite.Exists("coin"), Sprite.Exists("gem")));
    }
}
