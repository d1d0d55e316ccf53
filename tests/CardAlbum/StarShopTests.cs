/*
 * Drives the star shop popup of the card album with simulated taps and checks star counts and
 * tooltip rectangles. Both tests set up the album, open the popup on it and wait until the game is
 * idle before they look up nodes, since they need final positions. The purchase test detects a
 * purchase only by a drop in the saved star count.
 */
namespace Tests.CardAlbumTests;

public sealed class StarShopTests : CardAlbumTestBase
{
    [Fact]
    public void TapsThatOpenABoughtChestDoNotBuyAnotherChest()
    {
        const int StarsBeforePurchase = 1000;
        SetUpAlbum();
        Game.CallCheat("SetAlbumStars", $"Count={StarsBeforePurchase}");
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Album));
        WaitUntilIdle();
        var buttons = Node.Root.GetComponentsInChildren<StarStoreChestView>().Select(chest => chest.BuyButton.Node).ToList();
        // The screen points are stored before the first tap, so later taps hit the same spots even
        // while an opened chest covers the buttons.
        var (firstChest, secondChest) = (
            Camera.WorldToScreen(buttons[0].WorldRect.Center),
            Camera.WorldToScreen(buttons[1].WorldRect.Center)
        );
        Game.Tap(firstChest);
        WaitUntilIdle();
        var starsAfterPurchase = AlbumSave.StarCount;
        Assert.True(starsAfterPurchase < StarsBeforePurchase);

        // These taps open the chest, which covers the shop, and close its animation.
        Game.Tap(firstChest);
        Game.RunFor(2);
        Game.Tap(firstChest);
        // The short wait makes the next tap arrive just after the closing tap. Waiting until idle
        // here would no longer test that moment.
        Game.RunFor(0.1f);
        Game.Tap(secondChest);
        WaitUntilIdle();
        Assert.Equal(nameof(CardAlbumStarStorePopup), Game.PopupName);
        Assert.Equal(starsAfterPurchase, AlbumSave.StarCount);

        // The same point buys a chest once the game is idle, so the earlier tap did not fail
        // because it missed the button or because stars were lacking.
        Game.Tap(secondChest);
        WaitUntilIdle();
        Assert.True(AlbumSave.StarCount < starsAfterPurchase);
    }

    [Fact]
    public void ThePackTooltipIsBelowThePackUnlessThePackIsAtTheBottomOfTheScreen()
    {
        SetUpAlbum();
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Album));
        WaitUntilIdle();
        var pack = Node
            .Root.GetComponentsInChildren<RewardView>(activeOnly: true)
            .First(image => image.TooltipOpener.TooltipContent != null);
        // World Y grows upwards, so a tooltip below the pack has its top edge under the pack's
        // bottom edge.
        var tooltip = OpenTooltip();
        Assert.True(tooltip.Max.Y < pack.Node.WorldRect.Min.Y, "The tooltip must be below the pack.");
        Assert.False(tooltip.Min.Y > pack.Node.WorldRect.Max.Y);

        // One unit above the lower edge of the visible area, the pack leaves no room for a tooltip
        // beneath it.
        pack.Node.WorldPosition = pack.Node.WorldPosition.WithY(Camera.CurrentVisibleArea.Min.Y + 1);
        tooltip = OpenTooltip();
        Assert.True(tooltip.Min.Y > pack.Node.WorldRect.Max.Y, "At the bottom of the screen, the tooltip must be above the pack.");
        Assert.False(tooltip.Max.Y < pack.Node.WorldRect.Min.Y);

        Rect OpenTooltip()
        {
            pack.TooltipOpener.OnClicked();
            Game.RunFor(0.5f);
            return pack.Node.GetComponentInChildren<CardPackTooltip>()!.BackgroundImage.Node.WorldRect;
        }
    }
}
