/*
 * Watches the shop open and leave, and checks its scale, its alpha and the dim behind it. One test
 * looks at the first ten frames of the opening animation, the other stops the animation at once.
 * Both end in AssertShopIsFullyVisibleAndFadesOut, which expects an open shop and closes it.
 */
namespace Tests.PopupsTests;

/// <summary>Popups that fill the screen do not dim the room behind them.</summary>
public class FullScreenPopupTests : PopupTestBase
{
    [Fact]
    public void TheShopFadesInAndOutAtFullSizeWithoutDimmingTheRoomBehindIt()
    {
        var shop = OpenShop();
        for (int frame = 0; frame < 10; frame++)
        {
            Game.RunFrames();
            Assert.True(shop.Node.Scale.X >= 1, $"The shop is too small in frame {frame}");
            // Up to an alpha of 0.95 the room counts as visible through the shop, and only then is
            // a dimmed background an error.
            var isRoomBehindShopVisible = shop.Node.GetComponent<Group>()!.Alpha <= 0.95f;
            var isRoomDimmed = PopupStack.PopupBackgrounds.TopBackground!.DimPicture.Alpha != 0;
            Assert.False(isRoomBehindShopVisible && isRoomDimmed, $"The room behind the shop is dimmed in frame {frame}");
        }
        AssertShopIsFullyVisibleAndFadesOut(shop);
    }

    [Fact]
    public void TheShopIsFullyVisibleIfItsOpeningAnimationIsStopped()
    {
        var shop = OpenShop();
        shop.Node.KillTweens();
        AssertShopIsFullyVisibleAndFadesOut(shop);
    }

    private static ShopPopup OpenShop()
    {
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        return PopupManager.FindActivePopup<ShopPopup>()!;
    }

    private void AssertShopIsFullyVisibleAndFadesOut(ShopPopup shop)
    {
        Game.RunFor(1);
        Assert.Equal(Vector2.One, shop.Node.Scale);
        Assert.Equal(1f, shop.Node.GetComponent<Group>()!.Alpha);

        Game.PressKey(Key.Escape);
        Game.RunUntil(() => !PopupManager.IsAnyPopupActive(), 1);
        // After 0.1 seconds the picture must be partly faded, and 0.2 seconds later its node must
        // be gone. Single fails if there is no such picture, or more than one.
        Game.RunFor(0.1f);
        // A picture of the closed shop fades out in its place.
        var fadingShop = Node.Root.GetComponentsInChildren<Picture>(activeOnly: true).Single(picture => picture.Node.Name == "Farewell");
        Assert.InRange(fadingShop.Alpha, 0.05f, 0.95f);
        Assert.Equal(Vector2.One, fadingShop.Node.Scale);
        Assert.Equal(0f, PopupStack.PopupBackgrounds.FadingOutBackground.Alpha);
        Game.RunFor(0.2f);
        Assert.False(fadingShop.Node.IsAlive());
    }
}
