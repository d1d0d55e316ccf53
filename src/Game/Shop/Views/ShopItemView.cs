/*
 * Draws one stock card and routes its clicks. OnCreate wires the three buttons once, Show can then
 * be called again whenever the prize, price or stock changes, and subclasses supply what a
 * purchase click and an info click do. The two halves share _costsGems, which Show sets and the
 * card click reads.
 */
namespace RibbonRoom;

/// <summary>A card of something in limited stock that is had without money.</summary>
public abstract class ShopItemView : Component
{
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

    /// <summary>
    /// False until the first Show, so up to then a click on the card is treated like one on the
    /// price button.
    /// </summary>
    private bool _costsGems;

    /// <summary>Brings the pile of won items up to date and into view.</summary>
    protected static void ShowWonItems()
    {
        EventBusRaiser.RewardAreaUIUpdate();
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
    }

    protected abstract void OnClicked();

    protected abstract void OnInfoClicked();

    protected override void OnCreate()
    {
        BackgroundButton.Clicked += OnCardClicked;
        PriceButton.Clicked += OnClicked;
        InfoButton.Clicked += OnInfoClicked;
    }

    /// <summary>A gift may be taken by its card. Gems are spent on the price alone, and the rest of the card tells more.</summary>
    private void OnCardClicked()
    {
        // Cards with a rewarded price also take this branch, since Show sets the flag for gems
        // alone. A gem card whose info button is hidden just punches its price, to point at where
        // to click.
        if (!_costsGems)
            OnClicked();
        else if (InfoButton.Node.Active)
            OnInfoClicked();
        else
            AnimationLoop.Named("Punch").StartAnim(Price.Node);
    }

    /// <summary>
    /// Zero or negative stock means sold out. A free prize with stock 0 is therefore no gift: its
    /// picture fades to saturation 0.25 and alpha 0.55, both purchase buttons are disabled, and
    /// light and notification go off.
    /// </summary>
    protected void Show(Prize prize, SupplyPriceType type, int gemCost, int stock)
    {
        bool inStock = stock > 0,
            isGift = inStock && type == SupplyPriceType.Free;
        PackageView.ShowReward(Reward, prize);
        Reward.RewardImage.Saturation = inStock ? 1 : SoldOutSaturation;
        Reward.RewardImage.Alpha = inStock ? 1 : SoldOutAlpha;
        NameText.Text = NameOf(prize);
        CountLeft.Text = inStock ? Localizer.Text("key_left", stock) : Localizer.Text("key_out_of_stock");
        Price.Show(type, gemCost, inStock);
        _costsGems = type == SupplyPriceType.Gem;
        BackgroundButton.Interactable = PriceButton.Interactable = inStock;
        FreeLight.SetActive(isGift);
        if (isGift)
            NotificationIcon.StartNotification(isText: false);
        else
            NotificationIcon.StopNotification();
    }

    /// <summary>
    /// Boosters and collectables are named by a key built from their id, so booster 3 needs a text
    /// under key_booster_name3. Other kinds show the name stored in the prize, without a lookup.
    /// </summary>
    private static string NameOf(Prize prize) =>
        prize.Kind switch
        {
            GameRewardType.Booster => Localizer.Text($"key_booster_name{prize.Id}"),
            GameRewardType.Collectable => Localizer.Text($"key_shop_currency_{prize.Id}"),
            _ => prize.Name,
        };
}
