namespace Tests.PopupsTests;

/// <summary>Popups that fill the screen fade in and out. They do not shrink, and the room behind them is not dimmed.</summary>
public class FullScreenPopupTests : PopupTestBase
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheShopFadesInAndOutAtFullSize(bool isAnimationStopped)
    {
        var dims = PopupService.PopupBackgrounds;
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        var shop = PopupManager.FindActivePopup<ShopPopup>()!;
        if (isAnimationStopped)
            shop.Node.KillTweens();
        for (int frame = 0; frame < 10 && !isAnimationStopped; frame++)
        {
            Game.RunFrames();
            var alpha = shop.Node.GetComponent<Group>()!.Alpha;
            Assert.True(shop.Node.Scale.X >= 1 && (alpha > 0.95f || dims.TopBackground!.DimPicture.Alpha == 0), $"Frame {frame}");
        }
        Game.RunFor(1);
        Assert.Equal((Vector2.One, 1f), (shop.Node.Scale, shop.Node.GetComponent<Group>()!.Alpha));

        Game.PressKey(Key.Escape);
        Game.RunUntil(() => !PopupManager.IsAnyPopupActive(), 1);
        Game.RunFor(0.1f);
        var leaving = Node.Root.GetComponentsInChildren<Picture>(activeOnly: true).Single(picture => picture.Node.Name == "Farewell");
        Assert.InRange(leaving.Alpha, 0.05f, 0.95f);
        Assert.Equal((Vector2.One, 0f), (leaving.Node.Scale, dims.FadingOutBackground.Alpha));
        Game.RunFor(0.2f);
        Assert.False(leaving.Node.IsAlive());
    }
}
