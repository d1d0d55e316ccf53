/*
 * Runs the pass offer within the popup, from its preparation to the purchase or the way back.
 * Initialize calls PrepareOffer for GOLD_PASS_PURCHASE alone, while the last chance content also
 * buys through ProcessGoldPassPurchase. CloseClicked ends an offer with LeaveOffer.
 */
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;
using Prefix = RibbonRoom.ReportEvent.TriggerPrefix;

namespace RibbonRoom;

// Selling a pass. Where a purchase ends well, the thank-you popup takes this one's place.
public sealed partial class SeasonPassGenericPopup : IEventReceiver<CanvasEvent.LastChancePurchased>
{
    private string _purchaseTrigger = "";

    public void ProcessGoldPassPurchase(PassType type, Node button)
    {
        // Without a package or a platform ID there is nothing to buy, and the tap stays silent.
        if (Season.GetPackage(type)?.GetPlatformBasedPackageID() is not { } id)
            return;
        SoundRaiser.RaiseButtonPress();
        if (IAPController.Instance!.IsPurchasableThrowWarning(id, button))
            IAPController.Instance?.Buy(new(id, IsMeta: Live.IsHomeShown, Trigger: _purchaseTrigger));
    }

    public void OnEvent(CanvasEvent.LastChancePurchased e)
    {
        // Other contents ignore the event. Going straight to PayAndMoveOn skips the confirmation
        // that CloseClicked opens for a last chance.
        if (_type == SeasonPassGenericContent.LAST_CHANCE)
            PayAndMoveOn();
    }

    private void PrepareOffer()
    {
        Node.Add<BubblePause>();
        // OfType drops missing packages, so the IDs on offer are joined by "_" without gaps.
        Detail = string.Join(
            '_',
            new[] { Season.GetPackage(PassType.GoldPass), Season.SellsSuperPass ? Season.GetPackage(PassType.SuperPass) : null }
                .OfType<ShopSeasonPassPackage>()
                .Select(package => package.GetPlatformBasedPackageID())
        );
        // The first match wins, so an event's energy shop outranks a given trigger. A default
        // origin matches nothing and ends at Meta.
        _purchaseTrigger =
            _origin.IsEnergyShop && Live.ShownBoard?.BoardData.EventData is { } data ? $"event_{data.EventTag}_energy"
            : _origin.GoldPassTrigger is { Length: > 0 } given ? given
            : _origin.IsEnergyShop ? Prefix.Energy.Value
            : _origin.IsPopup ? Prefix.Shop.Value
            : Prefix.Meta.Value;
    }

    /// <summary>A player who does not buy finds herself where she came from.</summary>
    private void LeaveOffer()
    {
        PopupManager.DismissPopupPreventAutoPopup(this);
        // Also ends here for a pass holder who declines the super pass.
        if (Record.IsPaid)
            return;
        if (_origin.IsShopPopup)
            ShopPopup.Open(new(IsUserClick: false, IsShopIconClick: true, IsReturn: true));
        else if (_origin is { IsPopup: true, IsEnergyShop: true })
            EnergyPopup.Open(byItself: true);
    }
}
