/*
 * Drives gem-paid buttons with a balance one gem below the price on the button, and checks that
 * the shop popup opens, that the recorded event carries the full price and that no gem is spent.
 * All cases run in one game session, so each ends by closing its popups.
 */
namespace Tests.ScreensTests;

public sealed class ShortOfGemsTests : ScreenTest
{
    /// <summary>What is offered after the shop has to cover all of the price, and not only what she lacks.</summary>
    [Fact]
    public void WhateverSheCannotPayTheShopKnowsItsPrice()
    {
        Arrange(user => (user.Level, user.Energy) = (5, 100));
        var lacks = new Heard<PurchaseEvents.OpenShopForMissingGems>();
        foreach (
            var (item, place, button) in new[]
            {
                ("10_4 empty", Middle, "RechargeWithGemsButtonView"),
                ("11_5 jelly", Middle, "FreeItemWithGemsButton"),
                ("11_5 bubbled", Middle, "PopWithGemsButton"),
                ("", "EnergyPanel", "GemRefillButton"),
            }
        )
        {
            if (item != "")
                Game.PutItem(item, 3, 4);
            Settle();
            Tap(place);
            var texts = HeadlessEngine
                .FindVisibleNode(button)!
                .GetComponentsInChildren<Label>(activeOnly: true)
                .Select(label => label.Text);
            // Texts that are not whole numbers count as 0, so a price of 30 wins over a caption.
            var price = texts.Select(text => int.TryParse(text, out var gems) ? gems : 0).Max();
            User.Gem = price - 1;
            Tap(button);
            Assert.Equal((nameof(ShopPopup), price, price - 1), (Game.PopupName, lacks[^1].RequiredGems, User.Gem));
            // Five tries at most, so a popup that stays open cannot hang the test.
            for (var tries = 0; tries < 5 && Game.PopupName != "none"; tries++, Settle())
                Game.PressKey(Key.Escape);
        }
    }
}
