namespace Tests.CardAlbumTests;

public sealed class StarShopTests : AlbumTest
{
    [Fact]
    public void ATapTooManyOnAnOpenedChestBuysNoOther()
    {
        Collect();
        Game.CallCheat("SetAlbumStars", "Count=1000");
        PopupManager.Open<CardCollectionStarStorePopup>(popup => popup.Initialize(Album));
        Settle();
        var buttons = Node.Root.GetAllInChildren<StarStoreChestContainer>().Select(chest => chest.BuyButton.Node).ToList();
        var (first, next) = (Camera.ToScreen(buttons[0].WorldRect.Center), Camera.ToScreen(buttons[1].WorldRect.Center));
        Game.Tap(first);
        Settle();
        var left = Record.StarCount;
        Assert.True(left < 1000);
        Game.Tap(first);
        Game.Step(2);
        Game.Tap(first);
        Game.Step(0.1f);
        Game.Tap(next);
        Settle();
        Assert.Equal((nameof(CardCollectionStarStorePopup), left), (Game.PopupName, Record.StarCount));
        Game.Tap(next);
        Settle();
        Assert.True(Record.StarCount < left);
    }

    [Fact]
    public void WhatIsInAPackStandsBelowItWhereThereIsRoom()
    {
        Collect();
        PopupManager.Open<CardCollectionStarStorePopup>(popup => popup.Initialize(Album));
        Settle();
        var pack = Node.Root.GetAllInChildren<BaseRewardImage>(activeOnly: true).First(image => image.InfoController.Bubble != null);
        foreach (var (y, isBelow) in new[] { (pack.Node.WorldPosition.Y, true), (Camera.CurrentView.Min.Y + 1, false) })
        {
            pack.Node.WorldPosition = pack.Node.WorldPosition.WithY(y);
            pack.InfoController.OnClicked();
            Game.Step(0.5f);
            var panel = pack.Node.GetInChildren<CardPackBubbleInfoController>()!.BackgroundImage.Node.WorldRect;
            Assert.Equal(isBelow, panel.Max.Y < pack.Node.WorldRect.Min.Y);
            Assert.Equal(!isBelow, panel.Min.Y > pack.Node.WorldRect.Max.Y);
        }
    }
}
