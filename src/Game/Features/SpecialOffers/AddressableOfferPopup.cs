/*
 * Shows one offer's packages and hands over its gifts. Initialize has to come first, since the
 * tick and Give read the offer and record it stores. It gives each reward group its package, and a
 * group calls Give when its gift is taken. The record is the handler's own object, so what is
 * counted here is what the handler reads and saves.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>A special offer: something to buy, and gifts that follow it, or a choice of things.</summary>
public sealed class AddressableOfferPopup : BasePopup
{
    public CountdownBackgroundController Clock = null!;
    public Label DescriptionText = null!;
    public List<AddressableOfferPopupRewardGroup> RewardGroups = [];

    private AddressableOfferItemConfig _offer = null!;
    private AddressableOfferItemEntity _record = null!;
    private bool _isAutomatic;

    public override Action CloseAction => ClosePopupClick;

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public override string GetName() => _offer is null ? "addressable_offer" : $"{_offer.Type}_{_offer.FeatureName}";

    public void Initialize(AddressableOfferItemConfig offer, AddressableOfferItemEntity record, bool isAutomatic)
    {
        (_offer, _record, _isAutomatic) = (offer, record, isAutomatic);
        AddressableSpecialOfferHandler.Current!.OnShown(offer, record);
        (TitleText!.Text, DescriptionText.Text) = (offer.Title?.GetLocalizedString() ?? "", offer.Description?.GetLocalizedString() ?? "");
        // A package is open once the one before it is claimed: with claims of true, false, false,
        // packages 0 and 1 are open and 2 is not. The offer needs a package and a claim entry for
        // each group.
        foreach (var (index, group) in RewardGroups.Index())
            group.Initialize(this, offer.Packages[index], record.PackageClaimed[index], index == 0 || record.PackageClaimed[index - 1]);
    }

    /// <summary>A showing counts when the player has put it away.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (!_isAutomatic)
            return;
        _record.ShownCount++;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Hands over a gift, and makes way for its flight.</summary>
    internal void Give(AddressableOfferItemPackage package)
    {
        var payment = ShopTieredOfferPackage
            .ContentsOf(package)
            .Deliverable()
            .ToRewards()
            .Pay($"purchase_{package.SerializedPackageID}_{_offer.Type}");
        AddressableSpecialOfferHandler.Current!.Claim(_offer, _offer.Packages.IndexOf(package));
        // Claim may just have queued this offer again. Dismissing without the auto popup holds the
        // queue back until the flight's callback starts it.
        PopupManager.DismissPopupPreventAutoPopup(this);
        payment.Fly(() =>
        {
            PopupManager.InvokeForceTriggerPopups();
            PopupManager.InvokePopups();
        });
    }

    protected override void UpdateTick()
    {
        Clock.SetCountdown(Math.Max(0, _record.CalculatedEndTimeMillis - AddressableSpecialOfferHandler.Now));
        if (!_record.CheckValidityForTime())
            PopupManager.DismissPopupPreventAutoPopup(this);
    }
}
