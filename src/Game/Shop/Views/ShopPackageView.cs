/*
 * Fills a package card with picture, name, gem amount and one tile per reward. Initialize also
 * connects the purchase button, while ShowPackage redraws the contents alone. Most views are
 * optional, so layouts that lack some of them can share this code; a layout without RewardsParent
 * gets no tiles. ShowReward is static, so a single reward can be drawn without a package.
 */
namespace RibbonRoom;

/// <summary>Shows a package that is sold for money.</summary>
public sealed class ShopPackageView : Component
{
    public Picture? Image;
    public Label? NameText,
        GemAmountText;
    public PurchaseButton? PurchaseButton;

    /// <summary>The parent node for the tiles that show the rewards in the package.</summary>
    public Node? RewardsParent;

    /// <summary>
    /// The view created for each reward tile and for the inventory slots tile; it must contain a
    /// RewardView.
    /// </summary>
    public string RewardViewName = "PackageReward";

    /// <summary>True if a click on an item shows its details.</summary>
    public bool ShowsItemInfoButtons;

    /// <summary>The event board to which the energy and inventory slots in the package are added, or null for the main board.</summary>
    public BoardData? BoardReceivingContents { get; set; }

    /// <summary>
    /// Swaps in the large sprite on a copy, so the caller's entry keeps its own. The click button
    /// is hidden here, which is why AddInfoButton has to run after this method.
    /// </summary>
    public static void ShowReward(RewardView rewardView, RewardEntry reward, BoardData? board = null)
    {
        var largeSprite = FindLargeCurrencySprite(reward, board ?? CurrentGame.MainBoardData);
        rewardView.ShowReward(largeSprite == null ? reward : reward with { Sprite = largeSprite });
        rewardView.AmountText.Align = Align.Center;
        rewardView.ClickButton?.Node.SetActive(false);
    }

    /// <summary>
    /// Null tells ShowReward to keep the reward's own sprite, as for XP and whatever is not a
    /// collectable. Gems and coins take the board's currency sprite; the remaining collectables
    /// take the offer popup's energy image, or the board's energy shop sprite if that is not set.
    /// </summary>
    private static Sprite? FindLargeCurrencySprite(RewardEntry reward, BoardData board)
    {
        if (reward.Kind != RewardKind.Collectable)
            return null;
        var currency = (CollectableType)reward.Id;
        return currency switch
        {
            CollectableType.Gem or CollectableType.Coin => board.GetCurrencySprite(currency),
            CollectableType.XP => null,
            _ => board.BoardConfigurableUIData?.OfferPopupEnergyImage ?? board.EnergyShopSprite,
        };
    }

    private static void AddInfoButton(RewardView rewardView, ItemInfo item)
    {
        rewardView.InfoIcon?.SetActive(true);
        if (rewardView.ClickButton is not { } button)
            return;
        // ShowReward has just hidden this button. The tile is newly created, so the click handler
        // is added once per button.
        button.Node.SetActive(true);
        button.Enabled = true;
        button.Clicked += () => ShopHelper.ShowItemInfo(item);
    }

    public void Initialize(ShopPackage package, Action<ShopPackage>? onPurchaseClicked = null)
    {
        ShowPackage(package, package.Contents);
        PurchaseButton?.SetPackage(onPurchaseClicked ?? PurchaseButton.StartPurchase, package);
    }

    /// <summary>
    /// The contents are passed apart from the package, so a caller can show other amounts under the
    /// same name and picture.
    /// </summary>
    public void ShowPackage(ShopPackage package, PackageContents contents)
    {
        // An event board named by the contents wins over the property. If both are null,
        // ShowReward falls back to the main board, and the inventory picture to the package's own
        // image.
        var board = contents.EventBoardReceivingEnergy ?? BoardReceivingContents;
        var inventorySprite = contents.Slots > 0 ? board?.BoardConfigurableUIData?.Inventory : null;
        Image?.Sprite = inventorySprite ?? package.ItemImage;
        NameText?.Text = Localizer.GetText(package.Name);
        GemAmountText?.Text = NumberFormatter.Format(contents.Gems);
        if (RewardsParent is null)
            return;

        // The list is a copy, so destroying tiles cannot disturb the loop over the children.
        foreach (var tile in RewardsParent.Children.ToList())
            tile.Destroy();
        // With a gem label, the gems are set to 0 in a copy of the contents, so that 500 gems are
        // not passed on to the tiles as well.
        bool areGemsShownAsText = GemAmountText is not null;
        AddRewardTiles(RewardsParent, areGemsShownAsText ? contents with { Gems = 0 } : contents, board);
        if (contents.Slots > 0)
            AddInventorySlotsTile(RewardsParent, contents.Slots, inventorySprite);
    }

    private void AddRewardTiles(Node parent, PackageContents contents, BoardData? board)
    {
        foreach (var reward in contents.GetValidRewards(board))
        {
            var tile = ViewFactory.Create<RewardView>(RewardViewName, parent);
            ShowReward(tile, reward, board);
            if (ShowsItemInfoButtons && reward.Kind == RewardKind.Item)
                AddInfoButton(tile, new(reward.Id, reward.ItemLevel));
        }
    }

    /// <summary>
    /// Two slots are labelled "+2". Without a sprite from the board, the tile shows the bag.
    /// </summary>
    private void AddInventorySlotsTile(Node parent, int slotCount, Sprite? sprite)
    {
        var tile = ViewFactory.Create<RewardView>(RewardViewName, parent);
        tile.ShowReward(RewardEntry.CreateForDisplayOnly(sprite ?? Sprite.Get("bag")) with { AmountText = $"+{slotCount}" });
    }
}
