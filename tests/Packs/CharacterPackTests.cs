/*
 * Drives the makeover game with taps while a local host offers the character packs, and checks
 * that a pack arrives before its character is needed and disappears when it is no longer used. The
 * constructor redirects the game to a changed startup file and to the host, and the tests start at
 * a chosen character and task. The host's ChangeResponse decides whether files arrive, and its
 * RequestedFiles shows what the game asked for. The last test calls the downloader directly,
 * because it needs control over when the deletion happens.
 */
using Tests.EngineTests;
using Tests.MetaTests;

namespace Tests.PacksTests;

/// <summary>The game has six characters built in. The sprites of the seventh are in the pack "Char7".</summary>
public sealed class CharacterPackTests : MakeoverTestBase
{
    private const string ChestPosition = "px:560,1500";

    /// <summary>
    /// Both fields are initialized before the base constructor runs, so the pack is published
    /// before the base class prepares the test.
    /// </summary>
    private readonly ContentCopy _content = new();
    private readonly PackHost _host = new PackHost()
        .AddFile("Char7", "art/makeover/hairpin.svg", File.ReadAllText(Sprite.FindPath("coin")!))
        .Publish();

    public CharacterPackTests()
    {
        _content.Write("startup/game.json", Assets.ReadText("startup/game.json").Replace(": 70,", ": 7,"));
        Settings.OverriddenValues["AddressableCdnHost"] = _host.Url;
    }

    public override void Dispose()
    {
        // The base class is disposed before the host and the content copy that its game was using.
        base.Dispose();
        _host.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void ANewCharacterIsIntroducedAfterItsPackWasDownloaded()
    {
        // Null breaks the connection for everything but the catalog. The game learns of the pack
        // but cannot get it in advance, which is what leads to the popup.
        _host.ChangeResponse = (name, bytes) => name == "catalog" ? bytes : null;
        var journal = Game.StartReportJournal();
        StartMakeoverAt(level: 6, tasksDone: 9);
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", ChestPosition, ChestPosition);
        Assert.Equal(nameof(DownloadCharacterPopup), Game.PopupName);

        // Empties the journal, so that the reports compared below come from the two attempts in
        // the popup.
        journal.TakeNewEntries();
        Game.Tap("DownloadCharacterPopup/ContinueButton");
        Game.RunFor(1);
        Assert.True(IsVisible("DownloadCharacterPopup/ContinueButton"));
        Assert.True(IsVisible("WarningText"));

        _host.ChangeResponse = (_, bytes) => bytes;
        _host.RequestedFiles.Clear();
        // The screen position is kept for both taps, since the button may have vanished after the
        // first one.
        var button = Game.GetScreenPosition("DownloadCharacterPopup/ContinueButton");
        Game.Tap(button);
        Game.Tap(button);
        WaitUntilIdle();
        // Two taps open one popup and cause one download.
        Assert.Equal((nameof(NewCharacterPopup), 1), (Game.PopupName, PopupManager.GetActivePopupCount()));
        Assert.Single(_host.RequestedFiles, name => name != "catalog");
        // The failed attempt gives a start and an end with 0. The second attempt starts with 0
        // too, because success is known at its end, where the value is 1.
        var downloads = journal.TakeNewEntries("download_start", "download_end");
        Assert.Equal(
            ["download_start 0", "download_end 0", "download_start 0", "download_end 1"],
            downloads.Select(report => $"{report.Name} {report["is_success"]}")
        );
        Assert.All(downloads, report => Assert.Equal(("Char7", "splash"), (report["download_name"], report["trigger"])));
        // PublishedBytes is divided by 1024 * 1024, so the reported size is in megabytes. The
        // tolerance absorbs rounding in the report.
        Assert.All(downloads, report => Assert.Equal(_host.PublishedBytes / 1_048_576.0, (double)report["size"]!, tolerance: 1e-6));
        Tap("UnlockButton");
        Assert.Equal(7, Meta.MetaLevel);
    }

    [Fact]
    public void ThePackOfTheNextCharacterIsDownloadedInAdvance()
    {
        StartMakeoverAt(6, tasksDone: 2);
        Assert.True(Sprite.Exists("makeover/hairpin"));
    }

    [Fact]
    public void ThePackOfTheLastCharacterIsDownloadedToo()
    {
        WaitUntilIdle();
        // The count is the level of the last character. Starting one level below it tests the
        // upper end, where the next character has no successor.
        var last = Game.Master.MainBoardData.MetaData.Characters.Count;
        _host.AddFile($"Char{last}", "art/makeover/brooch.svg", File.ReadAllText(Sprite.FindPath("coin")!)).Publish();
        StartMakeoverAt(last - 1, tasksDone: 2);
        Assert.True(Sprite.Exists("makeover/brooch"));
    }

    [Fact]
    public void AVisitToACharacterOpensAfterItsPackWasDownloaded()
    {
        StartMakeoverAt(8, tasksDone: 2);
        // Without this removal the pack of the seventh character would still be there and the
        // visit would open at once.
        Packs.RemoveLabel("Char7");
        Tap("CharacterCollectionButton", "Card7/VisitButton");
        Assert.Equal(nameof(DownloadCharacterPopup), Game.PopupName);
        Tap("DownloadCharacterPopup/ContinueButton");
        Assert.True(IsVisible("CharacterEditScreen/BackButton"));
        Assert.True(Sprite.Exists("makeover/hairpin"));
    }

    /// <summary>The player is at the eighth character and keeps the pack of the previous one.</summary>
    [Fact]
    public void PacksOfEarlierCharactersAndFinishedEventsAreDeletedOncePerSession()
    {
        string[] labels = ["Char5", "Char6", "Char7", "old-party", "party"];
        // Each file contains its own label, so no two packs share a file and each can be missing
        // on its own.
        foreach (var label in labels)
            _host.AddFile(label, $"content/events/{label}.json", $"\"{label}\"");
        _host.Publish();
        StartMakeoverAt(8, tasksDone: 2);
        // The catalog lists the files of each label, so it must be loaded before the download of
        // packs published after the game's start.
        Game.RunUntilCompleted(Packs.UpdateCatalog());
        Game.RunUntilCompleted(Packs.Download(labels));
        var config = RemoteFeatures.InactiveContent.Value;
        (config.RemoveOldChars, config.Enabled, config.InactiveLabels) = (true, true, ["old-party"]);
        var downloader = new ContentDownloader();
        downloader.RemoveUnusedContent();
        // Zero missing bytes means that the pack is still complete. The filter keeps the order of
        // the labels, so the result can be compared directly.
        Assert.Equal(["Char7", "party"], labels.Where(label => Packs.GetMissingBytes(label) == 0));

        // The player may have downloaded the pack of an earlier character again to visit that character.
        Game.RunUntilCompleted(Packs.Download(["Char5"]));
        // This second call in the same session must delete nothing, or "Char5" would be incomplete
        // again.
        downloader.RemoveUnusedContent();
        Assert.Equal(0, Packs.GetMissingBytes("Char5"));
    }
}
