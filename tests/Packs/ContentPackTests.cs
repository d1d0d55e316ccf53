/*
 * Checks the life of a pack from catalog to download, use, update and removal, including damaged
 * files, full disks, invalid server data and restarts. The constructor publishes the pack "party"
 * with a text file and a drawing and initializes ContentPacks, but does not load the catalog. A
 * test therefore calls TryUpdateCatalog before it downloads, and RestartGame to see what survives
 * on the disk. Files are stored and requested by the hash of their content, which is why many
 * tests compute hashes or compare sizes. Game and pack state is static, so each test relies on a
 * new HeadlessGame and its disposal.
 */
using System.Text;

namespace Tests.PacksTests;

/// <summary>
/// A pack is a set of game files that is downloaded from a web server. When all files have arrived, the pack is "mounted": the game can
/// read them.
/// </summary>
public sealed class ContentPackTests : IDisposable
{
    /// <summary>
    /// The path is relative to the folder "content", which is how Assets reads it. Inside a pack
    /// the same file needs the prefix "content/". The two texts have 7 and 8 bytes with their
    /// quotes, so tests can tell them apart by size.
    /// </summary>
    private const string JsonFilePath = "events/note.json",
        DrawingName = "events/party/cake",
        OriginalJsonFileText = "\"first\"",
        ChangedJsonFileText = "\"second\"";

    /// <summary>
    /// Tests use the length of this text as a number of bytes, which holds as long as the drawing
    /// contains nothing but ASCII characters.
    /// </summary>
    private static readonly string CoinSvg = File.ReadAllText(Sprite.FindSvgFilePath("coin")!);

    private readonly ContentPackHost _host = new();
    private readonly HeadlessGame _game = new();

    public ContentPackTests()
    {
        _host
            .AddFile("party", "content/" + JsonFilePath, OriginalJsonFileText)
            .AddFile("party", $"art/{DrawingName}.svg", CoinSvg)
            .PublishPacks();
        InitializeContentPacks();
    }

    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    [Fact]
    public void TheWholeUrlOfTheHostCanBeReplaced() =>
        Assert.Equal("https://new.example", ReplaceInHostUrl(part: "", replacement: "https://new.example"));

    [Fact]
    public void APartOfTheUrlOfTheHostCanBeReplaced() =>
        Assert.Equal("https://new.example/v1", ReplaceInHostUrl(part: "https://packs.", replacement: "https://new."));

    [Fact]
    public void TheHostUrlDoesNotChangeIfItLacksTheTextToReplace() =>
        Assert.Equal(DefaultHostUrl, ReplaceInHostUrl(part: "https://other.", replacement: "https://new."));

    [Fact]
    public void TheHostUrlDoesNotChangeIfTheReplacementTextIsEmpty() =>
        Assert.Equal(DefaultHostUrl, ReplaceInHostUrl(part: "https://packs.", replacement: ""));

    private const string DefaultHostUrl = "https://packs.example/v1";

    /// <summary>
    /// An empty part stands for the whole URL. If the part does not occur in the URL, or the
    /// replacement is empty, the default stays. The setting is written first because
    /// ReplaceDefaultUrl works on the default host.
    /// </summary>
    private static string ReplaceInHostUrl(string part, string replacement)
    {
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = DefaultHostUrl;
        ContentPackUrl.ReplaceDefaultUrl(part, replacement);
        return ContentPackUrl.Url;
    }

    [Theory]
    [InlineData("challenge/spring-items.json")]
    [InlineData("challenge/concepts.json")]
    [InlineData("challenge/spring.json")]
    [InlineData("events/7/items.json")]
    [InlineData("events/7/tune.json")]
    [InlineData("events/10000/event.json")]
    [InlineData("makeover/wardrobe.json")]
    public void AFileWithTheWrongKindOfContentIsRejected(string path)
    {
        // This is valid JSON, so a reader must reject it for its structure and not for its syntax.
        const string ListWithANumber = "[7]";
        // The first folder of the path selects the reader: "events/7/tune.json" is checked by the
        // reader for "events", which then looks at the rest of the path itself.
        var folder = path.Split('/')[0];
        Assert.ThrowsAny<Exception>(() => GameBoot.ContentPackFileReadersByFolder[folder](path, ListWithANumber));
    }

    [Fact]
    public void TheFilesOfAPackCanBeReadAfterItsDownload()
    {
        Assert.Null(Assets.ReadTextOrNull(JsonFilePath));
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        Assert.Equal(OriginalJsonFileText, Assets.ReadText(JsonFilePath));
    }

    [Fact]
    public void TheFilesOfADownloadedPackAreListedTogetherWithTheBuiltInFiles()
    {
        const string BuiltInFile = "events/shared.json";
        TryUpdateCatalog();
        TryDownloadPartyPack();
        var files = Assets.ListFiles("events", "*.json");
        Assert.Contains(JsonFilePath, files);
        Assert.Contains(BuiltInFile, files);
    }

    [Fact]
    public void TheMissingBytesOfAPackAreTheSizeOfItsFilesUntilItIsDownloaded()
    {
        // Before the catalog arrives, the game knows no files of the pack, so nothing counts as
        // missing. Zero therefore does not prove that a pack was downloaded.
        Assert.Equal(0, ContentPacks.GetMissingByteCount("party"));
        Assert.True(TryUpdateCatalog());
        Assert.Equal(CoinSvg.Length + OriginalJsonFileText.Length, ContentPacks.GetMissingByteCount("party"));
        TryDownloadPartyPack();
        Assert.Equal(0, ContentPacks.GetMissingByteCount("party"));
    }

    [Fact]
    public void ADownloadedDrawingReplacesItsPlaceholder()
    {
        // Requesting the sprite before the download makes the game hand out the placeholder, so
        // the test also shows that this earlier result is not kept.
        var placeholder = Sprite.Get(DrawingName);
        Assert.Equal(Sprite.PlaceholderName, FigureData.Get(DrawingName).ArtName);
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        Assert.NotSame(placeholder, Sprite.Get(DrawingName));
        Assert.Equal(DrawingName, FigureData.Get(DrawingName).ArtName);
    }

    [Fact]
    public void ADownloadedPackIsAvailableOffline()
    {
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        // With the server stopped, the files can only come from the disk, and the update of the
        // catalog below must fail.
        _host.StopServer();
        RestartGame();
        Assert.Equal(OriginalJsonFileText, Assets.ReadText(JsonFilePath));
        Assert.False(TryUpdateCatalog());
        Assert.Equal(0, ContentPacks.GetMissingByteCount("party"));
    }

    /// <summary>
    /// The host serves each file under the hash of its content, so this is the name by which a test
    /// can spoil the drawing alone.
    /// </summary>
    private static string HashOfDrawingFile => ContentPacks.ComputeHash(Encoding.UTF8.GetBytes(CoinSvg));

    /// <summary>
    /// Reversed bytes have the right number but the wrong hash, so a check of the size alone would
    /// accept the file.
    /// </summary>
    [Fact]
    public void APackWithADamagedFileIsUnavailableUntilTheNextDownloadCompletesIt() =>
        AssertRepeatedDownloadCompletesPack(damageDrawingFile: bytes => [.. bytes.Reverse()]);

    /// <summary>
    /// The last nine bytes are cut off, as if the transfer had ended early.
    /// </summary>
    [Fact]
    public void APackWithAnIncompleteFileIsUnavailableUntilTheNextDownloadCompletesIt() =>
        AssertRepeatedDownloadCompletesPack(damageDrawingFile: bytes => bytes[..^9]);

    /// <summary>
    /// Null breaks the connection, so no content of the drawing arrives.
    /// </summary>
    [Fact]
    public void APackWithAMissingFileIsUnavailableUntilTheNextDownloadCompletesIt() =>
        AssertRepeatedDownloadCompletesPack(damageDrawingFile: _ => null);

    [Fact]
    public void APackThatDoesNotFitOnTheDiskIsDeletedAndDownloadedAgain()
    {
        // The Windows code is larger than the largest int. It needs "unchecked" to become the
        // negative number that an exception carries.
        const int NoSpaceLeftOnLinuxAndMac = 28,
            DiskFullOnWindows = unchecked((int)0x80070070);
        var errorCode = OperatingSystem.IsWindows() ? DiskFullOnWindows : NoSpaceLeftOnLinuxAndMac;
        TryUpdateCatalog();
        // The hook is asked about each file by name. For the drawing it throws the error of a full
        // disk instead of returning an answer, and for other files it returns false, so they are
        // written normally.
        PlayerDataFiles.IsFileLockSimulated = name =>
            name.Contains(HashOfDrawingFile) ? throw new IOException("The disk is full", errorCode) : false;
        AssertDownloadFailsAtDrawingFile();

        PlayerDataFiles.IsFileLockSimulated = null;
        // The failure also deleted the other file of the pack, to leave space for the save file.
        AssertDownloadSucceedsAfterRestart(requestedFileCount: 2);
    }

    [Fact]
    public void AFileThatCannotBeWrittenDeletesNoOtherFiles()
    {
        // The second pack shows whether a failed write affects files outside its own pack.
        _host.AddFile("other", "content/events/other.json", "1").PublishPacks();
        TryUpdateCatalog();
        // A folder with the name of the temporary file makes writing fail, although the disk has space left.
        var obstacle = Directory.CreateDirectory(PlayerDataFiles.GetPath($"packs/{HashOfDrawingFile}.new"));
        // The result covers both packs, so it is false although "other" arrived completely and can
        // be read.
        Assert.False(_game.RunUntilCompleted(ContentPacks.Download(["other", "party"])));
        Assert.Equal("1", Assets.ReadText("events/other.json"));
        Assert.False(Assets.Exists(JsonFilePath));

        // The text file of the party pack is still on the disk, so the repeated download requests
        // the drawing alone.
        obstacle.Delete();
        AssertDownloadSucceedsAfterRestart(requestedFileCount: 1);
    }

    /// <summary>
    /// Spoils the drawing during the first download and then repairs the host. The text file
    /// arrives intact the first time and is kept, so the second download has one file left to
    /// request.
    /// </summary>
    private void AssertRepeatedDownloadCompletesPack(Func<byte[], byte[]?> damageDrawingFile)
    {
        TryUpdateCatalog();
        _host.ResponseTransformer = (name, bytes) => name == HashOfDrawingFile ? damageDrawingFile(bytes) : bytes;
        AssertDownloadFailsAtDrawingFile();

        _host.EnableFileDownloads();
        AssertDownloadSucceedsAfterRestart(requestedFileCount: 1);
    }

    /// <summary>
    /// A pack is usable as a whole or not at all: the text file must stay unreadable because the
    /// drawing is missing. The log must contain exactly one warning, and it must name the drawing.
    /// </summary>
    private void AssertDownloadFailsAtDrawingFile()
    {
        Assert.False(TryDownloadPartyPack());
        Assert.Null(Assets.ReadTextOrNull(JsonFilePath));
        Assert.False(ContentPacks.IsPackReadyToUse("party"));
        Assert.StartsWith(
            $"Warning: art/{DrawingName}.svg ",
            Assert.Single(_game.LogMessages, message => message.Contains("cannot be downloaded"))
        );
    }

    private void AssertDownloadSucceedsAfterRestart(int requestedFileCount)
    {
        RestartGame();
        // The restart must not mount the incomplete pack from the files that are already on the
        // disk.
        Assert.Null(Assets.ReadTextOrNull(JsonFilePath));
        TryUpdateCatalog();
        // The catalog is loaded before the list is cleared, so the count covers pack files alone:
        // 2 if the first attempt left nothing behind, 1 if it left the text file.
        _host.RequestedFileNames.Clear();
        Assert.True(TryDownloadPartyPack());
        Assert.Equal(requestedFileCount, _host.RequestedFileNames.Count);
        Assert.Contains(HashOfDrawingFile, _host.RequestedFileNames);
        Assert.True(Assets.Exists(JsonFilePath));
    }

    /// <summary>
    /// The first response is not JSON, as from a network with a login page. The other two are valid
    /// JSON with null in place of the catalog or of a pack's file list.
    /// </summary>
    [Theory]
    [InlineData("<html>Sign in to the hotel's network</html>")]
    [InlineData("null")]
    [InlineData("{ \"party\": null }")]
    public void AnInvalidCatalogIsIgnoredAndThePreviousCatalogIsKept(string response) => AssertCatalogIsIgnored(response);

    [Theory]
    [InlineData("../../store.json")] // A file outside the folder of the packs.
    [InlineData("abc")] // Too short for a hash.
    [InlineData(InvalidPathWithLengthOfHash)]
    public void ACatalogWithAnInvalidHashIsIgnored(string hash) =>
        AssertCatalogIsIgnored($$"""{ "party": [{ "Path": "content/events/a.json", "Size": 1, "Hash": "{{hash}}" }] }""");

    /// <summary>
    /// The raw string keeps the escape sequence as it is, so the JSON reader turns it into a null
    /// character, which a path cannot contain. The valid hash ensures that the path is the reason
    /// for the rejection.
    /// </summary>
    [Fact]
    public void ACatalogWithAnInvalidPathIsIgnored() =>
        AssertCatalogIsIgnored($$"""{ "party": [{ "Path": "content/events/\u0000.json", "Size": 1, "Hash": "{{ValidFileHash}}" }] }""");

    /// <summary>
    /// The number still fits into a signed 64-bit integer, so reading it need not fail and the size
    /// itself has to be checked.
    /// </summary>
    [Fact]
    public void ACatalogWithAnImpossibleFileSizeIsIgnored() =>
        AssertCatalogIsIgnored(
            $$"""{ "party": [{ "Path": "content/events/a.json", "Size": 9000000000000000000, "Hash": "{{ValidFileHash}}" }] }"""
        );

    /// <summary>
    /// Four times 16 characters give the 64 hexadecimal digits of a hash.
    /// </summary>
    private const string QuarterOfValidFileHash = "aaaaaaaaaaaaaaaa",
        ValidFileHash = QuarterOfValidFileHash + QuarterOfValidFileHash + QuarterOfValidFileHash + QuarterOfValidFileHash;

    /// <summary>
    /// Each part has 16 characters, so the result has 64 like a real hash. A check of the length
    /// would accept it, so the characters must be checked too.
    /// </summary>
    private const string PathFourFoldersUp = "../a../a../a../a",
        InvalidPathWithLengthOfHash = PathFourFoldersUp + PathFourFoldersUp + PathFourFoldersUp + PathFourFoldersUp;

    /// <summary>
    /// Loads the good catalog first and then offers the invalid one. The party pack can only be
    /// downloaded afterwards if the first catalog is still in use.
    /// </summary>
    private void AssertCatalogIsIgnored(string response)
    {
        TryUpdateCatalog();
        _host.ResponseTransformer = (name, bytes) => name == "catalog" ? Encoding.UTF8.GetBytes(response) : bytes;
        Assert.False(TryUpdateCatalog());
        Assert.True(TryDownloadPartyPack());
        Assert.True(Assets.Exists(JsonFilePath));
    }

    /// <summary>
    /// Both paths begin with a folder that packs may use, but ".." leads out of it: the first one
    /// ends at "content/settings.svg".
    /// </summary>
    [Theory]
    [InlineData("art/../content/settings.svg")]
    [InlineData("content/events/../../settings.json")]
    public void APackCannotContainAFileOutsideItsFolders(string path) => Assert.False(ContentPacks.CanPackContainFile(path));

    [Theory]
    [InlineData("content/views/shop/ShopPopup.xml")]
    [InlineData("content/settings.json")]
    [InlineData("content/defaults/default_offers.json")]
    [InlineData("content/service/default/qr_offers.json")]
    public void NoFileOfAPackIsUsedIfOneOfThemIsForbidden(string path)
    {
        Assert.False(ContentPacks.CanPackContainFile(path));
        _host.AddFile("party", path, "{}").PublishPacks();
        TryUpdateCatalog();
        // The download counts as successful, so that no feature keeps waiting for the pack.
        Assert.True(TryDownloadPartyPack());
        // This file is allowed, but it shares the pack with a forbidden one and is therefore not
        // mounted either.
        Assert.False(Assets.Exists(JsonFilePath));
    }

    [Theory]
    [InlineData("content/texts/en/slip.json", "{ \"key_slip\": \"x\",")] // The JSON is incomplete.
    [InlineData("content/texts/en/slip.json", "[1]")] // Texts must be an object.
    [InlineData("content/events/10300/event.json", "{ \"NoSuchMember\": 1 }")] // The field is unknown.
    [InlineData("content/events/10300/board.json", "[]")] // A board must be an object.
    [InlineData("content/figures/hat.json", "{ \"clips\": { \"wave\": { \"what\": 1 } } }")] // The field "what" is unknown.
    [InlineData("content/albums/tea.json", "")] // The file is empty.
    [InlineData("art/events/party/hat.svg", "<svg viewBox='0 0 9 9'><path")] // The XML is incomplete.
    [InlineData("art/events/party/hat.svg", "<svg/>")] // The drawing has no size.
    [InlineData("art/events/party/hat.svg", "<view viewBox='0 0 9 9'/>")] // The root element must be "svg".
    public void APackWithAnUnreadableFileIsReportedAsAnErrorAndIgnoredUntilItIsRepaired(string path, string text)
    {
        // The intact pack "other" is downloaded together with the broken one, to show that the
        // error stays limited to its own pack.
        _host.AddFile("party", path, text).AddFile("other", "content/events/other.json", "1").PublishPacks();
        // The error is expected and must mention the path, so that a developer can find the broken
        // file.
        _game.ExpectedErrorText = path;
        AssertOnlyTheOtherPackCanBeUsed();
        Assert.Single(_game.LoggedExpectedErrors);
        // The game does not save which files are unreadable.
        RestartGame();
        AssertOnlyTheOtherPackCanBeUsed();

        // The repaired pack lacks the broken file, so it needs a new catalog, which is loaded
        // after the restart.
        _host.RemoveFile("party", path).PublishPacks();
        RestartGame();
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        Assert.True(Assets.Exists(JsonFilePath));

        void AssertOnlyTheOtherPackCanBeUsed()
        {
            TryUpdateCatalog();
            Assert.True(_game.RunUntilCompleted(ContentPacks.Download(["party", "other"])));
            Assert.False(Assets.Exists(JsonFilePath));
            Assert.True(Assets.Exists("events/other.json"));
            // The pack counts as available, so that no player has to wait for it.
            Assert.True(ContentPacks.IsPackReadyToUse("party"));
        }
    }

    /// <summary>The player would otherwise wait for the timeout of each remaining file.</summary>
    [Fact]
    public void ADownloadEndsAtTheFirstConnectionError()
    {
        // This call also loads the catalog, so it must come before the connection is broken.
        PublishPackWithTwentyFiles("large");
        _host.ResponseTransformer = (_, _) => null;
        _host.RequestedFileNames.Clear();
        Assert.False(TryDownloadPack("large"));
        // Several files are downloaded at the same time.
        Assert.InRange(_host.RequestedFileNames.Distinct().Count(), 1, 10);
    }

    [Fact]
    public void ADownloadReportsItsProgressAfterEachFile()
    {
        PublishPackWithTwentyFiles("large");
        List<float> progress = [];
        Assert.True(_game.RunUntilCompleted(ContentPacks.Download(["large"], progress.Add)));
        // The twenty files differ in content, so there are twenty downloads and one report for
        // each.
        Assert.Equal(20, progress.Count);
        const float Complete = 1;
        Assert.Equal(Complete, progress[^1]);
        // The values equal their sorted copy, so the progress never goes back, even though files
        // may finish in any order.
        Assert.Equal(progress.Order(), progress);
    }

    /// <summary>A popup may request a pack that is already downloaded in the background.</summary>
    [Fact]
    public void TwoDownloadsOfAPackAtTheSameTimeRequestEachFileOnce()
    {
        TryUpdateCatalog();
        _host.RequestedFileNames.Clear();
        // Both downloads are started before the game runs on, so they overlap. Without sharing,
        // the two files would be requested four times.
        var downloads = Task.WhenAll(ContentPacks.Download(["party"]), ContentPacks.Download(["party"]));
        Assert.Equal([true, true], _game.RunUntilCompleted(downloads));
        const int FilesOfPack = 2;
        Assert.Equal(FilesOfPack, _host.RequestedFileNames.Count);
    }

    /// <summary>A small file must arrive within 10 seconds.</summary>
    [Fact]
    public void ALargeFileCanBeDownloadedOverASlowConnection()
    {
        var largeText = $"\"{new string('a', 600_000)}\"";
        _host.AddFile("song", "content/events/song.json", largeText).PublishPacks();
        TryUpdateCatalog();
        // From here on, every request to the host is answered with the large text after 20
        // simulated seconds, twice the limit for a small file. The catalog must be loaded before,
        // because this server would not return it.
        Http.AddLocalServer(_host.Url, _ => new(200, largeText) { SimulatedDelaySeconds = 20 });
        Assert.True(_game.RunUntilCompleted(ContentPacks.Download(["song"])));
    }

    /// <summary>An event might use the pack, but the game would not know it after the next start.</summary>
    [Fact]
    public void ADownloadedPackIsUnavailableWhileTheListOfPacksCannotBeSaved()
    {
        TryUpdateCatalog();
        var listOfPacks = $"packs/{App.Version}.json";
        // Locks the list alone. The files of the pack can still be written, so the missing list is
        // the single reason why the pack is unavailable.
        PlayerDataFiles.IsFileLockSimulated = name => name == listOfPacks;
        TryDownloadPartyPack();
        Assert.False(Assets.Exists(JsonFilePath));
        Assert.False(ContentPacks.IsPackReadyToUse("party"));
        PlayerDataFiles.IsFileLockSimulated = null;
        // The second attempt succeeds without a restart once the list can be saved.
        Assert.True(TryDownloadPartyPack());
        Assert.True(Assets.Exists(JsonFilePath));
    }

    [Fact]
    public void AFileThatWasDamagedOnTheDiskIsDownloadedAgain()
    {
        TryUpdateCatalog();
        TryDownloadPartyPack();
        var storedFile = PlayerDataFiles.GetPath($"packs/{ContentPacks.ComputeHash(Encoding.UTF8.GetBytes(OriginalJsonFileText))}");
        // The file keeps its size of 7 bytes but loses its content, so the game has to compare
        // more than the size to notice the damage.
        File.WriteAllBytes(storedFile, new byte[OriginalJsonFileText.Length]);
        RestartGame();
        Assert.False(Assets.Exists(JsonFilePath));
        Assert.False(ContentPacks.IsPackReadyToUse("party"));
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        Assert.Equal(OriginalJsonFileText, Assets.ReadText(JsonFilePath));
    }

    /// <summary>The list of downloaded packs has the key "Served".</summary>
    [Theory]
    [InlineData("""{"Served":{"party":[null]}}""")] // A file is missing.
    [InlineData("""{"Served":{"party":null}}""")] // The list of files is missing.
    [InlineData("""{"Served":null}""")] // The list of packs is missing.
    [InlineData("""{"Served":{"party":[{"Path":"content/events/note.json","Size":7,"Hash":"../../store.json"}]}}""")] // The hash is a path.
    public void AnInvalidListOfDownloadedPacksCountsAsEmpty(string invalidList)
    {
        var listOfPacks = $"packs/{App.Version}.json";
        // The list must be written before the restart, because the game reads it at its start. The
        // download afterwards shows that an invalid list does not block later ones.
        PlayerDataFiles.WriteText(listOfPacks, invalidList);
        RestartGame();
        Assert.False(Assets.Exists(JsonFilePath));
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
    }

    [Fact]
    public void AFileThatIsAddedToAPackCanBeUsedWithoutARestart()
    {
        DownloadPartyPackAndFinishGameStart();
        _host.AddFile("party", "content/events/more.json", "1").PublishPacks();
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        // The new file replaces nothing that is in use, so it can be mounted at once, even after
        // the start of the game is finished.
        Assert.True(Assets.Exists("events/more.json"));
    }

    [Fact]
    public void AFileThatIsRemovedFromAPackStaysUntilTheNextStart()
    {
        _host.AddFile("party", "content/events/more.json", "1").PublishPacks();
        DownloadPartyPackAndFinishGameStart();
        _host.RemoveFile("party", "content/events/more.json").PublishPacks();
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        // The new catalog no longer has this file, but the running game might still read it.
        Assert.True(Assets.Exists("events/more.json"));
        RestartGame();
        Assert.False(Assets.Exists("events/more.json"));
    }

    [Fact]
    public void AChangedFileOfAPackIsUsedAfterTheNextStart()
    {
        DownloadPartyPackAndFinishGameStart();
        _host.AddFile("party", "content/" + JsonFilePath, ChangedJsonFileText).PublishPacks();
        TryUpdateCatalog();
        Assert.True(TryDownloadPartyPack());
        // The new text is already on the disk, but the game keeps the version it began with.
        // Otherwise content could change while it is in use.
        Assert.Equal(OriginalJsonFileText, Assets.ReadText(JsonFilePath));
        RestartGame();
        Assert.Equal(ChangedJsonFileText, Assets.ReadText(JsonFilePath));
    }

    [Fact]
    public void TheOldVersionOfAChangedFileIsDeletedAtTheNextStart()
    {
        DownloadPartyPackAndFinishGameStart();
        _host.AddFile("party", "content/" + JsonFilePath, ChangedJsonFileText).PublishPacks();
        TryUpdateCatalog();
        TryDownloadPartyPack();
        RestartGame();
        // The names are never compared; they explain why three files are expected. A leftover old
        // text would be the fourth.
        string[] remainingFiles = ["new text", "drawing", "list of packs"];
        Assert.Equal(remainingFiles.Length, Directory.GetFiles(PlayerDataFiles.GetPath("packs")).Length);
    }

    private void DownloadPartyPackAndFinishGameStart()
    {
        TryUpdateCatalog();
        TryDownloadPartyPack();
        // The flag is set after the download, so the first version of the pack counts as active
        // when a test publishes the next one.
        FinishGameStart();
    }

    /// <summary>Downloads then do not replace files in use until the next start.</summary>
    private static void FinishGameStart() => ContentPacks.MustKeepActiveFiles = true;

    [Fact]
    public void APackReplacesABuiltInDrawingAfterTheNextStart()
    {
        // Set before the download, because a built-in drawing is in use from the start and must
        // not change during the session.
        FinishGameStart();
        var builtInPath = Sprite.FindSvgFilePath("gem");
        _host.AddFile("jewels", "art/ui/gem.svg", CoinSvg).PublishPacks();
        TryUpdateCatalog();
        Assert.True(TryDownloadPack("jewels"));
        Assert.Equal(builtInPath, Sprite.FindSvgFilePath("gem"));
        RestartGame();
        Assert.NotEqual(builtInPath, Sprite.FindSvgFilePath("gem"));
    }

    [Fact]
    public void TheOldVersionOfAPackStaysAvailableAfterAnIncompleteDownload()
    {
        TryUpdateCatalog();
        TryDownloadPartyPack();
        _host
            .AddFile("party", "content/" + JsonFilePath, ChangedJsonFileText)
            .AddFile("party", "content/events/more.json", "1")
            .PublishPacks();
        TryUpdateCatalog();
        // Of the two new files, the changed text fails and "more.json" arrives.
        _host.DisableDownloadOfFile(ChangedJsonFileText);
        Assert.False(TryDownloadPartyPack());
        // An incomplete update does not take away the version that was complete before. The pack
        // stays usable with its old files.
        Assert.True(ContentPacks.IsPackReadyToUse("party"));
        RestartGame();
        Assert.Equal(OriginalJsonFileText, Assets.ReadText(JsonFilePath));
        // One of the two new files has arrived and is kept.
        Assert.Equal(ChangedJsonFileText.Length, ContentPacks.GetMissingByteCount("party"));
    }

    [Fact]
    public void PacksOfThePreviousGameVersionStayUntilTheyAreMissingInTheCatalog()
    {
        const string OldFile = "events/old.json";
        _host.AddFile("old", $"content/{OldFile}", "1").PublishPacks();
        TryUpdateCatalog();
        TryDownloadPartyPack();
        Assert.True(TryDownloadPack("old"));
        // Moving the list leaves the current version without one, as after an update of the game,
        // while the downloaded files stay where they are.
        PretendThatVersion10HasDownloadedThePacks();
        AddPackListsThatMustBeIgnored();
        RestartGame();
        Assert.True(Assets.Exists(JsonFilePath));
        Assert.True(Assets.Exists(OldFile));

        _host.RemoveFile("old", $"content/{OldFile}").PublishPacks();
        _host.RequestedFileNames.Clear();
        TryUpdateCatalog();
        // The packs taken over from the older version are complete, so nothing but the catalog is
        // requested.
        Assert.Equal(["catalog"], _host.RequestedFileNames);
        RestartGame();
        Assert.True(Assets.Exists(JsonFilePath));
        // The catalog no longer offers this file, and the restart applies that. The party pack is
        // still listed and stays.
        Assert.False(Assets.Exists(OldFile));

        // Each version of the game has its own list of downloaded packs.
        static void PretendThatVersion10HasDownloadedThePacks() =>
            File.Move(PlayerDataFiles.GetPath($"packs/{App.Version}.json"), PlayerDataFiles.GetPath("packs/0.10.0.json"));

        static void AddPackListsThatMustBeIgnored()
        {
            // As text, "0.9.0" sorts after "0.10.0", so the versions must be compared as numbers
            // to find the newest list. The list for 0.11.0 has the higher version, but its ending
            // marks it as unfinished.
            const string OlderList = "packs/0.9.0.json",
                IncompletelyWrittenList = "packs/0.11.0.json.new";
            PlayerDataFiles.WriteText(OlderList, "{}");
            PlayerDataFiles.WriteText(IncompletelyWrittenList, "{}");
        }
    }

    [Fact]
    public void ABuiltInFileIsNotDownloaded()
    {
        const string BuiltInFile = "events/shared.json";
        // The pack contains the same text as the built-in file, so nothing is missing although the
        // pack was never downloaded.
        _host.AddFile("built-in", $"content/{BuiltInFile}", Assets.ReadText(BuiltInFile)).PublishPacks();
        TryUpdateCatalog();
        Assert.Equal(0, ContentPacks.GetMissingByteCount("built-in"));
    }

    [Fact]
    public void ANewVersionOfABuiltInFileIsDownloaded()
    {
        // Replaces a space by a line break, which means the same in XML. The size stays equal
        // while the hash changes, so the whole file counts as missing.
        var newDrawing = CoinSvg.Replace("<svg ", "<svg\n");
        _host.AddFile("changed", "art/ui/coin.svg", newDrawing).PublishPacks();
        TryUpdateCatalog();
        Assert.Equal(newDrawing.Length, ContentPacks.GetMissingByteCount("changed"));
    }

    [Fact]
    public void AFileThatAnotherPackHasDownloadedIsNotDownloadedAgain()
    {
        // One of the three files of the second pack is new, so a single byte is missing.
        const string NewText = "1";
        _host
            .AddFile("sequel", "content/" + JsonFilePath, OriginalJsonFileText)
            .AddFile("sequel", "content/events/shared.json", Assets.ReadText("events/shared.json"))
            .AddFile("sequel", "content/events/more.json", NewText)
            .PublishPacks();
        TryUpdateCatalog();
        TryDownloadPartyPack();
        // One file is also part of the party pack, and another is built in.
        Assert.Equal(NewText.Length, ContentPacks.GetMissingByteCount("sequel"));
    }

    [Fact]
    public void TwoFilesWithTheSameContentAreDownloadedOnce()
    {
        const string Text = "7";
        _host.AddFile("twins", "content/events/one.json", Text).AddFile("twins", "content/events/other.json", Text).PublishPacks();
        TryUpdateCatalog();
        // Both paths lead to the same hash, so 1 byte is missing and not 2.
        Assert.Equal(Text.Length, ContentPacks.GetMissingByteCount("twins"));
    }

    [Fact]
    public void AFileThatTwoPacksShareIsRemovedWithTheSecondPack()
    {
        _host
            .AddFile("sequel", "content/" + JsonFilePath, OriginalJsonFileText)
            .AddFile("sequel", "content/events/more.json", "1")
            .PublishPacks();
        TryUpdateCatalog();
        TryDownloadPartyPack();
        Assert.True(TryDownloadPack("sequel"));
        Assert.True(Assets.Exists("events/more.json"));

        ContentPacks.RemovePack("party");
        // The second pack still refers to the text file, so it stays, while the drawing belonged
        // to the first pack alone and is gone.
        Assert.True(Assets.Exists(JsonFilePath));
        Assert.False(Sprite.Exists(DrawingName));
        ContentPacks.RemovePack("sequel");
        Assert.False(Assets.Exists(JsonFilePath));
    }

    /// <summary>
    /// An empty URL means that there is no host. The local server of ContentPackHost uses plain
    /// HTTP, and the other tests can still download from it.
    /// </summary>
    [Theory]
    [InlineData("http://packs.example", false)]
    [InlineData("file:///tmp", false)]
    [InlineData("https://packs.example", true)]
    [InlineData("", false)]
    public void OnlyHostsWithHttpsAreUsed(string url, bool isUsed)
    {
        ContentPacks.Initialize(url, GameBoot.ContentPackFileReadersByFolder);
        Assert.Equal(isUsed, ContentPacks.HasDownloadHost);
    }

    /// <summary>
    /// Lets the simulated game run until the task ends and returns its result. False means that no
    /// valid catalog arrived, in which case the previous one stays in use.
    /// </summary>
    private bool TryUpdateCatalog() => _game.RunUntilCompleted(ContentPacks.UpdateCatalog());

    private bool TryDownloadPartyPack() => TryDownloadPack("party");

    /// <summary>
    /// Returns false if a file could not be fetched or stored. True does not prove that the files
    /// can be read, because a pack with forbidden or unreadable files also counts as downloaded.
    /// </summary>
    private bool TryDownloadPack(string packLabel) => _game.RunUntilCompleted(ContentPacks.Download([packLabel]));

    /// <summary>
    /// The files contain the numbers 0 to 19. Equal contents would share one hash and be downloaded
    /// once, which would spoil the counts in the tests.
    /// </summary>
    private void PublishPackWithTwentyFiles(string packLabel)
    {
        for (var file = 0; file < 20; file++)
            _host.AddFile(packLabel, $"content/events/{file}.json", $"{file}");
        _host.PublishPacks();
        TryUpdateCatalog();
    }

    /// <summary>
    /// Packs must be initialized again after the restart, as at a real start. This mounts what the
    /// disk holds but does not load the catalog, so tests that download afterwards update it first.
    /// </summary>
    private void RestartGame()
    {
        _game.SimulateProcessRestart();
        InitializeContentPacks();
    }

    private void InitializeContentPacks() => ContentPacks.Initialize(_host.Url, GameBoot.ContentPackFileReadersByFolder);
}
