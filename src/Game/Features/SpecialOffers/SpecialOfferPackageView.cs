namespace RibbonRoom;

/// <summary>One package of an offer.</summary>
public sealed class SpecialOfferPackageView : Component
{
    public Node RewardsParent = null!,
        LockImage = null!,
        CheckMark = null!;
    public Node? DiscountBadge;
    public Label? BadgeText,
        MoreText;

    /// <summary>What the other packages cost together, crossed out.</summary>
    public Label? OldPriceText;

    public PurchaseButton PurchaseButton = null!;

    /// <summary>The button of a gift whose turn has not come.</summary>
    public Sprite? LockedButtonSprite;
    public Color LockedTextOutline;

    public string RewardViewName = "OfferReward";

    private SpecialOfferPopup _popup = null!;
    private int _packageIndex;
    private bool _isGiftUnlocked;

    public void Initialize(SpecialOfferPopup popup, SpecialOffer offer, int index)
    {
        var (config, claimed) = (offer.Config, offer.SavedOffer.PackageClaimed);
        var package = config.Packages[index];
        bool isFree = package.IsFree || offer.SavedOffer.IsGiftClaimable(index);
        (_popup, _packageIndex, _isGiftUnlocked) = (popup, index, index > 0 && claimed[index - 1]);
        foreach (
            var prize in offer
                .SavedOffer.GetPackageContents(config, index)
                .GetValidEntries()
                .OrderBy(prize => GetSortOrder(prize, package.RewardTypeOrder))
        )
        {
            var tile = Views.Create<RewardView>(RewardViewName, RewardsParent);
            PackageView.ShowReward(tile, prize);
        }

        LockImage.SetActive(isFree && !_isGiftUnlocked);
        CheckMark.SetActive(claimed[index]);
        PurchaseButton.Node.SetActive(!claimed[index]);
        DiscountBadge?.SetActive(package.BadgeDiscount > 0);
        BadgeText?.Text = Written.FormatPercent(package.BadgeDiscount);
        MoreText?.Text = Localizer.GetText(package.UseOffInsteadOfMore ? "key_off_badge" : "key_more_badge");
        if (isFree)
        {
            var label = PurchaseButton.Node.GetComponentInChildren<Label>()!;
            label.Text = Localizer.GetText("key_free");
            if (!_isGiftUnlocked && LockedButtonSprite != null)
                (PurchaseButton.Node.GetComponentInChildren<Picture>()!.Sprite, label.Outline) = (LockedButtonSprite, LockedTextOutline);
            PurchaseButton.Button.Clicked += OnGiftClicked;
        }
        else if (package.GetShopPackage() is { } product)
        {
            PurchaseButton.SetPackage(_ => popup.Buy(package), product);
            decimal others = config.Packages.Where(other => other != package).Sum(other => other.GetShopPackage()?.GetStorePrice() ?? 0);
            OldPriceText?.Node.SetActive(others > 0);
            OldPriceText?.Text = product.GetPriceText(others);
        }
    }

    /// <summary>What the order does not name comes last.</summary>
    private static int GetSortOrder(RewardEntry reward, List<SpecialOfferRewardKind> order)
    {
        int place = order.IndexOf(
            reward switch
            {
                { Kind: GameRewardType.RecurringEventCurrency } => SpecialOfferRewardKind.EventCurrency,
                { Kind: GameRewardType.Collectable, Id: (int)CollectableType.Gem } => SpecialOfferRewardKind.Gem,
                { Kind: GameRewardType.Collectable, Id: (int)CollectableType.Coin } => SpecialOfferRewardKind.Coin,
                { Kind: GameRewardType.Collectable } => SpecialOfferRewardKind.Energy,
                { Kind: GameRewardType.Booster } => SpecialOfferRewardKind.Booster,
                _ => SpecialOfferRewardKind.Item,
            }
        );
        return place < 0 ? order.Count : place;
    }

    private void OnGiftClicked()
    {
        if (_isGiftUnlocked)
            _popup.ClaimGift(_packageIndex);
        else
            ShopHelper.ShowWarning(PurchaseButton.Node, "key_endlessfortune_warning");
    }
}
