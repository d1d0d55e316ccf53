using Tests.ShopTests;

namespace Tests.StartupTests;

/// <summary>
/// Writing fails as on a full disk. To try it with one, mount a small one (<c>mount -t tmpfs -o size=3m tmpfs /mnt/small</c>) and
/// name it in the environment variable below.
/// </summary>
public sealed class FullDiskTests : IDisposable
{
    private const string Notice = "SaveErrorBanner/Banner";

    private static readonly string? SmallDisk = Environment.GetEnvironmentVariable("RIBBONROOM_SMALL_DISK");

    private readonly string _folder = Directory
        .CreateDirectory($"{SmallDisk ?? Path.GetTempPath()}/ribbonroom-{Guid.NewGuid():N}")
        .FullName;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePlayerIsToldUntilThereIsRoomAgainAndNothingIsLost(bool isLearning)
    {
        using var game = new HeadlessGame(_folder, hasTutorials: isLearning).Start();
        game.RunFor(5);
        var saves = Saves();
        Fill(game);
        game.User.ChangeCoin(123);
        game.RunFor(5);
        Assert.NotNull(HeadlessEngine.FindVisibleNode(Notice));
        // What there is stays until something can take its place.
        Assert.Equal(saves, Saves());

        // Closing warns once.
        Assert.False(App.CanClose());
        game.RunFor(1);
        Assert.Equal(nameof(QuitPopup), game.PopupName);
        Assert.Equal(Localizer.GetText("key_quit_unsaved_desc"), PopupManager.FindActivePopup<QuitPopup>()!.DescriptionText.Text);
        Assert.True(App.CanClose());
        game.Tap("QuitPopup/GreenButton");
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);
        game.Drag("1,5", "2,5");
        game.RunFor(1);
        Assert.Equal("11_2", game.FindItem(2, 5)!.Entity.ToString());

        Free(game);
        game.RunFor(5);
        Assert.Null(HeadlessEngine.FindVisibleNode(Notice));
        Assert.True(App.CanClose());
        game.Crash();
        Assert.Equal(123, game.User.Coin);

        string[] Saves() => [DataFiles.ReadText(Store.FileName)!, DataFiles.ReadText(Store.PreviousFileName)!];
    }

    [Fact]
    public void ANewPlayerCanPlayWithoutAnyRoom()
    {
        using var game = new HeadlessGame(_folder);
        Fill(game);
        game.Start();
        var id = Device.Id;
        game.Merge();
        Assert.Equal(id, Device.Id);

        Free(game);
        game.RunFor(5);
        Assert.Equal(id, Device.Id);
        game.Crash();
        Assert.Equal((id, id), (Device.Id, MasterController.GetDeviceUniqueIdentifier()));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APurchaseIsConfirmedOnlyWhenItIsSaved(bool isCrashedBefore)
    {
        var store = new ScriptedStore { PaidEarlier = { new("gems_1", "t1") } };
        using var game = new HeadlessGame(_folder);
        IAPController.PlatformStoreFactory = () => store;
        game.Start();
        var gems = game.User.Gem;
        Assert.Empty(store.Confirmed);
        Fill(game);
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        game.RunFor(10);
        Assert.Equal((gems + 80, 0), (game.User.Gem, store.Confirmed.Count));

        if (isCrashedBefore)
        {
            game.SimulateCrash();
            Free(game);
            IAPController.PlatformStoreFactory = () => store;
            game.Start();
        }
        else
            Free(game);
        game.RunFor(10);
        Assert.Single(store.Confirmed);
        game.Crash();
        Assert.Equal(gems + 80, game.User.Gem);
    }

    /// <summary>A store that has the game's word reports an order no more, so a damaged copy must not be the only one with the goods.</summary>
    [Theory]
    [InlineData("spoilt", false)]
    [InlineData("", true)]
    public void AConfirmedPurchaseIsInBothCopiesOfTheSave(string damage, bool isWholeFile)
    {
        var store = new ScriptedStore { PaidEarlier = { new("gems_1", "t1") } };
        using var game = new HeadlessGame(_folder);
        IAPController.PlatformStoreFactory = () => store;
        game.Start();
        var gems = game.User.Gem;
        game.RunUntil(() => store.Confirmed.Count > 0);
        game.SimulateCrash();
        var path = DataFiles.GetPath(Store.FileName);
        var texts = JsonUtils.Deserialize<Dictionary<string, string>>(File.ReadAllText(path))!;
        texts["enc_BoardController"] = damage;
        File.WriteAllText(path, isWholeFile ? damage : JsonUtils.SerializeWithRetries(texts));
        game.SimulateCrash();
        game.Start();
        Assert.Equal(gems + 80, game.User.Gem);
    }

    /// <summary>As when an account is linked: the record that got the goods is never saved.</summary>
    [Fact]
    public void APurchaseThatFoundNoRoomIsGrantedToTheRecordThatTakesThePlaceOfItsOwn()
    {
        var store = new ScriptedStore { PaidEarlier = { new("gems_1", "t1") } };
        using var game = new HeadlessGame(_folder);
        IAPController.PlatformStoreFactory = () => store;
        game.Start();
        var (gems, other) = (game.User.Gem, JsonUtils.SerializeWithRetries(game.Master.BoardEntity));
        Fill(game);
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        JsonUtils.ReplaceSaveAndFlush(MasterController.MainBoardLabel, other, lockSave: true);
        game.Master.RestartApp();
        Free(game);
        game.RunFor(1);
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(10);
        Assert.Equal((gems + 80, 1), (game.User.Gem, store.Confirmed.Count));
        game.Crash();
        Assert.Equal(gems + 80, game.User.Gem);
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private static void Fill(HeadlessGame game)
    {
        if (SmallDisk == null)
        {
            // Where a folder has the name, no new file can be begun.
            foreach (var name in Written)
                Directory.CreateDirectory($"{game.DataFolder}/{name}.new");
            return;
        }
        try
        {
            using var filler = new FileStream($"{SmallDisk}/filler", FileMode.Append, FileAccess.Write, FileShare.None, 1);
            while (true)
                filler.Write(new byte[512]);
        }
        catch (IOException) { }
    }

    private static void Free(HeadlessGame game)
    {
        if (SmallDisk != null)
            File.Delete($"{SmallDisk}/filler");
        else
            foreach (var name in Written)
                Directory.Delete($"{game.DataFolder}/{name}.new");
    }

    private static string[] Written => [Store.FileName, "device-id", "store-orders.json"];
}
