/*
 * Opens and closes the shop in two cases: with its opening animation, which is checked in ten
 * frames, or with its tweens stopped, which skips those frames. Both cases must reach full size
 * and alpha within a second and then share the checks of the fade-out.
 */
namespace Tests.PopupsTests;

/// <summary>A view in the place of the screen fades in and out: nothing shrinks over the room, and the room is never dimmed on the way.</summary>
public class FullScreenTests : PopupBench
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_shop_fades_in_and_out_at_full_size(bool isStopped)
    {
        var dims = Service.PopupBackgrounds;
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        var shop = PopupManager.FindActivePopup<ShopPopup>()!;
        if (isStopped)
            shop.Node.KillTweens();
        for (int frame = 0; frame < 10 && !isStopped; frame++)
        {
            Game.RunFrames();
            var alpha = shop.Node.GetComponent<Group>()!.Alpha;
            // A dimmed room is allowed only behind a nearly opaque shop: with a dim of 0.2, an
            // alpha of 0.5 fails and an alpha of 0.96 passes.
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
