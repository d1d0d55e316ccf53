using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public sealed class MissingGemsTests : ScreenTestBase
{
    /// <summary>An offer that follows the shop must cover the full price, not only the missing gems.</summary>
    [Fact]
    public void TheShopOpenedForMissingGemsKnowsTheFullPrice()
    {
        RestartWith(user => (user.Level, user.Energy) = (5, 100));
        var shopRequests = new RecordedEvents<PurchaseEvents.OpenShopForMissingGems>();
        foreach (
            var (item, place, button) in new[]
            {
                ($"{MakeupBag4} empty", MiddleCell, "RechargeWithGemsButtonView"),
                ($"{Makeup5} jelly", MiddleCell, "FreeItemWithGemsButton"),
                ($"{Makeup5} bubbled", MiddleCell, "PopWithGemsButton"),
                ("", "EnergyPanel", "GemRefillButton"),
            }
        )
        {
            if (item != "")
                Game.PutItem(item, 3, 4);
            WaitUntilIdle();
            Tap(place);
            var texts = HeadlessEngine
                .FindVisibleNode(button)!
                .GetComponentsInChildren<Label>(activeOnly: true)
                .Select(label => label.Text);
            var price = texts.Select(text => int.TryParse(text, out var gems) ? gems : 0).Max();
            User.Gem = price - 1;
            Tap(button);
            Assert.Equal(nameof(ShopPopup), Game.PopupName);
            Assert.Equal(price, shopRequests[^1].RequiredGems);
            Assert.Equal(price - 1, User.Gem);
            for (var tries = 0; tries < 5 && Game.PopupName != "none"; tries++, WaitUntilIdle())
                Game.PressKey(Key.Escape);
        }
    }
}
