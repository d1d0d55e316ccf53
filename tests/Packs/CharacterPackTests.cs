using Tests.EngineTests;
using Tests.MetaTests;

namespace Tests.PacksTests;

/// <summary>With a friend who does not come with the game, but in a pack.</summary>
public sealed class CharacterPackTests : MakeoverTest
{
    private const string Chest = "px:560,1500";

    private readonly ContentCopy _content = new();
    private readonly PackHost _host = new PackHost()
        .Put("Char7", "art/makeover/hairpin.svg", File.ReadAllText(Sprite.PathOf("coin")!))
        .Publish();

    public CharacterPackTests()
    {
        _content.Write("startup/game.json", Assets.Text("startup/game.json").Replace(": 70,", ": 7,"));
        Settings.Overrides["AddressableCdnHost"] = _host.Address;
    }

    public override void Dispose()
    {
        base.Dispose();
        _host.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void She_knocks_once_her_things_are_here()
    {
        _host.Spoil = (name, bytes) => name == "catalog" ? bytes : null;
        var journal = Game.KeepJournal();
        Arrange(6, 9);
        Tap("TaskButton", "TaskDoneButton", "ContinueButton", "ContinueButton", Chest, Chest);
        Assert.Equal(nameof(DownloadCharPopup), Game.PopupName);

        journal.Take();
        Game.Tap("DownloadCharPopup/ContinueButton");
        Game.Step(1);
        Assert.True(Sees("DownloadCharPopup/ContinueButton"));
        Assert.True(Sees("WarningText"));

        _host.Spoil = (_, bytes) => bytes;
        _host.Asked.Clear();
        var button = Game.Locate("DownloadCharPopup/ContinueButton");
        Game.Tap(button);
        Game.Tap(button);
        Settle();
        Assert.Equal((nameof(NewCharacterPopup), 1), (Game.PopupName, PopupManager.GetActivePopupCount()));
        Assert.Single(_host.Asked, name => name != "catalog");
        var downloads = journal.Take("download_start", "download_end");
        Assert.Equal(
            ["download_start 0", "download_end 0", "download_start 0", "download_end 1"],
            downloads.Select(report => $"{report.Name} {report["is_success"]}")
        );
        Assert.All(downloads, report => Assert.Equal(("Char7", "splash"), (report["download_name"], report["trigger"])));
        Assert.All(downloads, report => Assert.Equal(_host.Size / 1_048_576.0, (double)report["size"]!, tolerance: 1e-6));
        Tap("UnlockButton");
        Assert.Equal(7, Meta.MetaLevel);
    }

    [Fact]
    public void Her_things_are_here_before_anybody_waits_for_her()
    {
        Arrange(6, 2);
        Assert.True(Sprite.Exists("makeover/hairpin"));
    }

    [Fact]
    public void TheVeryLastFriendIsNotForgotten()
    {
        Settle();
        var last = Game.Master.MainBoardData.MetaData.MetaCharacterList.Count;
        _host.Put($"Char{last}", "art/makeover/brooch.svg", File.ReadAllText(Sprite.PathOf("coin")!)).Publish();
        Arrange(last - 1, 2);
        Assert.True(Sprite.Exists("makeover/brooch"));
    }

    [Fact]
    public void A_visit_waits_for_her_and_then_opens_by_itself()
    {
        Arrange(8, 2);
        Packs.Clear("Char7");
        Tap("MetaVisitIconController", "Card7/VisitButton");
        Assert.Equal(nameof(DownloadCharPopup), Game.PopupName);
        Tap("DownloadCharPopup/ContinueButton");
        Assert.True(Sees("CharacterEditScreen/BackIcon"));
        Assert.True(Sprite.Exists("makeover/hairpin"));
    }

    /// <summary>She may look back at the last two.</summary>
    [Fact]
    public void Friends_of_long_ago_and_parties_that_are_over_leave_the_disk()
    {
        string[] labels = ["Char5", "Char6", "Char7", "old-party", "party"];
        foreach (var label in labels)
            _host.Put(label, $"content/events/{label}.json", $"\"{label}\"");
        _host.Publish();
        Arrange(8, 2);
        Game.Await(Packs.Refresh());
        Game.Await(Packs.Fetch(labels));
        var config = RemoteFeatures.OldContent.Value;
        (config.RemoveOldChars, config.Enabled, config.InactiveLabels) = (true, true, ["old-party"]);
        var downloader = new ContentDownloader();
        downloader.RemoveUnusedContent();
        Assert.Equal(["Char7", "party"], labels.Where(label => Packs.MissingBytes(label) == 0));

        // Whom she visits now stays for as long as she plays.
        Game.Await(Packs.Fetch(["Char5"]));
        downloader.RemoveUnusedContent();
        Assert.Equal(0, Packs.MissingBytes("Char5"));
    }
}
