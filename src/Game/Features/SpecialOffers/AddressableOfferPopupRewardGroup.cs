/*
 * Draws one package of an offer's popup, with its rewards, its lock or tick, and a button that
 * sells it or gives it away. A click on a gift goes back to the popup's Give if the package is
 * open, and otherwise warns the player.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>One package of a special offer.</summary>
public sealed class AddressableOfferPopupRewardGroup : Component
{
    public Node RewardParent = null!,
        LockImage = null!,
        Tick = null!;
    public PurchaseButton PurchaseButton = null!;
    public string RewardTile = "OfferReward";

    private AddressableOfferItemPackage _package = null!;
    private AddressableOfferPopup _popup = null!;
    private bool _isOpen;

    /// <param name="isOpen">The package before it is claimed.</param>
    public void Initialize(AddressableOfferPopup popup, AddressableOfferItemPackage package, bool isClaimed, bool isOpen)
    {
        (_popup, _package, _isOpen) = (popup, package, isOpen);
        // A second Initialize would add these tiles and the gift's click handler once more.
        foreach (var reward in ShopTieredOfferPackage.ContentsOf(package).Deliverable().ToRewards())
            PackageView.ShowReward(Views.Create<BaseRewardImage>(RewardTile, RewardParent), reward);
        // Only a gift is held back by the package before it; a paid one gets its purchase action
        // whether it is open or not.
        LockImage.SetActive(package.IsFree && !isOpen);
        Tick.SetActive(isClaimed);
        PurchaseButton.Node.SetActive(!isClaimed);
        if (package.IsFree)
        {
            PurchaseButton.Node.GetInChildren<Label>()!.Text = Localizer.Text("key_free");
            PurchaseButton.Button.Clicked += TakeGift;
        }
        else if (
            IAPController.GetIAPConfig().Packages.Find(each => each.SerializedAndroidPackageID == package.SerializedPackageID) is
            { } product
        )
            PurchaseButton.SetButtonAction(PurchaseButton.Buy, product);
    }

    private void TakeGift()
    {
        if (_isOpen)
            _popup.Give(_package);
        else
            ShopHandler.Warn(PurchaseButton.Node, "key_endlessfortune_warning");
    }
}
