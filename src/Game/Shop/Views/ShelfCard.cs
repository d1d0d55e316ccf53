/*
 * Shows one shelf slot and turns taps into purchases or item information. Initialize stores the
 * slot and its section and draws the card; the section calls Refresh again when something is sold.
 * A purchase runs through the slot's own Buy, which receives one callback for the gain and one for
 * a lack of gems, the latter passed on to the section.
 */
namespace RibbonRoom;

/// <summary>The card of one slot of a shelf.</summary>
public sealed class ShelfCard : Component
{
    /// <summary>
    /// A sold-out reward stays visible but is drawn paler, at a quarter of its saturation and 55%
    /// alpha.
    /// </summary>
    private const float SoldOutSaturation = 0.25f,
        SoldOutAlpha = 0.55f;

    public BaseRewardImage Reward = null!;
    public Label NameText = null!,
        CountLeft = null!;
    public Button BackgroundButton = null!,
        InfoButton = null!;
    public PriceTag Price = null!;
    public Button PriceButton = null!;
    public NotificationBadge NotificationIcon = null!;
    public Node FreeLight = null!;

    private ShelfSection _section = null!;

    public ShelfSlot Slot { get; private set; } = null!;

    public void Initialize(ShelfSlot slot, ShelfSection section)
    {
        (Slot, _section) = (slot, section);
        Refresh();
    }

    /// <summary>
    /// The same card is drawn again after a sale, so each value is set for both states; otherwise a
    /// sold-out card would keep its light or badge.
    /// </summary>
    public void Refresh()
    {
        // Only a free slot with stock counts as a gift. An ad slot gets neither the light nor the
        // badge.
        bool inStock = Slot.HasCount(),
            isGift = inStock && Slot.SlotType == SupplyPriceType.Free;
        PackageView.ShowReward(Reward, Slot.Prize);
        Reward.RewardImage.Saturation = inStock ? 1 : SoldOutSaturation;
        Reward.RewardImage.Alpha = inStock ? 1 : SoldOutAlpha;
        NameText.Text = NameOf(Slot.Prize);
        CountLeft.Text = inStock ? Localizer.Text("key_left", Slot.RemainingCount) : Localizer.Text("key_out_of_stock");
        CountLeft.Node.SetActive(Slot.IsCounted);
        Price.Show(Slot);
        BackgroundButton.Interactable = PriceButton.Interactable = inStock;
        InfoButton.Node.SetActive(Slot.Explain != null);
        FreeLight.SetActive(isGift);
        if (isGift)
            NotificationIcon.StartNotification(isText: false);
        else
            NotificationIcon.StopNotification();
    }

    protected override void OnCreate()
    {
        BackgroundButton.Clicked += OnCardClicked;
        PriceButton.Clicked += Buy;
        // The handlers are attached once and look up Slot at the time of the tap, so they follow
        // whatever Initialize stored last.
        InfoButton.Clicked += () => Slot.Explain?.Invoke();
    }

    /// <summary>
    /// The section is reached through a lambda, so it is read when gems are lacking and a
    /// subclass's LackGems is used.
    /// </summary>
    private void Buy() => Slot.Buy(Node, ShowGain, () => _section.LackGems(Node));

    private void ShowGain()
    {
        RewardsShowAreaRaiser.Raise(Slot);
        if (Slot.Prize.Kind == GameRewardType.Booster)
            EventBusRaiser.BoardUpdateUIBooster();
        // Boosters and currency end here, since the steps below concern the won items alone.
        if (Slot.Prize.Kind != GameRewardType.Item)
            return;
        // The pile of won items is brought up to date and into view.
        EventBusRaiser.RewardAreaUIUpdate();
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
    }

    /// <summary>A gift may be taken by its card. Gems are spent on the price alone, and the rest of the card tells more.</summary>
    private void OnCardClicked()
    {
        // Ad slots also take this path, so a tap anywhere on their card starts the purchase just
        // as the price does.
        if (Slot.SlotType != SupplyPriceType.Gem)
            Buy();
        else if (Slot.Explain is { } explain)
            explain();
        else
            AnimationLoop.Named("Punch").StartAnim(Price.Node);
    }

    /// <summary>
    /// Boosters and currencies are named by a localization key built from their id, so booster 3
    /// needs key_booster_name3. Other kinds bring their own name.
    /// </summary>
    private static string NameOf(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Booster => Localizer.Text($"key_booster_name{prize.Id}"),
            GameRewardType.Collectable => Localizer.Text($"key_shop_currency_{prize.Id}"),
            _ => prize.Name,
        };
}
