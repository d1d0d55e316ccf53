namespace Tests.ShopTests;

/// <summary>What ends while the shop is open leaves its shelves.</summary>
public sealed class OpenShopTests
{
    [Fact]
    public void AShelfGoesWithItsFeature()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ArriveForTour("home");
        var album = CardAlbumManager.Current!.CurrentAlbum!;
        album.StartAlbum();
        var starterPack = game.Master.BoardEntity.GetShopEntity().StarterPackEntity;
        (starterPack.StarterPackDisabled, starterPack.StarterPackFinishTime) = (false, DateUtils.GetCurrentMilliseconds() + 30_000);
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        game.RunFor(2);
        (Type Shelf, Action End)[] features =
        [
            (typeof(ShopStarterPackSection), () => Device.AdvanceVirtualTime(60)),
            (typeof(ShopCardSalesController), () => CardAlbumCheats.EndAlbum()),
            (typeof(ShopSeasonPassSection), () => game.ShiftClock(CurrentGame.Season!.RemainingMs / 1000 + 1)),
        ];
        foreach (var (shelf, end) in features)
        {
            Assert.Contains(shelf, Shelves());
            end();
            game.RunFor(1);
            Assert.DoesNotContain(shelf, Shelves());
            // The others stand there once, as before.
            Assert.Distinct(Shelves());
        }
        Assert.Equal(nameof(ShopPopup), game.PopupName);

        static IEnumerable<Type> Shelves() =>
            Node.Root.GetComponentsInChildren<ShopSection>(activeOnly: true).Select(shelf => shelf.GetType());
    }

    [Fact]
    public void TheDaysBundlesChangeUnderThePlayersEyes()
    {
        using var game = new ShopGame(developer: true).At(5);
        game.Click("ShopButton", "BundlesTab");
        var before = Shelf();
        game.ShiftClock(86_400);
        game.RunFor(1);
        var after = Shelf();
        Assert.NotEqual(before, after);
        Assert.Equal(IAPController.Instance!.GetActiveSegmentedDailyBundlePackages().Select(bundle => bundle.GetPriceText()), after);

        static List<string> Shelf() =>
            Node
                .Root.GetComponentInChildren<ShopDailyBundlesSection>()!
                .Shelf.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .ConvertAll(button => button.Node.GetComponentInChildren<Label>()!.Text);
    }
}
