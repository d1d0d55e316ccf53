namespace Tests.ShopTests;

/// <summary>The shop updates its sections while it is open.</summary>
public sealed class OpenShopTests
{
    [Fact]
    public void ShopSectionDisappearsWhenItsFeatureEnds()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartWithAllFeaturesAndGetPopups("home");
        var album = CardAlbumManager.Current!.CurrentAlbum!;
        album.StartAlbum();
        var starterPack = game.Master.BoardEntity.GetShopEntity().StarterPackEntity;
        const int ThirtySeconds = 30_000;
        (starterPack.StarterPackDisabled, starterPack.StarterPackFinishTime) = (
            false,
            DateUtils.GetCurrentUnixMilliseconds() + ThirtySeconds
        );
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        game.RunFor(2);
        (Type Section, Action EndFeature)[] features =
        [
            (typeof(ShopStarterPackSection), () => Device.AdvanceVirtualTime(60)),
            (typeof(ShopCardPackOffersController), () => CardAlbumCheats.EndAlbum()),
            (typeof(ShopSeasonPassSection), () => game.ShiftClock(CurrentGame.Season!.RemainingMs / 1000 + 1)),
        ];
        foreach (var (section, endFeature) in features)
        {
            Assert.Contains(section, FindSections());
            endFeature();
            game.RunFor(1);
            Assert.DoesNotContain(section, FindSections());
            // No other section appears twice.
            Assert.Distinct(FindSections());
        }
        Assert.Equal(nameof(ShopPopup), game.PopupName);

        static IEnumerable<Type> FindSections() =>
            Node.Root.GetComponentsInChildren<ShopSection>(activeOnly: true).Select(section => section.GetType());
    }

    [Fact]
    public void DailyBundlesChangeAtMidnightInTheOpenShop()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        game.TapInOrder("ShopButton", "BundlesTab");
        var pricesBefore = ReadPrices();

        const int OneDay = 86_400;
        game.ShiftClock(OneDay);
        game.RunFor(1);

        var pricesAfter = ReadPrices();
        Assert.NotEqual(pricesBefore, pricesAfter);
        var activeBundles = IAPController.Instance!.GetActiveSegmentedDailyBundlePackages();
        Assert.Equal(activeBundles.Select(bundle => bundle.GetPriceText()), pricesAfter);

        static List<string> ReadPrices() =>
            Node
                .Root.GetComponentInChildren<ShopDailyBundlesSection>()!
                .CardsParent.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .ConvertAll(button => button.Node.GetComponentInChildren<Label>()!.Text);
    }
}
