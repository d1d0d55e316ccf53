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
}
