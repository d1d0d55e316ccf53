namespace Tests.ShopTests;

/// <summary>What ends while the shop is open leaves its shelves.</summary>
public sealed class OpenShopTests
{
    [Fact]
    public void AShelfGoesWithItsFeature()
    {
        using var game = new HeadlessGame(developer: true);
        game.ArriveForTour("home");
        var album = CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!;
        album.StartCollection();
        var starterPack = game.Master.BoardEntity.GetShopEntity().StarterPackEntity;
        (starterPack.StarterPackDisabled, starterPack.StarterPackFinishTime) = (false, DateUtils.CurrentMillisecond() + 30_000);
        ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true));
        game.Step(2);
        (Type Shelf, Action End)[] features =
        [
            (typeof(ShopStarterPackController), () => Device.Advance(60)),
            (typeof(ShopCardSalesController), () => CardAlbumCheats.EndAlbum()),
            (typeof(ShopSeasonPassController), () => game.MoveClock(CurrentGame.Season!.RemainingTime / 1000 + 1)),
        ];
        foreach (var (shelf, end) in features)
        {
            Assert.Contains(shelf, Shelves());
            end();
            game.Step(1);
            Assert.DoesNotContain(shelf, Shelves());
            // The others stand there once, as before.
            Assert.Distinct(Shelves());
        }
        Assert.Equal(nameof(ShopPopup), game.PopupName);

        static IEnumerable<Type> Shelves() =>
            Node.Root.GetAllInChildren<ShopBaseUIPartController>(activeOnly: true).Select(shelf => shelf.GetType());
    }

    [Fact]
    public void TheDaysBundlesChangeUnderThePlayersEyes()
    {
        using var game = new ShopGame(developer: true).At(5);
        game.Click("ShopButton", "BundlesTab");
        var before = Shelf();
        game.MoveClock(86_400);
        game.Step(1);
        var after = Shelf();
        Assert.NotEqual(before, after);
        Assert.Equal(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages().Select(bundle => bundle.GetPurchasePrice()), after);

        static List<string> Shelf() =>
            Node
                .Root.GetInChildren<ShopDailyBundlesController>()!
                .Shelf.GetAllInChildren<PurchaseButton>(activeOnly: true)
                .ConvertAll(button => button.Node.GetInChildren<Label>()!.Text);
    }
}
