/*
 * Taps gem-paid buttons on the board and in the energy popup while the player is one gem short,
 * and checks that the shop opens for the full price and leaves her gems alone. The cases share one
 * session: each places its item in the same middle cell, and the helper closes the popups before
 * the next case starts.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public sealed class TooFewGemsTests : ScreenTestBase
{
    [Fact]
    public void TheShopOpensForTheFullPriceAndNotOnlyForTheMissingGems()
    {
        RestartWithChangedSave(user => (user.Level, user.Energy) = (5, 100));

        PutItemInMiddleCell($"{MakeupBagLevel4} empty");
        TapButtonWithTooFewGems(MiddleCell, "RechargeSpawnerWithGemsButtonView");
        PutItemInMiddleCell($"{MakeupLevel5} jelly");
        TapButtonWithTooFewGems(MiddleCell, "RemoveJellyWithGemsButton");
        PutItemInMiddleCell($"{MakeupLevel5} bubbled");
        TapButtonWithTooFewGems(MiddleCell, "PopWithGemsButton");
        TapButtonWithTooFewGems("EnergyPanel", "GemRefillButton");

        void PutItemInMiddleCell(string item) => Game.PutItem(item, 3, 4);

        void TapButtonWithTooFewGems(string placeThatShowsButton, string button)
        {
            WaitUntilIdle();
            Tap(placeThatShowsButton);
            var price = GetPriceOnButton(button);
            // With a price of 30 she has 29 gems. A shop that asked for the missing gems would
            // then report 1 instead of 30.
            User.Gem = price - 1;
            Tap(button);
            Assert.Equal(nameof(ShopPopup), Game.PopupName);
            Assert.Equal(price, PopupManager.FindPopupInTopLayer<ShopPopup>()!.ShopOpenReason.RequiredGems);
            Assert.Equal(price - 1, User.Gem);
            // The limit of five keeps a popup that ignores Escape from looping forever.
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
