/*
 * Draws one shelf slot as a card and turns clicks into purchases. Initialize stores the slot and
 * its section, and UpdateSlotView then redraws everything from the slot's current state, so it can
 * be repeated after each sale. The slot does the paying and granting; the card only shows the
 * reward afterwards, or passes a lack of gems on to the section.
 */
namespace RibbonRoom;

public sealed class ShelfSlotView : Component
{
    private const float SoldOutSaturation = 0.25f,
        SoldOutAlpha = 0.55f;

    public RewardView RewardView = null!;
    public Label NameText = null!,
        RemainingStockText = null!;
    public Button BackgroundButton = null!,
        InfoButton = null!;
    public PriceButtonContent PriceButtonContent = null!;
    public Button PriceButton = null!;
    public NotificationBadge FreeItemBadge = null!;
    public Node FreeItemGlow = null!;

    private ShopShelfSection _section = null!;

    public ShelfSlot Slot { get; private set; } = null!;

    public void Initialize(ShelfSlot slot, ShopShelfSection section)
    {
        (Slot, _section) = (slot, section);
        UpdateSlotView();
    }

    public void UpdateSlotView()
    {
        // A free item that is sold out is no gift, so its glow and badge disappear with the last
        // piece.
        bool inStock = Slot.IsInStock(),
            isGift = inStock && Slot.PriceType == ShelfSlotPriceType.Free;
        ShopPackageView.ShowReward(RewardView, Slot.OfferedReward);
        RewardView.RewardImage.Saturation = inStock ? 1 : SoldOutSaturation;
        RewardView.RewardImage.Alpha = inStock ? 1 : SoldOutAlpha;
        NameText.Text = Slot.OfferedReward.Name;
        RemainingStockText.Text = inStock ? Localizer.GetText("key_left", Slot.RemainingStock) : Localizer.GetText("key_out_of_stock");
        RemainingStockText.Node.SetActive(Slot.ShowsRemainingStock);
        PriceButtonContent.ShowPrice(Slot);
        // Both ways to buy are blocked when sold out, because a click on the background can buy as
        // well. The info button stays usable.
        BackgroundButton.Interactable = PriceButton.Interactable = inStock;
        InfoButton.Node.SetActive(Slot.ShowInfoAction != null);
        FreeItemGlow.SetActive(isGift);
        if (isGift)
            FreeItemBadge.ShowHoppingBadge(showsText: false);
        else
            FreeItemBadge.HideBadge();
    }

    protected override void OnCreate()
    {
        BackgroundButton.Clicked += OnSlotClicked;
        PriceButton.Clicked += BuyReward;
        // The action is looked up at the click, so the handler can be registered before a slot is
        // set.
        InfoButton.Clicked += () => Slot.ShowInfoAction?.Invoke();
    }

    /// <summary>
    /// For an ad the reward is shown only after the ad has granted it, which may be well after the
    /// click.
    /// </summary>
    private void BuyReward() => Slot.BuyReward(Node, () => ShowGrantedReward(Slot), () => _section.OnNotEnoughGems(Node));

    /// <summary>Shows a reward that was bought, and scrolls the task strip to the place where a bought item waits.</summary>
    public static void ShowGrantedReward(ShelfSlot slot)
    {
        RewardPresentationOpener.OpenRewardPresentation(slot);
        // The booster buttons exist only while the board scene does, hence the null check.
        if (slot.OfferedReward.Kind == RewardKind.Booster)
            BoardSceneController.Instance?.BoardScreenView.BoosterTray.UpdateButtons();
        // Only items wait at the task strip, so other rewards need no scrolling.
        if (slot.OfferedReward.Kind != RewardKind.Item)
            return;
        EventRaiser.RequestRewardsAreaUpdate();
        // The places are updated before scrolling, so that the strip scrolls to where the new item
        // is.
        CurrentGame.TaskStrip?.UpdatePlaces();
        CurrentGame.TaskStrip?.ScrollToEntry();
    }

    /// <summary>
    /// Handles a click on the card outside the price button. If the item costs gems, the click only shows its details. Otherwise it buys
    /// the item.
    /// </summary>
    private void OnSlotClicked()
    {
        // Free and ad items cost no gems, so a click anywhere on the card may buy them. A gem item
        // without details makes its price jump instead, pointing to the button that does buy.
        if (Slot.PriceType != ShelfSlotPriceType.Gem)
            BuyReward();
        else if (Slot.ShowInfoAction is { } showInfo)
            showInfo();
        else
            AnimationPreset.GetByName("Punch").StartAnimation(PriceButtonContent.Node);
    }
}
