/*
 * Tries to buy four things with one gem too few and checks that the shop opens and is told the
 * whole price. Each round shows a button, reads its price, sets the gems, taps and closes the
 * popups again, so the next round starts from the board.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public sealed class MissingGemsTests : ScreenTestBase
{
    [Fact]
    public void TheRequestToOpenTheShopForMissingGemsContainsTheFullPrice()
    {
        RestartWithChangedSave(user => (user.Level, user.Energy) = (5, 100));
        var shopRequests = new RecordedBusEvents<PurchaseEvents.OpenShopForMissingGems>();

        Game.PutItem($"{MakeupBag4} empty", 3, 4);
        TapButtonWithTooFewGems(MiddleCell, "RechargeWithGemsButtonView");
        Game.PutItem($"{Makeup5} jelly", 3, 4);
        TapButtonWithTooFewGems(MiddleCell, "RemoveJellyWithGemsButton");
        Game.PutItem($"{Makeup5} bubbled", 3, 4);
        TapButtonWithTooFewGems(MiddleCell, "PopWithGemsButton");
        TapButtonWithTooFewGems("EnergyPanel", "GemRefillButton");

        void TapButtonWithTooFewGems(string placeThatShowsButton, string button)
        {
            WaitUntilIdle();
            Tap(placeThatShowsButton);
            var price = GetPriceOnButton(button);
            // With a price of 10 the player gets 9 gems. The request must then name 10, not the
            // missing 1, and the 9 gems must remain.
            User.Gem = price - 1;
            Tap(button);
            Assert.Equal(nameof(ShopPopup), Game.PopupName);
            Assert.Equal(price, shopRequests[^1].RequiredGems);
            Assert.Equal(price - 1, User.Gem);
            // Closes the shop and whatever lies beneath it, with at most five key presses.
            for (var tries = 0; tries < 5 && Game.PopupName != "none"; tries++, WaitUntilIdle())
                Game.PressKey(Key.Escape);
        }

        // The price is the only number on a button, or the highest one.
        static int GetPriceOnButton(string button) =>
            HeadlessEngine
                .FindVisibleNode(button)!
                .GetComponentsInChildren<Label>(activeOnly: true)
                .Max(label => int.TryParse(label.Text, out var number) ? number : 0);
    }
}
