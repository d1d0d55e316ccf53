/*
 * Runs a headless game with the shop open and checks that the shop follows changes made behind it.
 * One test ends three features in turn and expects each one's section to leave the node tree while
 * the popup stays. The other moves the clock by a day and expects other bundle prices. Both change
 * the state, let the game run for a second and then read the live nodes.
 */
namespace Tests.ShopTests;

/// <summary>The shop updates its sections while it is open.</summary>
public sealed class OpenShopTests
{
    [Fact]
    public void ShopSectionDisappearsWhenItsFeatureEnds()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartWithAllFeaturesAndGetPopups("home");
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        OfferStarterPackForThirtySeconds();
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        game.RunFor(2);

        AssertSectionDisappearsAfter(WaitUntilStarterPackHasEnded, typeof(ShopStarterPackSection));
        AssertSectionDisappearsAfter(() => CardAlbumCheats.EndAlbum(), typeof(ShopCardPackOffersSection));
        AssertSectionDisappearsAfter(WaitUntilSeasonHasEnded, typeof(ShopSeasonPassSection));
        Assert.Equal(nameof(ShopPopup), game.PopupName);

        // The pack ends 30 seconds after it was offered, so 60 more are past its end.
        static void WaitUntilStarterPackHasEnded() => Device.AdvanceVirtualTime(60);

        // The added second lands past the end even if the division drops a fraction: 1,500 ms left
        // gives a shift of at least 2 seconds.
        void WaitUntilSeasonHasEnded() => game.ShiftClock(CurrentGame.Season!.RemainingMs / 1000 + 1);

        void OfferStarterPackForThirtySeconds()
        {
            const int ThirtySeconds = 30_000;
            var starterPack = game.Master.PlayerSave.GetShopEntity().StarterPackEntity;
            starterPack.StarterPackDisabled = false;
            starterPack.StarterPackFinishTime = DateUtils.GetCurrentUnixMilliseconds() + ThirtySeconds;
        }

        void AssertSectionDisappearsAfter(Action endFeature, Type section)
        {
            // Without this check a section that had never been shown would pass as one that
            // disappeared.
            Assert.Contains(section, FindSections());
            endFeature();
            game.RunFor(1);
            Assert.DoesNotContain(section, FindSections());
            // An update must not leave an old section beside its replacement.
            Assert.Distinct(FindSections());
        }

        static IEnumerable<Type> FindSections() =>
            Node.Root.GetComponentsInChildren<ShopSection>(activeOnly: true).Select(section => section.GetType());
    }

    [Fact]
    public void DailyBundlesChangeAtMidnightInTheOpenShop()
    {
        using var game = new ShopTestGame(developer: true).StartAtLevel(5);
        game.TapEach("ShopButton", "BundlesTab");
        var pricesBefore = ReadPrices();

        const int OneDay = 86_400;
        game.ShiftClock(OneDay);
        game.RunFor(1);

        var pricesAfter = ReadPrices();
        // Had the day brought the same prices, a shop that never refreshed would pass the
        // comparison below.
        Assert.NotEqual(pricesBefore, pricesAfter);
        var activeBundles = IAPController.Instance!.GetTodaysDailyBundles();
        Assert.Equal(activeBundles.Select(bundle => bundle.GetPriceText()), pricesAfter);

        static List<string> ReadPrices() =>
            Node
                .Root.GetComponentInChildren<ShopDailyBundlesSection>()!
                .CardsParent.GetComponentsInChildren<PurchaseButton>(activeOnly: true)
                .ConvertAll(button => button.Node.GetComponentInChildren<Label>()!.Text);
    }
}
