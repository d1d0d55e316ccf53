using static RibbonRoom.RelatedItemsFinder;

namespace RibbonRoom;

/// <summary>The item to explain, and where the popup was opened.</summary>
/// <param name="ItemEntity">The player's own item, if the popup was opened for one.</param>
/// <param name="Goal">The goal that the player has clicked on a task card.</param>
/// <param name="IsFromShop">True if the shop is open below the popup.</param>
public sealed record ItemTreePopupContext(ItemInfo ItemInfo, ItemEntity? ItemEntity, BoardTaskGoal? Goal, bool IsFromShop);

/// <summary>
/// The item information. It shows an item's merge chain, what it gives or where it comes from, and what its next level adds.
/// </summary>
public sealed partial class ItemTreePopup : BasePopup, IReopensAfterShop
{
    private const float TitleHeight = 230,
        MinPopupHeight = 800,
        MaxPopupHeight = 1700;
    private const int CellsPerRow = 4,
        FirstCoffeeMachineLevel = 6;

    public Layout PanelsLayout = null!;

    private readonly List<ItemTreePanel> _panels = [];
    private readonly List<BoardItemData> _relatedItems = [];
    private ItemTreePopupContext _context = null!;
    private BoardItemSetData _itemSet = null!;
    private BoardItemData _item = null!;
    private bool _showsChances;

    private static ItemCollectionHandler? ItemCollection => ItemCollectionHandler.Current;

    public override string GetReportedName() => "info";

    /// <inheritdoc cref="ItemTreePopupContext"/>
    public static void Open(ItemInfo item, ItemEntity? entity = null, BoardTaskGoal? goal = null, bool isFromShop = false) =>
        PopupManager.Open<ItemTreePopup>(popup => popup.Initialize(new(item, entity, goal, isFromShop)));

    public void ReopenAfterShop() => PopupManager.OpenWhenIdle<ItemTreePopup>(popup => popup.Initialize(_context));

    public void Initialize(ItemTreePopupContext context)
    {
        _context = context;
        var info = context.ItemInfo;
        LogManager.Log($"Item Popup Opened: {info}");
        var board = CurrentGame.ShownBoard!;
        var isOnShownBoard = board.BoardData.GetExactItemData(info, skipWarning: true) != null;
        var boardData = isOnShownBoard ? board.BoardData : CurrentGame.MainBoardData;
        var item = boardData.GetExactItemData(info);
        if (item == null)
        {
            Close();
            return;
        }

        _item = item;
        _itemSet = boardData.GetExactItemSet(item.SetID)!;
        TitleText!.Text = Localizer.Instance.GetItemSetName(_itemSet);
        var boxConfig = (item as BoardItemPerishableSpawner)?.Config;
        _showsChances = boxConfig?.ShowItemPercentages == true;
        if (_showsChances)
            AddPanel<ItemTreeChestContentsPanel>().ShowItemCount(boxConfig!.Capacity);
        else
            AddMergeChainPanel();
        AddTipPanel();
        var isDiscoveryBox = board.GetDiscoveryBoxSetIds().Contains(item.SetID);
        if (isDiscoveryBox || NeedsDescription(_item, _itemSet))
            AddPanel<ItemTreeDescriptionPanel>().DescriptionText.Text = Localizer.Instance.GetItemSetDescription(_itemSet);
        var isTwoLevelEventMachine = board.IsEventBoard && item is BoardItemProgressive && _itemSet.Items.Count == 2;
        if (!isDiscoveryBox && !isTwoLevelEventMachine && !IsUnfinishedMachine(item))
        {
            AddRelatedItemsPanel(new RelatedItemsFinder(board).FindProductsOrSources(info));
            AddNextLevelProductsPanel();
        }
        AddShopButton();
        SortPanelsAndResizePopup();
    }

    private void SortPanelsAndResizePopup()
    {
        foreach (var panel in _panels.OrderBy(panel => panel.GetPanelOrder()))
            panel.Node.MoveToFront();
        PanelsLayout.PlaceChildren();
        Node.Size = Node.Size.WithY(Math.Clamp(PanelsLayout.Node.Size.Y + TitleHeight, MinPopupHeight, MaxPopupHeight));
    }

    private T AddPanel<T>()
        where T : ItemTreePanel
    {
        var group = ViewFactory.Create<T>(typeof(T).Name, PanelsLayout.Node);
        _panels.Add(group);
        return group;
    }

    private ItemTreeCellPanel AddCellPanel(ItemTreeCellPanel.PanelContent content, string title)
    {
        var group = AddPanel<ItemTreeCellPanel>();
        group.Initialize(content, title);
        return group;
    }

    /// <summary>Returns true if the item needs an explaining text in addition to the pictures.</summary>
    internal static bool NeedsDescription(BoardItemData item, BoardItemSetData set) =>
        IsUnfinishedMachine(item)
        || item is BoardItemPickBox or BoardItemTaskSupportChest or BoardItemDailyChallengePickBox
        || (
            ItemChainManager.GetDefaultSetIDFromArchivedID(item.SetID) == ItemSetIDs.CoffeeMachine
            && set.Items[^1].IsAutoSpawner()
            && item.Level >= FirstCoffeeMachineLevel
        );

    private void AddTipPanel()
    {
        if (_itemSet.HasTip)
            AddPanel<ItemTreeTapTipPanel>().ShowTipItems(_itemSet);
        if (_itemSet.HasTip || _item is BoardItemPerishableSpawner)
            return;
        if (_itemSet.HasSplitTip)
            AddPanel<ItemTreeCombineTipPanel>().ShowTipItems(_itemSet);
        else if (_itemSet.HasShortTip)
            AddPanel<ItemTreeNextItemTipPanel>().ShowTipItems(_itemSet);
    }

    private void AddMergeChainPanel()
    {
        var panel = AddCellPanel(ItemTreeCellPanel.PanelContent.Set, $"{Localizer.GetText("key_level")} {_item.Level}");
        if (_itemSet.Items.Count < CellsPerRow)
            panel.Cells.Align = Align.Top;
        foreach (var item in _itemSet.Items)
        {
            var isLastInRow = item.Level % CellsPerRow == 0;
            var isLastLevel = item.Level >= _itemSet.Items.Count;
            var cell = panel.AddCell(item);
            cell.ShowInMergeChain(isSelected: item == _item, hasArrow: !isLastLevel && !isLastInRow);
            AddHotSalesButton(cell);
        }
    }

    private void AddRelatedItemsPanel(List<BoardItemData> related)
    {
        var spawnedItems = _item.GetSpawnedItems();
        var isSpawner = spawnedItems != null;

        // Undiscovered sources are left out unless there is only one. A spawner shows everything that it gives.
        var showsUndiscoveredItems = isSpawner || related.Count == 1;
        _relatedItems.AddRange(
            related.Distinct().Where(other => showsUndiscoveredItems || ItemCollection?.IsUndiscovered(other.ToItemInfo()) != true)
        );
        if (_relatedItems.Count == 0)
            return;

        var title = Localizer.GetText(isSpawner ? "key_info_creates" : "key_info_createdby");
        var panel = AddCellPanel(ItemTreeCellPanel.PanelContent.Creation, title);
        foreach (var other in _relatedItems)
        {
            var cell = panel.AddCell(other);
            if (_showsChances)
                cell.ShowWithChance(GetChanceText(other, spawnedItems!));
            else
                cell.ShowAsProductOrSource();
        }
    }

    private static string GetChanceText(BoardItemData product, List<SpawnedItem> spawnedItems)
    {
        var probability = spawnedItems.Where(spawned => spawned.itemData == product).Sum(spawned => spawned.Probability);
        return NumberFormatter.FormatPercent((decimal)(probability * 100));
    }

    private void AddNextLevelProductsPanel()
    {
        var isMergeable = _context.ItemEntity != null && _item.IsMergeable(_context.ItemEntity);
        if (_item is BoardItemChestSpawner && !isMergeable)
            return;
        var nextLevelItem = _itemSet.Items.ElementAtOrDefault(_item.Level);
        if (nextLevelItem == null)
            return;
        if (!_item.CanSpawn() && !nextLevelItem.CanSpawn())
            return;
        var products = (nextLevelItem.GetSpawnedItems() ?? [])
            .Select(spawned => spawned.itemData)
            .Where(product => product != null && !IsNeverShownAsSource(product))
            .Except(_relatedItems)
            .ToList();
        if (products.Count == 0)
            return;

        var title = Localizer.GetText(_item.CanSpawn() ? "key_next_level_also_generates" : "key_next_level_generates");
        var panel = AddCellPanel(ItemTreeCellPanel.PanelContent.NextLevel, title);
        foreach (var product in products)
        {
            ItemCollection?.TryMarkSeenElsewhere(product.ToItemInfo());
            panel.AddCell(product).ShowAsNextLevelProduct();
        }
    }
}
