/*
 * Checks that a disk without room costs the player neither progress nor purchases. The tests start
 * a HeadlessGame on a folder of their own and then either block writing with FillDisk and later
 * free it with MakeRoomOnDisk, or damage the latest save file between two runs. A simulated crash
 * and a new start then show what really reached the disk, because the state in memory is gone.
 * SmallDiskPath decides for the whole process whether the disk is really filled or writing is only
 * obstructed, so both helpers take the same branch.
 */
using Tests.ShopTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

/// <summary>
/// To test with a real full disk, mount a small one (<c>mount -t tmpfs -o size=3m tmpfs /mnt/small</c>) and set the environment variable
/// RIBBONROOM_SMALL_DISK to its path.
/// </summary>
public sealed class FullDiskTests : IDisposable
{
    private const string SaveErrorBannerPath = "SaveErrorBanner/Banner";

    private const string GemPackageId = "gems_1";
    private const int GemsInPackage = 80;

    /// <summary>
    /// Null selects the simulated variant: saves go to the temporary folder and FillDisk obstructs
    /// the files instead of using up space.
    /// </summary>
    private static readonly string? SmallDiskPath = Environment.GetEnvironmentVariable("RIBBONROOM_SMALL_DISK");

    /// <summary>
    /// xUnit creates a new instance for each test case, so the fresh GUID gives each case an empty
    /// folder. It must lie on the small disk if there is one, as the filler would not affect it
    /// elsewhere.
    /// </summary>
    private readonly string _saveFolder = Directory
        .CreateDirectory($"{SmallDiskPath ?? Path.GetTempPath()}/ribbonroom-{Guid.NewGuid():N}")
        .FullName;

    /// <param name="hasTutorials">True if a tutorial is open meanwhile, which must not block the warnings.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFullDiskCausesWarningsButNeitherStopsTheGameNorLosesProgress(bool hasTutorials)
    {
        using var game = new HeadlessGame(_saveFolder, hasTutorials: hasTutorials).Start();
        game.RunFor(5);
        // Both files are remembered before the disk is full. The later comparison fails if an
        // unsuccessful save has emptied, shortened or swapped one of them.
        var savedFiles = ReadSavedFiles();
        FillDisk(game);
        // The total after the restart is compared with this change alone, which relies on a new
        // player starting with 0 coins.
        const int NewCoins = 123;
        game.User.ChangeCoins(NewCoins);
        game.RunFor(5);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(SaveErrorBannerPath));
        Assert.Equal(savedFiles, ReadSavedFiles());
        AssertGameClosesOnlyAfterWarning(game);
        AssertTwoItemsCanBeMerged(game);

        MakeRoomOnDisk(game);
        game.RunFor(5);
        Assert.Null(HeadlessEngine.FindVisibleNode(SaveErrorBannerPath));
        Assert.True(App.CanClose());
        // The crash discards the memory, so the coins can only come from a file written in the
        // five seconds since there was room again.
        game.CrashAndRestart();
        Assert.Equal(NewCoins, game.User.Coin);

        string[] ReadSavedFiles() =>
            [PlayerDataFiles.ReadText(KeyValueStore.FileName)!, PlayerDataFiles.ReadText(KeyValueStore.PreviousFileName)!];
    }

    /// <summary>The first attempt to close the game only opens a warning.</summary>
    private static void AssertGameClosesOnlyAfterWarning(HeadlessGame game)
    {
        // CanClose is more than a query: this call is refused and leads to the popup, and the next
        // one, made while the popup is open, is accepted. Another call in between would change the
        // result.
        Assert.False(App.CanClose());
        game.RunFor(1);
        Assert.Equal(nameof(QuitPopup), game.PopupName);
        Assert.Equal(Localizer.GetText("key_quit_unsaved_desc"), PopupManager.FindActivePopup<QuitPopup>()!.DescriptionText.Text);
        Assert.True(App.CanClose());
        // The popup has to be gone before the caller goes on to drag items on the board.
        game.Tap("QuitPopup/GreenButton");
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
    }

    private static void AssertTwoItemsCanBeMerged(HeadlessGame game)
    {
        // Relies on the first board of a new player having two equal items in these cells. The
        // merged item stays in the target cell, 2,5.
        game.Drag("1,5", "2,5");
        game.RunFor(1);
        Assert.Equal(MakeupLevel2, game.FindItem(2, 5)!.Entity.ToString());
    }

    /// <summary>The first start creates the device ID, but cannot save it until the disk has room.</summary>
    [Fact]
    public void ANewPlayerCanPlayOnAFullDiskAndKeepsTheDeviceId()
    {
        using var game = new HeadlessGame(_saveFolder);
        // The disk is filled before Start, so that even the first attempt to write the ID fails.
        FillDisk(game);
        game.Start();
        var id = Device.Id;
        game.MergeTwoItems();
        Assert.Equal(id, Device.Id);

        MakeRoomOnDisk(game);
        game.RunFor(5);
        Assert.Equal(id, Device.Id);
        game.CrashAndRestart();
        Assert.Equal(id, Device.Id);
        Assert.Equal(id, Installation.DeviceId);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APurchaseIsConfirmedOnlyAfterItIsSaved(bool crashesBeforeSaving)
    {
        // The order is already waiting when the game connects to the store, so the gems arrive
        // without any purchase being made in the test.
        var store = new ScriptedPaymentStore { PurchasesReportedOnConnect = { new(GemPackageId, "t1") } };
        using var game = new HeadlessGame(_saveFolder);
        PlatformServices.Current.PaymentStoreFactory = () => store;
        game.Start();
        var gems = game.User.Gem;
        Assert.Empty(store.ConfirmedOrders);
        FillDisk(game);
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        game.RunFor(10);
        // The gems are granted in memory at once, while the confirmation waits for the disk.
        Assert.Equal(gems + GemsInPackage, game.User.Gem);
        Assert.Empty(store.ConfirmedOrders);

        if (crashesBeforeSaving)
        {
            // The granted gems are lost with the memory, but the unconfirmed order is reported
            // again at the next connection. The player must end with 80 more gems, not 0 or 160.
            game.SimulateCrash();
            MakeRoomOnDisk(game);
            // The new start gets the same store object, so ConfirmedOrders counts across the crash
            // and Assert.Single would notice a second confirmation.
            PlatformServices.Current.PaymentStoreFactory = () => store;
            game.Start();
        }
        else
            MakeRoomOnDisk(game);
        game.RunFor(10);
        Assert.Single(store.ConfirmedOrders);
        game.CrashAndRestart();
        Assert.Equal(gems + GemsInPackage, game.User.Gem);
    }

    [Fact]
    public void AConfirmedPurchaseIsLoadedFromThePreviousFileIfTheSaveInTheLatestFileIsUnreadable() =>
        AssertConfirmedPurchaseSurvivesDamage(latestFile =>
        {
            // The file remains valid JSON and only the entry with the player's save is broken, so
            // falling back must not depend on the whole file being unparsable.
            var texts = JsonUtils.Deserialize<Dictionary<string, string>>(File.ReadAllText(latestFile))!;
            texts["enc_BoardController"] = "unreadable";
            File.WriteAllText(latestFile, JsonUtils.SerializeWithRetries(texts));
        });

    [Fact]
    public void AConfirmedPurchaseIsLoadedFromThePreviousFileIfTheLatestFileIsEmpty() =>
        AssertConfirmedPurchaseSurvivesDamage(latestFile => File.WriteAllText(latestFile, ""));

    /// <summary>The payment store never reports a confirmed purchase again, so both files must contain it.</summary>
    private void AssertConfirmedPurchaseSurvivesDamage(Action<string> damageLatestFile)
    {
        var store = new ScriptedPaymentStore { PurchasesReportedOnConnect = { new(GemPackageId, "t1") } };
        using var game = new HeadlessGame(_saveFolder);
        PlatformServices.Current.PaymentStoreFactory = () => store;
        game.Start();
        var gems = game.User.Gem;
        // The crash follows directly on the confirmation, which leaves no time for a later save to
        // bring the gems into the second file.
        game.RunUntil(() => store.ConfirmedOrders.Count > 0);
        game.SimulateCrash();
        damageLatestFile(PlayerDataFiles.GetPath(KeyValueStore.FileName));
        // Only a new process reads the damaged file.
        game.SimulateCrash();
        game.Start();
        Assert.Equal(gems + GemsInPackage, game.User.Gem);
    }

    /// <summary>For example, linking an account replaces the local save.</summary>
    [Fact]
    public void APurchaseThatIsNotYetOnTheDiskIsGrantedAgainIfTheSaveIsReplaced()
    {
        var store = new ScriptedPaymentStore { PurchasesReportedOnConnect = { new(GemPackageId, "t1") } };
        using var game = new HeadlessGame(_saveFolder);
        PlatformServices.Current.PaymentStoreFactory = () => store;
        game.Start();
        var gemsBefore = game.User.Gem;
        // Text rather than a reference to the save, since the live object will change when the
        // gems are granted.
        var saveBeforePurchase = JsonUtils.SerializeWithRetries(game.GameRoot.PlayerSave);
        FillDisk(game);
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));

        // Further saving is disabled because the running game still holds the 80 gems and could
        // otherwise write them over the replaced save before the restart.
        StoredSaves.ReplaceSaveOnDisk(SaveKeys.Player, saveBeforePurchase, disablesFurtherSaving: true);
        game.GameRoot.GameRestart.RestartApp();
        MakeRoomOnDisk(game);
        game.RunFor(1);
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(10);

        // The replaced save lacks the first grant, so exactly one new grant is expected. A total
        // of 160 more would mean that the gems were carried over as well.
        Assert.Equal(gemsBefore + GemsInPackage, game.User.Gem);
        Assert.Single(store.ConfirmedOrders);
        game.CrashAndRestart();
        Assert.Equal(gemsBefore + GemsInPackage, game.User.Gem);
    }

    public void Dispose() => Directory.Delete(_saveFolder, recursive: true);

    private static void FillDisk(HeadlessGame game)
    {
        if (SmallDiskPath == null)
        {
            // A folder with this name prevents writing the file.
            foreach (var name in SavedFileNames)
                Directory.CreateDirectory($"{game.DataFolder}/{name}.new");
            return;
        }
        try
        {
            // A buffer size of 1 turns off buffering in FileStream, so a write that no longer fits
            // fails inside the loop. That IOException is the only way out of the loop and means
            // that the disk is full.
            using var filler = new FileStream($"{SmallDiskPath}/filler", FileMode.Append, FileAccess.Write, FileShare.None, 1);
            while (true)
                filler.Write(new byte[512]);
        }
        catch (IOException) { }
    }

    /// <summary>
    /// Call this only after FillDisk and once for each call of it: without a small disk,
    /// Directory.Delete throws if the folder is missing.
    /// </summary>
    private static void MakeRoomOnDisk(HeadlessGame game)
    {
        if (SmallDiskPath != null)
            File.Delete($"{SmallDiskPath}/filler");
        else
            foreach (var name in SavedFileNames)
                Directory.Delete($"{game.DataFolder}/{name}.new");
    }

    /// <summary>
    /// A file that is missing here could still be written in the simulated variant, and the tests
    /// would then not cover its failure.
    /// </summary>
    private static string[] SavedFileNames => [KeyValueStore.FileName, "device-id", "store-orders.json"];
}
