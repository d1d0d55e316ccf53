/*
 * Sells chests for the stars that the album's player holds. Initialize builds one container for
 * each chest of the handler and keeps it in a list, so that a single pass can repaint them all. A
 * click goes from a container's button through Buy to the handler, which decides whether the chest
 * is paid for. The star count is not stored here: ShowStars reads it from the album's entity,
 * first at the end of Initialize and then at each StarCountChanged event.
 */
namespace RibbonRoom;

/// <summary>Where doubles go: their stars buy chests.</summary>
public sealed class CardCollectionStarStorePopup : CardCollectionPopup, IEventReceiver<CardCollectionEvent.StarCountChanged>
{
    public Label StarAmountText = null!;
    public Label InfoText = null!;
    public Node Chests = null!;

    private readonly List<StarStoreChestContainer> _chests = [];

    protected override string Kind => "star_store";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TitleText?.Text = handler.Text("key_star_store_popup_title");
        InfoText.Text = handler.Text("key_star_store_popup_info");
        foreach (var chest in handler.StarStoreChests)
        {
            var view = Views.Create<StarStoreChestContainer>(nameof(StarStoreChestContainer), Chests);
            view.Show(chest);
            // The view is declared inside the loop, so each button keeps its own chest and not the
            // last one.
            view.BuyButton.Clicked += () => Buy(view);
            _chests.Add(view);
        }
        // Comes after the loop, because it repaints the containers that are in the list by then.
        ShowStars();
    }

    public void OnEvent(CardCollectionEvent.StarCountChanged e) => ShowStars();

    private void ShowStars()
    {
        int stars = Handler.AlbumEntity.StarCount;
        StarAmountText.Text = $"{stars}";
        _chests.ForEach(chest => chest.ShowAffordable(stars));
    }

    private void Buy(StarStoreChestContainer chest)
    {
        // A null payment means that nothing was bought, and the player is told that the stars do
        // not suffice.
        if (Handler.BuyStarStoreChest(chest.Config) is { } payment)
            payment.Show(
                new()
                {
                    Ribbon = HeaderAnimationType.Purple,
                    Title = "key_star_store_popup_title",
                    Figure = "star-chest",
                    Skin = chest.Skin,
                    From = chest.ChestFigure.Node.WorldPosition,
                }
            );
        else
            ShopHandler.Warn(chest.BuyButton.Node, "key_star_store_not_enough_star");
    }
}

/// <summary>One chest of the star shop.</summary>
public sealed class StarStoreChestContainer : Component
{
    public Figure ChestFigure = null!;
    public Node Rewards = null!;
    public Button BuyButton = null!;
    public Label StarAmountText = null!;
    public Picture BuyFace = null!;
    public Sprite ActiveSprite = null!,
        PassiveSprite = null!;

    public StarStoreChestConfig Config { get; private set; } = null!;

    public string Skin => $"chest-{Config.Reward!.ID}";

    /// <summary>
    /// Has to run before ShowAffordable, which reads the price from Config. Config is also set
    /// before the skin, because Skin is built from the ID of its reward.
    /// </summary>
    public void Show(StarStoreChestConfig config)
    {
        Config = config;
        ChestFigure.SetSkins(Skin);
        StarAmountText.Text = $"{config.StarPrice}";
        config.Reward.Read().ShowIn(Rewards, tellsMore: true);
    }

    public void ShowAffordable(int stars)
    {
        // The exact price is enough: with 50 stars a chest for 50 is active and one for 51 is
        // passive.
        bool isAffordable = stars >= Config.StarPrice;
        BuyFace.Sprite = isAffordable ? ActiveSprite : PassiveSprite;
        BuyButton.MuteContent(!isAffordable);
        ChestFigure.Play("IDLE", loop: true);
        ChestFigure.Frozen = !isAffordable;
    }
}
