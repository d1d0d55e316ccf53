/*
 * Lists the star store's chests and lets the player buy them. Initialize creates one view per
 * chest and then applies the current star count to them. A purchase is decided by the album in
 * BuyChest, while the star text and the look of the buttons follow from StarCountChanged events.
 */
namespace RibbonRoom;

/// <summary>Sells chests for the stars of duplicates.</summary>
public sealed class CardAlbumStarStorePopup : CardAlbumPopupBase, IEventReceiver<CardAlbumEvents.StarCountChanged>
{
    public Label StarAmountText = null!;
    public Label InfoText = null!;
    public Node ChestRow = null!;

    /// <summary>
    /// Kept so that a change of stars can update the chests without building them again.
    /// </summary>
    private readonly List<StarStoreChestView> _chestViews = [];

    protected override string NameSuffixForAnalytics => "star_store";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        // Replaces the general album title that the base has set.
        TitleText?.Text = album.GetAlbumText("key_star_store_popup_title");
        InfoText.Text = album.GetAlbumText("key_star_store_popup_info");
        foreach (var chest in album.StarStoreChests)
        {
            var view = ViewFactory.Create<StarStoreChestView>(nameof(StarStoreChestView), ChestRow);
            view.ShowChest(chest);
            // The handler captures this iteration's view, so a button buys its own chest.
            view.BuyButton.Clicked += () => BuyChest(view);
            _chestViews.Add(view);
        }
        // Must follow the loop, as it passes the star count to the views created there.
        UpdateStarAmount();
    }

    public void OnEvent(CardAlbumEvents.StarCountChanged e) => UpdateStarAmount();

    /// <summary>
    /// Reads the count from the album rather than from the event, so opening and later changes
    /// share one path.
    /// </summary>
    private void UpdateStarAmount()
    {
        int stars = Album.AlbumEntity.StarCount;
        StarAmountText.Text = NumberFormatter.Format(stars);
        _chestViews.ForEach(chest => chest.UpdateAffordability(stars));
    }

    private void BuyChest(StarStoreChestView chest)
    {
        var rewards = Album.BuyStarStoreChest(chest.Config);
        // Null means that nothing was bought, so only the warning appears. The album makes this
        // decision; the dimmed button is just a display.
        if (rewards == null)
        {
            ShopHelper.ShowWarningAtNode(chest.BuyButton.Node, "key_star_store_not_enough_star");
            return;
        }
        rewards.ShowThenFly(
            new()
            {
                RibbonColor = RibbonColor.Purple,
                TitleKey = "key_star_store_popup_title",
                ChestArtName = "star-chest",
                ChestSkinName = chest.ChestSkin,
                ChestStartPosition = chest.ChestFigure.Node.WorldPosition,
            }
        );
    }
}

/// <summary>
/// Shows one chest with its price and rewards. ShowChest must come first, because ChestSkin and
/// UpdateAffordability read the Config it sets.
/// </summary>
public sealed class StarStoreChestView : Component
{
    public Figure ChestFigure = null!;
    public Node RewardRow = null!;
    public Button BuyButton = null!;
    public Label PriceText = null!;
    public Picture BuyButtonPicture = null!;
    public Sprite AffordableSprite = null!,
        UnaffordableSprite = null!;

    public StarStoreChestConfig Config { get; private set; } = null!;

    /// <summary>
    /// A reward with ID 3 gives "chest-3". The store and the reward display after a purchase both
    /// use this name, so the same chest appears in both.
    /// </summary>
    public string ChestSkin => $"chest-{Config.Reward!.ID}";

    public void ShowChest(StarStoreChestConfig config)
    {
        Config = config;
        ChestFigure.SetSkins(ChestSkin);
        PriceText.Text = NumberFormatter.Format(config.StarPrice);
        config.Reward.GetValidRewards().CreateRewardViews(RewardRow, opensTooltip: true);
    }

    public void UpdateAffordability(int starCount)
    {
        // An exact match is enough: at a price of 100, 100 stars can buy the chest and 99 cannot.
        bool isAffordable = starCount >= Config.StarPrice;
        BuyButtonPicture.Sprite = isAffordable ? AffordableSprite : UnaffordableSprite;
        BuyButton.SetContentDimmed(!isAffordable);
        // Started before IsFrozen is set, so an unaffordable chest stands still in its idle clip,
        // and an affordable one moves.
        ChestFigure.PlayClip("IDLE", loop: true);
        ChestFigure.IsFrozen = !isAffordable;
    }
}
