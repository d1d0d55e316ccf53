/*
 * Builds the popup that explains one item. Initialize finds the item's data, AddPanels creates the
 * panels that suit it, and SortPanelsAndResizePopup then stacks them and sets the height. The
 * order of the calls in AddPanels matters, because earlier steps leave results in fields that
 * later steps read: whether spawn chances are shown, and which items are already in the popup. The
 * options are kept as a whole, so that the popup can be filled again after a visit to the shop.
 */
using static RibbonRoom.ItemSourceFinder;

namespace RibbonRoom;

/// <summary>The item to explain, and where the popup was opened.</summary>
/// <param name="ItemEntity">The player's item for which the popup was opened, or null if it was opened for a kind of item.</param>
/// <param name="TaskGoal">The goal that the player has clicked on a task card.</param>
/// <param name="IsOpenedFromShop">True if the shop is open below the popup.</param>
public sealed record ItemTreePopupOptions(ItemInfo ItemInfo, ItemEntity? ItemEntity, TaskGoal? TaskGoal, bool IsOpenedFromShop);

/// <summary>The item information: an item's merge chain, what it gives or where it comes from, and what its next level adds.</summary>
public sealed partial class ItemTreePopup : BasePopup, IReopensAfterShop
{
    private const float TitleHeight = 230,
        MinPopupHeight = 800,
        MaxPopupHeight = 1700;
    /// <summary>
    /// Nothing here passes CellsPerRow to the layout, so it has to agree with the number of cells
    /// that really fit in a row, or the arrows of the merge chain break off in the wrong places.
    /// </summary>
    private const int CellsPerRow = 4,
        MinCoffeeMachineLevelWithDescription = 6;

    public Layout PanelsLayout = null!;

    /// <summary>
    /// Filled by AddPanel and read when the panels are sorted, so a panel created in another way
    /// would not be put in order.
    /// </summary>
    private readonly List<ItemTreePanel> _panels = [];
    /// <summary>
    /// What the creation panel shows. The panel for the next level leaves these items out, so this
    /// list must be filled first.
    /// </summary>
    private readonly List<BoardItemData> _spawnedItemsOrSources = [];
    private ItemTreePopupOptions _options = null!;
    private BoardItemSetData _shownItemSet = null!;
    private BoardItemData _shownItem = null!;
    /// <summary>
    /// Set while the first panel is chosen and read later, when the cells of the spawned items are
    /// filled.
    /// </summary>
    private bool _showsSpawnChances;

    /// <summary>
    /// May be null, in which case no item is hidden as undiscovered and none is marked as seen.
    /// </summary>
    private static ItemCollectionHandler? ItemCollectionHandler => ItemCollectionHandler.Current;

    public override string GetNameForAnalytics() => "info";

    /// <inheritdoc cref="ItemTreePopupOptions"/>
    public static void Open(ItemInfo item, ItemEntity? entity = null, TaskGoal? goal = null, bool isFromShop = false) =>
        PopupManager.Open<ItemTreePopup>(popup => popup.Initialize(new(item, entity, goal, isFromShop)));

    /// <summary>
    /// Hands over the same options again, so the panels are worked out anew from the state of the
    /// game at that time.
    /// </summary>
    public void ScheduleReopeningAfterShop() => PopupManager.OpenWhenIdle<ItemTreePopup>(popup => popup.Initialize(_options));

    /// <summary>
    /// Stores the options before anything else, because the sale buttons and the panel for the next
    /// level read them from the field.
    /// </summary>
    public void Initialize(ItemTreePopupOptions options)
    {
        _options = options;
        var info = options.ItemInfo;
        LogManager.Log($"Item Popup Opened: {info}");
        var board = CurrentGame.ShownBoard!;
        var isItemOfShownBoard = board.BoardData.GetItemData(info, skipWarning: true) != null;
        // An item that the shown board doesn't know, such as a main board item opened during an
        // event, is looked up in the main board's data. The first lookup skips the warning because
        // a miss is expected there.
        var boardData = isItemOfShownBoard ? board.BoardData : CurrentGame.MainBoardData;
        var item = boardData.GetItemData(info);
        // Neither board knows the item, so the popup closes before any panel reads the item
        // fields, which are still unset.
        if (item == null)
        {
            Close();
            return;
        }

        _shownItem = item;
        _shownItemSet = boardData.GetItemSet(item.SetID)!;
        TitleText!.Text = Localizer.Instance.GetItemSetName(_shownItemSet);
        AddPanels(board);
        SortPanelsAndResizePopup();
    }

    private void AddPanels(BoardController board)
    {
        AddItemCountOrMergeChainPanel();
        AddTipPanel();
        var isDiscoveryBox = board.Session.GetDiscoveryBoxSetIds().Contains(_shownItem.SetID);
        if (isDiscoveryBox || NeedsDescriptionPanel(_shownItem, _shownItemSet))
            AddPanel<ItemTreeDescriptionPanel>().DescriptionText.Text = Localizer.Instance.GetItemSetDescription(_shownItemSet);
        var isEventMachineFinishedByNextLevel = board.IsEventBoard && _shownItem is MachineBoardItem && _shownItemSet.Items.Count == 2;
        var isUnfinishedMachine = isEventMachineFinishedByNextLevel || IsUnfinishedMachineItem(_shownItem);
        // Discovery boxes and unfinished machines get neither a creation panel nor one for the
        // next level. For other items the creation panel comes first, since the second panel shows
        // only what the first does not.
        if (!isDiscoveryBox && !isUnfinishedMachine)
        {
            AddSpawnedItemsOrSourcesPanel(new ItemSourceFinder(board).FindSpawnedItemsOrSources(_options.ItemInfo));
            AddPanelWithItemsSpawnedByNextLevel();
        }
        AddShopButton();
    }

    private void AddItemCountOrMergeChainPanel()
    {
        // Null unless the item is a perishable spawner, and then the merge chain is shown. A box
        // that shows percentages gets its item count instead of the chain.
        var boxConfig = (_shownItem as PerishableSpawnerBoardItem)?.Config;
        _showsSpawnChances = boxConfig?.ShowItemPercentages == true;
        if (_showsSpawnChances)
            AddPanel<ItemTreeChestContentsPanel>().ShowItemCount(boxConfig!.Capacity);
        else
            AddMergeChainPanel();
    }

    /// <summary>
    /// Moves the panels to the front in ascending order, so the one with the highest order ends up
    /// last. Panels with equal orders keep the order in which they were added. The layout has to
    /// place its children before its height is read. A layout height of 400 gives 400 + 230 = 630,
    /// which is raised to 800, and 1600 gives 1830, which is cut to 1700.
    /// </summary>
    private void SortPanelsAndResizePopup()
    {
        foreach (var panel in _panels.OrderBy(panel => panel.GetSortOrder()))
            panel.Node.MoveToFront();
        PanelsLayout.PlaceChildren();
        Node.Size = Node.Size.WithY(Math.Clamp(PanelsLayout.Node.Size.Y + TitleHeight, MinPopupHeight, MaxPopupHeight));
    }

    /// <summary>
    /// The view is looked up by the name of the panel's class, so renaming a class requires
    /// renaming its view too.
    /// </summary>
    private T AddPanel<T>()
        where T : ItemTreePanel
    {
        var group = ViewFactory.Create<T>(typeof(T).Name, PanelsLayout.Node);
        _panels.Add(group);
        return group;
    }

    private ItemTreeCellsPanel AddCellPanel(ItemTreeCellsPanel.CellContentType contentType, string titleText)
    {
        var group = AddPanel<ItemTreeCellsPanel>();
        group.Initialize(contentType, titleText);
        return group;
    }

    /// <summary>Returns true if the item needs an explaining text in addition to the pictures.</summary>
    internal static bool NeedsDescriptionPanel(BoardItemData item, BoardItemSetData set) =>
        IsUnfinishedMachineItem(item)
        || item is PickBoxBoardItem or TaskSupportChestBoardItem or DailyChallengePickBoxBoardItem
        || (
            ItemChainManager.GetSetIdInFirstChainVersion(item.SetID) == ItemSetIDs.CoffeeMachine
            && set.Items[^1].IsAutoSpawner()
            && item.Level >= MinCoffeeMachineLevelWithDescription
        );

    /// <summary>
    /// Adds at most one tip panel. The tap tip wins over the others, a perishable spawner gets no
    /// other tip, and a split tip wins over a short one.
    /// </summary>
    private void AddTipPanel()
    {
        if (_shownItemSet.HasTip)
            AddPanel<TapItemTipPanel>().ShowTipItems(_shownItemSet);
        if (_shownItemSet.HasTip || _shownItem is PerishableSpawnerBoardItem)
            return;
        if (_shownItemSet.HasSplitTip)
            AddPanel<CombineItemsTipPanel>().ShowTipItems(_shownItemSet);
        else if (_shownItemSet.HasShortTip)
            AddPanel<NextItemTipPanel>().ShowTipItems(_shownItemSet);
    }

    private void AddMergeChainPanel()
    {
        var panel = AddCellPanel(ItemTreeCellsPanel.CellContentType.Set, $"{Localizer.GetText("key_level")} {_shownItem.Level}");
        if (_shownItemSet.Items.Count < CellsPerRow)
            panel.CellsLayout.Align = Align.Top;
        foreach (var item in _shownItemSet.Items)
        {
            // Levels count from 1, so levels 4 and 8 end a row. In a set of six items, levels 1,
            // 2, 3 and 5 have an arrow, while 4 ends its row and 6 ends the chain.
            var isLastInRow = item.Level % CellsPerRow == 0;
            var isLastLevel = item.Level >= _shownItemSet.Items.Count;
            var cell = panel.AddCell(item);
            cell.ShowInMergeChain(isSelected: item == _shownItem, hasArrow: !isLastLevel && !isLastInRow);
            AddHotSalesButton(cell);
        }
    }

    private void AddSpawnedItemsOrSourcesPanel(List<BoardItemData> spawnedItemsOrSources)
    {
        var spawnedItems = _shownItem.GetSpawnableItems();
        // A list of spawnable items, even an empty one, makes the item a spawner; null means that
        // the popup shows sources instead.
        var isSpawner = spawnedItems != null;

        // For a spawner, all items that it gives are shown. For other items, undiscovered sources are hidden, unless there is just one
        // source.
        var isOnlySource = spawnedItemsOrSources.Count == 1;
        var showsUndiscoveredItems = isSpawner || isOnlySource;
        _spawnedItemsOrSources.AddRange(
            spawnedItemsOrSources
                .Distinct()
                .Where(other => showsUndiscoveredItems || ItemCollectionHandler?.IsUndiscovered(other.ToItemInfo()) != true)
        );
        if (_spawnedItemsOrSources.Count > 0)
            AddCellsOfSpawnedItemsOrSources(spawnedItems);
    }

    private void AddCellsOfSpawnedItemsOrSources(List<SpawnableItem>? spawnedItems)
    {
        var isSpawner = spawnedItems != null;
        var title = Localizer.GetText(isSpawner ? "key_info_creates" : "key_info_createdby");
        var panel = AddCellPanel(ItemTreeCellsPanel.CellContentType.Creation, title);
        foreach (var other in _spawnedItemsOrSources)
        {
            var cell = panel.AddCell(other);
            if (spawnedItems != null && _showsSpawnChances)
                cell.ShowWithSpawnChance(GetSpawnChanceText(other, spawnedItems));
            else
                cell.ShowAsSpawnedItemOrSource();
        }
    }

    /// <summary>
    /// An item can have several entries in the spawn table, so their probabilities are added up.
    /// Entries of 0.05 and 0.1 for the same item give 0.15, which is formatted as 15 percent.
    /// </summary>
    private static string GetSpawnChanceText(BoardItemData product, List<SpawnableItem> spawnedItems)
    {
        var probability = spawnedItems.Where(spawned => spawned.Item == product).Sum(spawned => spawned.Probability);
        return NumberAndDateFormatter.FormatPercent((decimal)(probability * 100));
    }

    private void AddPanelWithItemsSpawnedByNextLevel()
    {
        // Without a player's item there is nothing to merge, so a chest that was opened as a kind
        // of item gets no panel for its next level.
        var isMergeable = _options.ItemEntity != null && _shownItem.IsMergeable(_options.ItemEntity);
        if (_shownItem is ChestBoardItem && !isMergeable)
            return;
        // Levels start at 1 and indexes at 0, so the item's level is the index of the next item:
        // level 3 is at index 2 and level 4 at index 3. At the last level the result is null and
        // the panel is left out.
        var nextLevelItem = _shownItemSet.Items.ElementAtOrDefault(_shownItem.Level);
        if (nextLevelItem == null)
            return;
        if (!_shownItem.CanSpawnItems() && !nextLevelItem.CanSpawnItems())
            return;
        var spawnedItems = GetSpawnedItemsNotYetInPopup(nextLevelItem);
        if (spawnedItems.Count == 0)
            return;

        var title = Localizer.GetText(_shownItem.CanSpawnItems() ? "key_next_level_also_generates" : "key_next_level_generates");
        var panel = AddCellPanel(ItemTreeCellsPanel.CellContentType.NextLevel, title);
        foreach (var item in spawnedItems)
        {
            // Showing an item here also changes the player's collection, where it is marked as
            // seen but not obtained.
            ItemCollectionHandler?.TryMarkSeenButNotObtained(item.ToItemInfo());
            panel.AddCell(item).ShowAsItemSpawnedByNextLevel();
        }
    }

    /// <summary>
    /// Except drops repeated items as well as those already shown, so each product appears once. A
    /// spawner without a list gives an empty result, and then no panel is added.
    /// </summary>
    private List<BoardItemData> GetSpawnedItemsNotYetInPopup(BoardItemData spawner) =>
        [
            .. (spawner.GetSpawnableItems() ?? [])
                .Select(spawned => spawned.Item)
                .Where(product => product != null && !IsNeverShownAsSource(product))
                .Except(_spawnedItemsOrSources),
        ];
}
