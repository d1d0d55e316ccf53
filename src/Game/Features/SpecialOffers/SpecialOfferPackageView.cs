/*
 * Shows one package of an offer inside SpecialOfferPopup, either for sale or as a gift. The popup
 * calls Initialize, which reads the claimed flags, fills the reward tiles and sets up one of two
 * kinds of button. A purchase or a claim goes back to the popup, which carries it out. Initialize
 * should run once per view, because each call adds tiles and, for a gift, another click handler.
 */
namespace RibbonRoom;

public sealed class SpecialOfferPackageView : Component
{
    public Node RewardsParent = null!,
        LockImage = null!,
        CheckMark = null!;
    public Node? DiscountBadge;
    public Label? DiscountBadgeText,
        DiscountCaptionText;

    /// <summary>Shows the total price of the offer's other packages, crossed out.</summary>
    public Label? OldPriceText;

    public PurchaseButton PurchaseButton = null!;

    /// <summary>The sprite of the button on a gift that is still locked.</summary>
    public Sprite? LockedButtonSprite;
    /// <summary>
    /// Used only together with LockedButtonSprite; without that sprite a locked gift keeps its
    /// normal outline.
    /// </summary>
    public Color LockedTextOutline;

    public string RewardViewName = "OfferReward";

    private SpecialOfferPopup _popup = null!;
    private int _packageIndex;
    private bool _isGiftUnlocked;

    public void Initialize(SpecialOfferPopup popup, SpecialOffer offer, int packageIndex)
    {
        var package = offer.Config.Packages[packageIndex];
        var packageClaimed = offer.SavedOffer.PackageClaimed;
        bool isClaimed = packageClaimed[packageIndex];
        // A gift that the player has earned stays a gift, even if its package has a price in a newer config.
        bool isGift = package.IsFree || offer.SavedOffer.IsGiftClaimable(packageIndex);
        _popup = popup;
        _packageIndex = packageIndex;
        // A gift opens once the package before it is claimed, so the first package never counts as
        // unlocked. With claimed flags [true, false, false], index 1 is unlocked and index 2 is
        // locked. This must be set before the lock image and the gift button below use it.
        _isGiftUnlocked = packageIndex > 0 && packageClaimed[packageIndex - 1];
        ShowRewards(offer.SavedOffer.GetPackageContents(offer.Config, packageIndex), package.RewardTypeOrder);

        LockImage.SetActive(isGift && !_isGiftUnlocked);
        CheckMark.SetActive(isClaimed);
        PurchaseButton.Node.SetActive(!isClaimed);
        ShowDiscount(package);
        if (isGift)
            InitializeGiftButton();
        else
            InitializePurchaseButton(offer.Config, package);
    }

    private void ShowDiscount(SpecialOfferPackageConfig package)
    {
        DiscountBadge?.SetActive(package.BadgeDiscount > 0);
        DiscountBadgeText?.Text = NumberAndDateFormatter.FormatPercent(package.BadgeDiscount);
        DiscountCaptionText?.Text = Localizer.GetText(package.UseOffInsteadOfMore ? "key_off_badge" : "key_more_badge");
    }

    private void ShowRewards(PackageContents contents, List<SpecialOfferRewardKind> kindOrder)
    {
        // OrderBy is stable, so rewards of the same kind keep their order in the contents.
        foreach (var reward in contents.GetValidRewards().OrderBy(reward => GetRewardSortOrder(reward, kindOrder)))
        {
            var tile = ViewFactory.Create<RewardView>(RewardViewName, RewardsParent);
            ShopPackageView.ShowReward(tile, reward);
        }
    }

    private void InitializeGiftButton()
    {
        var label = PurchaseButton.Node.GetComponentInChildren<Label>()!;
        label.Text = Localizer.GetText("key_free");
        if (!_isGiftUnlocked && LockedButtonSprite != null)
        {
            PurchaseButton.Node.GetComponentInChildren<Picture>()!.Sprite = LockedButtonSprite;
            label.Outline = LockedTextOutline;
        }
        PurchaseButton.Button.Clicked += OnGiftClicked;
    }

    private void InitializePurchaseButton(SpecialOfferConfig offer, SpecialOfferPackageConfig package)
    {
        // Without a shop package, the button gets no action and the old price stays as it was.
        if (package.FindShopPackage() is not { } product)
            return;
        PurchaseButton.SetPackage(_ => _popup.BuyPackage(package), product);
        var otherPackages = offer.Packages.Where(other => other != package);
        // Packages that the shop doesn't have count as 0. With prices 5, 8 and 12, the package for
        // 5 shows 20; a sum of 0 hides the text.
        decimal priceOfOthers = otherPackages.Sum(other => other.FindShopPackage()?.GetStorePrice() ?? 0);
        OldPriceText?.Node.SetActive(priceOfOthers > 0);
        OldPriceText?.Text = product.GetPriceText(priceOfOthers);
    }

    /// <summary>Returns the position of a reward in the configured order. Kinds that are not in it come last.</summary>
    private static int GetRewardSortOrder(RewardEntry reward, List<SpecialOfferRewardKind> kindOrder)
    {
        // The Gem and Coin cases must precede the general Collectable case, which takes all other
        // collectables as Energy.
        var kind = reward switch
        {
            { Kind: RewardKind.RecurringEventCurrency } => SpecialOfferRewardKind.EventCurrency,
            { Kind: RewardKind.Collectable, Id: (int)CollectableType.Gem } => SpecialOfferRewardKind.Gem,
            { Kind: RewardKind.Collectable, Id: (int)CollectableType.Coin } => SpecialOfferRewardKind.Coin,
            { Kind: RewardKind.Collectable } => SpecialOfferRewardKind.Energy,
            { Kind: RewardKind.Booster } => SpecialOfferRewardKind.Booster,
            _ => SpecialOfferRewardKind.Item,
        };
        // IndexOf gives -1 for a kind that is not listed. With the order [Coin, Gem], a booster
        // gets 2 and follows both.
        int index = kindOrder.IndexOf(kind);
        return index < 0 ? kindOrder.Count : index;
    }

    private void OnGiftClicked()
    {
        if (_isGiftUnlocked)
            _popup.ClaimGift(_packageIndex);
        else
            ShopHelper.ShowWarningAtNode(PurchaseButton.Node, "key_endlessfortune_warning");
    }
}
