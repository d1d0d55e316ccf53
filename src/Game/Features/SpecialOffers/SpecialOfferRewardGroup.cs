/*
 * Fills one package slot of an offer in a single pass: Initialize sorts the rewards into tiles,
 * sets lock, tick and badge, and then wires the button as a gift or as a purchase. Later taps on a
 * gift use only the popup, index and open state stored at that time. A second Initialize on the
 * same component would add further tiles and, for a gift, another click handler.
 */
namespace RibbonRoom;

/// <summary>One package of an offer.</summary>
public sealed class SpecialOfferRewardGroup : Component
{
    public Node RewardParent = null!,
        LockImage = null!,
        Tick = null!;
    public Node? Badge;
    public Label? BadgeText,
        MoreText;

    /// <summary>What the other packages cost together, crossed out.</summary>
    public Label? OldPurchaseText;

    public PurchaseButton PurchaseButton = null!;

    /// <summary>The button of a gift whose turn has not come.</summary>
    public Sprite? LockedFace;
    public Color LockedRim;

    public string RewardTile = "OfferReward";

    private SpecialOfferPopup _popup = null!;
    private int _index;
    /// <summary>
    /// True if the package before this one was claimed when Initialize ran; it isn't refreshed
    /// after that.
    /// </summary>
    private bool _isOpen;

    public void Initialize(SpecialOfferPopup popup, SpecialOffer offer, int index)
    {
        var (config, claimed) = (offer.Config, offer.Record.PackageClaimed);
        var package = config.Packages[index];
        // The saved record can make a package a gift even if its config doesn't mark it as free.
        bool isFree = package.IsFree || offer.Record.IsGift(index);
        (_popup, _index, _isOpen) = (popup, index, index > 0 && claimed[index - 1]);
        foreach (var prize in offer.Record.ContentsOf(config, index).Read().OrderBy(prize => PlaceOf(prize, package.RewardTypeOrder)))
        {
            var tile = Views.Create<BaseRewardImage>(RewardTile, RewardParent);
            PackageView.ShowReward(tile, prize);
        }

        LockImage.SetActive(isFree && !_isOpen);
        Tick.SetActive(claimed[index]);
        PurchaseButton.Node.SetActive(!claimed[index]);
        Badge?.SetActive(package.BadgeDiscount > 0);
        BadgeText?.Text = Written.Share(package.BadgeDiscount);
        MoreText?.Text = Localizer.Text(package.UseOffInsteadOfMore ? "key_off_badge" : "key_more_badge");
        if (isFree)
        {
            var label = PurchaseButton.Node.GetInChildren<Label>()!;
            label.Text = Localizer.Text("key_free");
            // Sprite and outline change together, and only if a locked sprite is set.
            if (!_isOpen && LockedFace != null)
                (PurchaseButton.Node.GetInChildren<Picture>()!.Sprite, label.Outline) = (LockedFace, LockedRim);
            PurchaseButton.Button.Clicked += TakeGift;
        }
        else if (package.GetBasePackage() is { } product)
        {
            // The purchase action is set only if a product was found; otherwise the button is left
            // as it is.
            PurchaseButton.SetButtonAction(_ => popup.Buy(package), product);
            // Compares by reference, so another package with equal contents still counts. For
            // packages at 3, 4 and 6, the first shows 10.
            decimal others = config.Packages.Where(other => other != package).Sum(other => other.GetBasePackage()?.GetPackagePrice() ?? 0);
            OldPurchaseText?.Node.SetActive(others > 0);
            OldPurchaseText?.Text = product.GetPurchasePrice(others);
        }
    }

    /// <summary>What the order does not name comes last.</summary>
    private static int PlaceOf(RewardEntry prize, List<TieredPackageRewardType> order)
    {
        int place = order.IndexOf(
            prize switch
            {
                { Kind: GameRewardType.RecurringEventCurrency } => TieredPackageRewardType.EventCurrency,
                { Kind: GameRewardType.Collectable, Id: (int)CollectableType.Gem } => TieredPackageRewardType.Gem,
                { Kind: GameRewardType.Collectable, Id: (int)CollectableType.Coin } => TieredPackageRewardType.Coin,
                { Kind: GameRewardType.Collectable } => TieredPackageRewardType.Energy,
                { Kind: GameRewardType.Booster } => TieredPackageRewardType.Booster,
                _ => TieredPackageRewardType.Item,
            }
        );
        // An unlisted kind has place -1 and moves to the end: with three kinds listed, it gets 3.
        return place < 0 ? order.Count : place;
    }

    private void TakeGift()
    {
        if (_isOpen)
            _popup.Give(_index);
        else
            ShopHandler.Warn(PurchaseButton.Node, "key_endlessfortune_warning");
    }
}
