namespace Tests.CardAlbumTests;

public sealed class StarShopTests : AlbumTest
{
    [Fact]
    public void ATapTooManyOnAnOpenedChestBuysNoOther()
    {
        Collect();
        Game.CallCheat("SetAlbumStars", "Count=1000");
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Album));
        Settle();
        var buttons = Node.Root.GetComponentsInChildren<StarStoreChestView>().Select(chest => chest.BuyButton.Node).ToList();
        var (first, next) = (Camera.WorldToScreen(buttons[0].WorldRect.Center), Camera.WorldToScreen(buttons[1].WorldRect.Center));
        Game.Tap(first);
        Settle();
        var left = Record.StarCount;
        Assert.True(left < 1000);
        Game.Tap(first);
        Game.RunFor(2);
        Game.Tap(first);
        Game.RunFor(0.1f);
        Game.Tap(next);
        Settle();
        Assert.Equal((nameof(CardAlbumStarStorePopup), left), (Game.PopupName, Record.StarCount));
        Game.Tap(next);
        Settle();
        Assert.True(Record.StarCount < left);
    }

    [Fact]
    public void WhatIsInAPackStandsBelowItWhereThereIsRoom()
    {
        Collect();
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Album));
        Settle();
        var pack = Node
            .Root.GetComponentsInChildren<RewardView>(activeOnly: true)
            .First(image => image.TooltipController.TooltipContent != null);
        foreach (var (y, isBelow) in new[] { (pack.Node.WorldPosition.Y, true), (Camera.CurrentVisibleArea.Min.Y + 1, false) })
        {
            pack.Node.WorldPosition = pack.Node.WorldPosition.WithY(y);
            pack.TooltipController.OnClicked();
            Game.RunFor(0.5f);
            var panel = pack.Node.GetComponentInChildren<CardPackTooltip>()!.BackgroundImage.Node.WorldRect;
            Assert.Equal(isBelow, panel.Max.Y < pack.Node.WorldRect.Min.Y);
            Assert.Equal(!isBelow, panel.Min.Y > pack.Node.WorldRect.Max.Y);
        }
    }
}
