/*
 * Plays the makeover game against a local pack host and checks when the packs of characters and
 * events are downloaded, demanded by a popup or deleted. The constructor swaps in a changed
 * startup file and points the game's host setting at the local server. A test then jumps to a
 * character level, taps through the screens and reads the outcome from popups, sprites, analytics
 * reports and the file names that the host was asked for. Tests that need more packs add them to
 * the same host and publish again, which the game notices when it next loads the catalog.
 */
using Tests.MetaTests;

namespace Tests.PacksTests;

/// <summary>Six characters are built in. The sprites of the seventh are in the pack "Char7".</summary>
public sealed class CharacterContentPackTests : MakeoverTestBase
{
    private const string TreasureChestTapTarget = "px:560,1500",
        SeventhCharacterSpriteName = "makeover/hairpin";

    private const int SixthCharacter = 6,
        SeventhCharacter = 7,
        EighthCharacter = 8;

    /// <summary>
    /// Field initializers of a derived class run before the constructor of its base class. The
    /// content copy and the published pack therefore exist before MakeoverTestBase sets anything
    /// up, while the constructor body below runs after it.
    /// </summary>
    private readonly ContentFolderCopy _content = new();
    private readonly ContentPackHost _host = new ContentPackHost()
        .AddFile("Char7", $"art/{SeventhCharacterSpriteName}.svg", AnySvg)
        .PublishPacks();

    /// <summary>
    /// The tests check that a sprite exists and not what it shows, so the text of a built-in
    /// drawing can stand in for any picture.
    /// </summary>
    private static string AnySvg => File.ReadAllText(Sprite.FindSvgFilePath("coin")!);

    public CharacterContentPackTests()
    {
        _content.WriteFile("startup/game.json", Assets.ReadText("startup/game.json").Replace(": 70,", ": 7,"));
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = _host.Url;
    }

    public override void Dispose()
    {
        // Disposal runs in the reverse order of creation: the base class first, then the host,
        // then the content copy.
        base.Dispose();
        _host.Dispose();
        _content.Dispose();
    }

    [Fact]
    public void ANewCharacterIsIntroducedAfterItsPackWasDownloaded()
    {
        // The catalog still arrives, so the game knows that the pack exists but cannot fetch its
        // file. Otherwise the pack would already be downloaded during the sixth character and the
        // download popup would not appear.
        _host.DisableFileDownloads();
        var journal = Game.StartAnalyticsReportJournal();
        CompleteSixthCharacter();
        Assert.Equal(nameof(DownloadContentPopup), Game.PopupName);

        // Drops the reports made so far, so that the later call returns those of the two attempts
        // from the popup.
        journal.GetReportsSinceLastCall();
        TryToDownloadWhileTheHostFails();
        Assert.True(IsVisible("DownloadContentPopup/ContinueButton"));
        Assert.True(IsVisible("WarningText"));

        _host.EnableFileDownloads();
        // Forgets the failed requests, because the check below counts the requests of the
        // successful attempt alone.
        _host.RequestedFileNames.Clear();
        TapDownloadButtonTwice();
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
        Assert.Equal(1, PopupManager.GetActivePopupCount());
        // The pack has one file, so two taps that caused two downloads would show up here as a
        // second name.
        Assert.Single(_host.RequestedFileNames, name => name != "catalog");
        AssertBothDownloadsAreReported();
        Tap("UnlockButton");
        Assert.Equal(7, MakeoverSave.MetaLevel);

        void CompleteSixthCharacter()
        {
            StartMakeoverAtTask(characterLevel: 6, completedTaskCount: 9);
            Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", TreasureChestTapTarget, TreasureChestTapTarget);
        }

        void TryToDownloadWhileTheHostFails()
        {
            Game.Tap("DownloadContentPopup/ContinueButton");
            Game.RunFor(1);
        }

        void TapDownloadButtonTwice()
        {
            // The position is read before the first tap. The second tap then hits the same point
            // without a search for the button, which may be gone by then.
            var button = Game.GetScreenPosition("DownloadContentPopup/ContinueButton");
            Game.Tap(button);
            Game.Tap(button);
            WaitUntilIdle();
        }

        void AssertBothDownloadsAreReported()
        {
            var downloads = journal.GetReportsSinceLastCall("download_start", "download_end");
            // A start is reported with is_success=0 even if the download later works. The four
            // expected reports thus have the values 0, 0, 0, 1.
            string[] failedDownload = ["download_start is_success=0", "download_end is_success=0"],
                successfulDownload = ["download_start is_success=0", "download_end is_success=1"];
            Assert.Equal(
                [.. failedDownload, .. successfulDownload],
                downloads.Select(report => $"{report.Name} is_success={report["is_success"]}")
            );
            // The size is reported in units of 1024 * 1024 bytes, so 524,288 bytes would be 0.5.
            // The host sums the files of its published packs, which equals the size of "Char7"
            // while that is the single pack.
            var megabytes = _host.ByteCountOfPublishedPackFiles / 1_048_576.0;
            Assert.All(downloads, report => Assert.Equal("Char7", report["download_name"]));
            Assert.All(downloads, report => Assert.Equal("splash", report["trigger"]));
            Assert.All(downloads, report => Assert.Equal(megabytes, (double)report["size"]!, tolerance: 1e-6));
        }
    }

    [Fact]
    public void ThePackOfTheNextCharacterIsDownloadedInAdvance()
    {
        StartInMiddleOfMakeover(SixthCharacter);
        Assert.True(Sprite.Exists(SeventhCharacterSpriteName));
    }

    [Fact]
    public void ThePackOfTheLastCharacterIsDownloadedInAdvance()
    {
        // The number of characters is read from the loaded game, so the game must have finished
        // loading.
        WaitUntilIdle();
        var lastCharacter = CurrentGame.MainBoardData.MakeoverData.Characters.Count;
        _host.AddFile($"Char{lastCharacter}", "art/makeover/brooch.svg", AnySvg).PublishPacks();
        StartInMiddleOfMakeover(lastCharacter - 1);
        Assert.True(Sprite.Exists("makeover/brooch"));
    }

    [Fact]
    public void VisitingACharacterDownloadsItsMissingPackFirst()
    {
        StartInMiddleOfMakeover(EighthCharacter);
        // A player at the eighth character still has the seventh pack, so it is removed to make
        // the visit depend on a download.
        ContentPacks.RemovePack($"Char{SeventhCharacter}");
        Tap("CharacterCollectionButton", $"Card{SeventhCharacter}/VisitButton");
        Assert.Equal(nameof(DownloadContentPopup), Game.PopupName);
        Tap("DownloadContentPopup/ContinueButton");
        Assert.True(IsVisible("CharacterEditScreen/BackButton"));
        Assert.True(Sprite.Exists(SeventhCharacterSpriteName));
    }

    private void StartInMiddleOfMakeover(int characterLevel) => StartMakeoverAtTask(characterLevel, completedTaskCount: 2);

    /// <summary>The player is at the eighth character and keeps the pack of the previous one.</summary>
    [Fact]
    public void PacksOfEarlierCharactersAndFinishedEventsAreDeletedOncePerSession()
    {
        // With the player at character 8, pack 7 belongs to the previous character and stays,
        // while 5 and 6 are older.
        string[] unusedLabels = ["Char5", "Char6", "finished-event"],
            usedLabels = ["Char7", "current-event"];
        string[] labels = [.. unusedLabels, .. usedLabels];
        PublishPacks();
        StartInMiddleOfMakeover(EighthCharacter);
        Game.RunUntilCompleted(ContentPacks.UpdateCatalog());
        Game.RunUntilCompleted(ContentPacks.Download(labels));
        LetConfigAllowDeletion();
        var remover = new UnusedContentRemover();
        remover.RemoveUnusedContent();
        Assert.Equal(usedLabels, labels.Where(label => ContentPacks.GetMissingByteCount(label) == 0));

        // The player may have downloaded the pack again to visit an earlier character.
        Game.RunUntilCompleted(ContentPacks.Download(["Char5"]));
        // The same remover is called again. If it deleted a second time, "Char5" would have
        // missing bytes.
        remover.RemoveUnusedContent();
        Assert.Equal(0, ContentPacks.GetMissingByteCount("Char5"));

        void PublishPacks()
        {
            // The label is also the content, which gives each pack a file with its own hash. Packs
            // with equal content would share one stored file.
            foreach (var label in labels)
                _host.AddFile(label, $"content/events/{label}.json", $"\"{label}\"");
            _host.PublishPacks();
        }

        static void LetConfigAllowDeletion()
        {
            var config = RemoteFeatures.DeletableContent.Value;
            config.Enabled = true;
            config.RemoveOldChars = true;
            config.InactiveLabels = ["finished-event"];
        }
    }
}
