namespace VevazAzovaz.Shop;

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

    /// <summary>A single thing needs no number, and one that is drawn at the sale has none yet.</summary>
    public static void ShowReward(BaseRewardImage image, IReward reward, BoardData? board = null, Sprite? eventCurrency = null)
    {
        var info =
            reward is GameUnlimitedEnergyReward ? BaseRewardImage.UIInfo.Of(reward) : reward.GetRewardImageInfoForSingle(eventCurrency);
        if (reward is GameCollectableReward { Id: var id })
        {
            board ??= Live.MainBoard;
            var type = (CollectableType)id;
            info.SpriteAsset = (
                type == CollectableType.Energy
                    ? board.BoardConfigurableUIData?.OfferPopupEnergyImage ?? board.EnergyOnSale
                    : board.GetCollectableUISprite(type)
            ) ?? info.SpriteAsset;
        }
        bool isDrawnLater = reward is GameItemReward { QuantityWeightList: not null };
        image.Init(
            info with
            {
                UseForceXAmount = info.Reward != null,
                CloseText = isDrawnLater || reward is GameItemReward { Quantity: 1 } or GameBoosterReward { Quantity: 1 },
            }
        );
        image.AmountText.Align = Align.Center;
        image.ClickButton?.Node.SetActive(false);
    }

    private static void OfferInfo(BaseRewardImage tile, ItemInfo item)
    {
        tile.InfoImageObject?.SetActive(true);
        if (tile.ClickButton is not { } button)
            return;
        button.Node.SetActive(true);
        button.Clicked += () => ShopHandler.ShowItemInfo(item);
    }

    public void Initialize(ShopBasePackage package, Action<ShopBasePackage>? clickAction = null)
    {
        Show(package, package.Contents.Deliverable());
        PurchaseButton?.SetButtonAction(clickAction ?? PurchaseButton.Buy, package);
    }

    public void Show(ShopBasePackage package, PackageContents contents)
    {
        var board = contents.EnergyBoard ?? Board;
        var bag = contents.Slots > 0 ? board?.BoardConfigurableUIData?.Inventory : null;
        Image?.Sprite = bag ?? package.ItemImage;
        NameText?.Text = Localizer.Text(package.Name);
        GemAmountText?.Text = contents.Gems.ToString();
        if (Rewards is null)
            return;

        foreach (var tile in Rewards.Children.ToList())
            tile.Destroy();
        foreach (var reward in (GemAmountText is null ? contents : contents with { Gems = 0 }).ToRewards())
        {
            var tile = Views.Create<BaseRewardImage>(RewardTile, Rewards);
            ShowReward(tile, reward, board, contents.EventCurrencyPicture);
            if (ShowsItemInfo && reward is GameItemReward item)
                OfferInfo(tile, item.ToItemInfo());
        }

        if (contents.Slots > 0)
        {
            Views
                .Create<BaseRewardImage>(RewardTile, Rewards)
                .Init(new() { SpriteAsset = bag ?? Sprite.Get("bag"), AmountString = $"+{contents.Slots}" });
        }
    }
}
