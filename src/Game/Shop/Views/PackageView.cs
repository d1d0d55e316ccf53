/*
 * Draws a package's picture, name, gem count and reward tiles, leaving out the parts that are
 * null. Initialize draws the package's own contents and then sets up the purchase button. Show
 * only draws, and takes the contents separately, so they may differ from the package's own.
 * ShowReward draws a single reward and also serves the shelf cards.
 */
namespace RibbonRoom;

/// <summary>Shows a package with whichever of these parts its view has.</summary>
public sealed class PackageView : Component
{
    public Picture? Image;
    public Label? NameText,
        GemAmountText;
    public PurchaseButton? PurchaseButton;

    /// <summary>A layout that gets a tile for each thing in the package.</summary>
    public Node? Rewards;

    public string RewardTile = "PackageReward";

    /// <summary>A tap on an item tells more about it.</summary>
    public bool ShowsItemInfo;

    /// <summary>The board whose energy and bag the package is for, where that is not the main board.</summary>
    public BoardData? Board { get; set; }

    /// <summary>In the shop currencies come in heaps.</summary>
    public static void ShowReward(BaseRewardImage image, RewardEntry prize, BoardData? board = null)
    {
        // Gems and coins take the board's sprite, and any other currency but XP takes an energy
        // picture. XP, items and boosters get no heap and keep the picture they came with.
        board ??= CurrentGame.MainBoard;
        var heap =
            prize.Kind != GameRewardType.Collectable
                ? null
                : (CollectableType)prize.Id switch
                {
                    CollectableType.Gem or CollectableType.Coin => board.GetCollectableUISprite((CollectableType)prize.Id),
                    CollectableType.XP => null,
                    _ => board.BoardConfigurableUIData?.OfferPopupEnergyImage ?? board.EnergyOnSale,
                };
        image.Show(heap == null ? prize : prize with { Picture = heap });
        image.AmountText.Align = Align.Center;
        // Hidden by default, so OfferInfo has to run after this method to bring the button back.
        image.ClickButton?.Node.SetActive(false);
    }

    /// <summary>
    /// The click handler is added to those already there, so this should run once per tile. Show
    /// keeps to that by creating new tiles each time.
    /// </summary>
    private static void OfferInfo(BaseRewardImage tile, ItemInfo item)
    {
        tile.InfoImageObject?.SetActive(true);
        if (tile.ClickButton is not { } button)
            return;
        button.Node.SetActive(true);
        button.Enabled = true;
        button.Clicked += () => ShopHandler.ShowItemInfo(item);
    }

    public void Initialize(ShopBasePackage package, Action<ShopBasePackage>? clickAction = null)
    {
        Show(package, package.Contents);
        PurchaseButton?.SetButtonAction(clickAction ?? PurchaseButton.Buy, package);
    }

    public void Show(ShopBasePackage package, PackageContents contents)
    {
        // The contents' own energy board goes before the Board property. If both are null,
        // ShowReward falls back to the main board.
        var board = contents.EnergyBoard ?? Board;
        var bag = contents.Slots > 0 ? board?.BoardConfigurableUIData?.Inventory : null;
        Image?.Sprite = bag ?? package.ItemImage;
        NameText?.Text = Localizer.Text(package.Name);
        GemAmountText?.Text = contents.Gems.ToString();
        if (Rewards is null)
            return;

        // The children are copied to a list first, so that destroying tiles can't disturb the
        // loop.
        foreach (var tile in Rewards.Children.ToList())
            tile.Destroy();
        // Where a label already shows the gems, they are set to 0 in a copy of the contents, which
        // leaves the caller's amount untouched.
        foreach (var prize in (GemAmountText is null ? contents : contents with { Gems = 0 }).Read(board))
        {
            var tile = Views.Create<BaseRewardImage>(RewardTile, Rewards);
            ShowReward(tile, prize, board);
            if (ShowsItemInfo && prize.Kind == GameRewardType.Item)
                OfferInfo(tile, new(prize.Id, prize.Level));
        }

        // Bag slots get a tile of their own after the other rewards: 3 slots are captioned +3,
        // with a general bag sprite if the board has no inventory picture.
        if (contents.Slots > 0)
        {
            Views
                .Create<BaseRewardImage>(RewardTile, Rewards)
                .Show(RewardEntry.Keepsake(bag ?? Sprite.Get("bag")) with { Caption = $"+{contents.Slots}" });
        }
    }
}
