/*
 * Chooses one product for each configured slot, in a single pass that PickItemsForSlots leads. For
 * a slot it takes the tasks in view, ranks the items they require, and searches the catalogue
 * around the level of each until one yields a product; if none does, it falls back to a random or
 * the cheapest product. The slots depend on each other through two collections, the requested
 * items already served and the items already on sale, which are cleared at the start of a pass and
 * grow with each slot. The tester log only records the steps.
 */
namespace RibbonRoom;

/// <summary>Picks the items on sale. For each slot, it looks for an item a few levels below those that the next tasks require.</summary>
public sealed class HotSalesItemPicker(HotSalesConfig config, PlayerSave player, HotSalesCatalogue catalogue)
{
    /// <summary>
    /// The comparison is strict: the random search still goes on at 200 rejections and stops at
    /// 201. A skipped set counts as one rejection, however many products it has.
    /// </summary>
    private const int MaxRejectionsInSearch = 200;

    private readonly HotSalesItemRanks _itemRanks = new(config.RankConfig);
    /// <summary>
    /// Holds what the tasks asked for, not what was sold for it. A request for level 6 is stored as
    /// level 6 even if the slot offers level 4. Fallback products leave no entry here.
    /// </summary>
    private readonly HashSet<ItemInfo> _requestedItemsWithPickedProduct = [];
    /// <summary>
    /// Holds the products chosen so far, from requests and fallbacks alike, so that no later slot
    /// offers the same item again.
    /// </summary>
    private readonly List<ItemInfo> _itemsOnSale = [];

    /// <summary>Logs every decision. Null for normal players.</summary>
    public HotSalesTesterLog? TesterLog { get; set; } = Installation.IsTester() ? HotSalesTesterLog.Instance : null;

    /// <summary>
    /// Picks the products for all slots, but not how many of each the player can buy. Slots that cost gems come first. Slots without a
    /// product are left out.
    /// </summary>
    public List<HotSalesEntity.HotSaleItemEntity> PickItemsForSlots()
    {
        ClearPreviousPicks();
        bool usesGeneratedTasks = player.BoardTask.DynamicTaskEnabled;
        // Generated tasks are shared by all slots as one list. Predefined tasks are fetched once,
        // as far as the most far-sighted slot looks, and each slot then cuts out its own range.
        var tasksForAllSlots = usesGeneratedTasks ? player.BoardTask.GetTasksCountedTowardsLimit() : GetTasksConsideredForAnySlot();
        var maxLevelsByItemSetId = new TaskItemSetFinder(player, CurrentGame.MainBoardData).GetMaxLevelsByItemSetId(
            setIdsBeingIntroduced: []
        );
        // Only the set IDs matter here; the levels are dropped. The fallback uses them to prefer
        // sets that tasks can ask for.
        var setIdsThatTasksCanRequire = maxLevelsByItemSetId.Keys.ToHashSet();
        List<HotSalesEntity.HotSaleItemEntity> pickedSlots = [];
        // False sorts before true, so slots paid with gems choose while all items are still free,
        // and ad slots get their pick from what is left.
        var slotsWithAdSlotsLast = config.Slots.OrderBy(slot => slot.Properties.RewardedSlot).ThenBy(slot => slot.Properties.SlotID);
        foreach (var slot in slotsWithAdSlotsLast)
        {
            TesterLog?.StartSlotLog(slot.Properties.SlotID);
            var tasks = usesGeneratedTasks ? tasksForAllSlots : GetTasksConsideredForSlot(slot, tasksForAllSlots);
            var product = PickProductForSlot(slot, tasks, canSellWithoutTasks: usesGeneratedTasks, setIdsThatTasksCanRequire.Contains);
            if (product is null)
                continue;
            // Must happen before the next slot is handled, or two slots could offer the same item.
            // The current version is stored because the later checks compare against it.
            _itemsOnSale.Add(product.ItemInfo.ToCurrentVersionOfItem());
            pickedSlots.Add(CreateSlotEntity(slot.Properties, product));
            TesterLog?.LogItemPickerStep("6S", $"Selected Item {product.ItemInfo}");
        }
        return pickedSlots;
    }

    /// <summary>
    /// An empty task list closes the slot only when tasks are predefined. With generated tasks it
    /// yields no requested item, and the slot goes straight to the fallback.
    /// </summary>
    private HotSalesProduct? PickProductForSlot(
        HotSalesSlotConfig slot,
        List<CustomerTask> tasks,
        bool canSellWithoutTasks,
        Predicate<int> isItemSetAvailable
    )
    {
        if (tasks.Count == 0 && !canSellWithoutTasks)
        {
            TesterLog?.LogItemPickerStep("1E1", "No Task Close Slot!");
            return null;
        }
        // The indexing and the TesterLog access inside the text are reached only with a log
        // present, because the conditional call skips its arguments when TesterLog is null.
        if (tasks.Count > 0)
            TesterLog?.LogItemPickerStep("1S", $"[{tasks[0].TaskNo}, {tasks[^1].TaskNo}]{TesterLog.TasksIgnoredByItemPickerText}");

        return PickProductForTasks(slot, tasks) ?? PickFallbackProduct(slot.Properties.RewardedSlot, isItemSetAvailable);
    }

    /// <summary>
    /// The picker outlives a single pass. Without this, the items of the previous sale period would
    /// still count as on sale and be rejected.
    /// </summary>
    private void ClearPreviousPicks()
    {
        _requestedItemsWithPickedProduct.Clear();
        _itemsOnSale.Clear();
        TesterLog?.StartNewLog();
    }

    private static HotSalesEntity.HotSaleItemEntity CreateSlotEntity(
        HotSalesSlotConfig.SlotPropertiesConfig slot,
        HotSalesProduct product
    ) =>
        new()
        {
            ID = slot.SlotID,
            ItemInfo = product.ItemInfo,
            GemPrice = slot.RewardedSlot ? 0 : product.GemCost,
            Type = (int)(slot.RewardedSlot ? HotSalesSlot.Type.Rewarded : HotSalesSlot.Type.Gem),
        };

    private List<CustomerTask> GetTasksConsideredForAnySlot()
    {
        // TaskMax is an index counted from 0 and included in the range, hence the added 1: slots
        // with 2 and 5 need 6 tasks. Without DefaultIfEmpty, Max would throw when no slots are
        // configured; so it gives 0.
        int maxTaskCount = config.Slots.Select(slot => slot.ItemPicker.TaskMax + 1).DefaultIfEmpty().Max();
        // The list is built here so that the lazy walk over the tasks, which also logs the ignored
        // ones, runs once and not again for each slot.
        return GetUpcomingTasks().Take(maxTaskCount).ToList();
    }

    /// <summary>
    /// With TaskMin 1 and TaskMax 3, the first 4 tasks are taken and 1 is skipped, which leaves
    /// those at index 1, 2 and 3. If fewer tasks are ahead, the result is shorter or empty.
    /// </summary>
    private static List<CustomerTask> GetTasksConsideredForSlot(HotSalesSlotConfig slot, List<CustomerTask> upcomingTasks) =>
        [.. upcomingTasks.Take(slot.ItemPicker.TaskMax + 1).Skip(slot.ItemPicker.TaskMin)];

    /// <summary>
    /// Returns the predefined tasks that are still ahead, starting with the first open one. Leaves out tasks that are completed or can be
    /// completed now.
    /// </summary>
    private IEnumerable<CustomerTask> GetUpcomingTasks()
    {
        var taskDefinitions = CurrentGame.Balance.BoardTasksConfig.BoardTaskData;
        var completableNumbers = player.BoardTask.GetCompletableTaskNumbers(player);
        int number = GetFirstUncompletedTaskNumber();
        // Ends at the first number that has no definition and is neither completed nor
        // completable, or when the caller stops asking. If 7 and 9 are open, 8 is completable and
        // 10 is undefined, it yields 7 and 9.
        while (true)
        {
            var task = taskDefinitions.GetTaskDefinition(number);
            if (player.BoardTask.IsTaskCompleted(number))
                TesterLog?.LogTaskIgnoredByItemPicker("1R1", task);
            else if (completableNumbers.Contains(number))
                TesterLog?.LogTaskIgnoredByItemPicker("1R2", task);
            else if (task != null)
                yield return task;
            else
                yield break;
            number++;
        }
    }

    private int GetFirstUncompletedTaskNumber()
    {
        int number = player.BoardTask.GetLowestUncompletedTaskNumber();
        // int.MaxValue means that no uncompleted task was found. The search then starts after the
        // highest completed one, so 41 gives 42.
        if (number != int.MaxValue)
            return number;
        TesterLog?.LogItemPickerStep("1E2", "No Completed Task and Active Task");
        return player.BoardTask.GetHighestCompletedTaskNumber() + 1;
    }

    private HotSalesProduct? PickProductForTasks(HotSalesSlotConfig slot, List<CustomerTask> tasks)
    {
        foreach (var requestedItem in GetRequestedItemsByRank(tasks))
        {
            TesterLog?.LogRequestedItemSelection(requestedItem);
            var products = FindProductsForRequestedItem(slot, requestedItem);
            if (products.Count == 0)
                continue;
            // Recorded only once a product is certain. A request without a product stays open to
            // later slots, whose level range may differ.
            _requestedItemsWithPickedProduct.Add(requestedItem);
            var product = Rng.PickElement(products);
            TesterLog?.LogItemPickerStep(
                "5S",
                $"{HotSalesTesterLog.FormatList(products.Select((other, index) => $"({other.ItemInfo}, {index})"))}\nRandomizerIndex: {products.IndexOf(product)}"
            );
            return product;
        }
        return null;
    }

    private List<ItemInfo> GetRequestedItemsByRank(List<CustomerTask> tasks)
    {
        // Archived items are not offered, even if a task still requires them.
        var requestedItems = tasks
            .SelectMany(task => task.GetRequiredItems())
            .Where(item => !CurrentGame.ItemChains.IsItemSetArchived(item.SetID))
            .Distinct()
            .Where(CanPickProductForRequestedItem);
        // ToList runs the filters exactly once. They log each rejected item, so this must also
        // happen before the text below reads the rejections.
        var rankedItems = _itemRanks.GetRankedItemsHighestFirst(requestedItems).ToList();
        if (rankedItems.Count > 0)
            TesterLog?.LogItemPickerStep(
                "2S",
                HotSalesTesterLog.FormatList(rankedItems.Select(DescribeItemRank)) + TesterLog.ItemsRejectedByItemPickerText
            );
        return rankedItems;
    }

    private List<HotSalesProduct> FindProductsForRequestedItem(HotSalesSlotConfig slot, ItemInfo requestedItem)
    {
        var itemSet = CurrentGame.MainBoardData.GetItemSetInCurrentChainVersion(requestedItem.SetID);
        if (itemSet is not { Items.Count: > 0 })
            return [];
        bool isPaidByAd = slot.Properties.RewardedSlot;
        // Relies on the set's items being in ascending order of level.
        int topLevel = itemSet.Items[^1].Level;
        var (minLevel, maxLevel) = GetOfferedItemLevelRange(slot, requestedItem.Level, topLevel);
        List<HotSalesProduct> products = [];
        // Walks through all levels and not just the range, so that the log also names those
        // outside it.
        for (int level = 1; level <= topLevel; level++)
        {
            var item = new ItemInfo(requestedItem.SetID, level);
            if (level < minLevel || level > maxLevel)
                TesterLog?.LogItemRejectedByItemPicker("4R5", item);
            else if (FindSellableProduct(item, isPaidByAd) is { } product)
                products.Add(product);
        }
        LogProductsForRequestedItem(products, minLevel, maxLevel);
        return products;
    }

    /// <summary>
    /// For a request of level 6 with RandomizerItemMinusMin 3, RandomizerItemMinusMax 1 and a top
    /// level of 10, the range is 3 to 5; an ad slot gets 3 to 6. For a request of level 1, the same
    /// gem slot gets 1 to 0, an empty range, and so no product.
    /// </summary>
    private static (int Min, int Max) GetOfferedItemLevelRange(HotSalesSlotConfig slot, int requestedLevel, int topLevel)
    {
        int minLevel = Math.Max(1, requestedLevel - slot.ItemPicker.RandomizerItemMinusMin);
        int minLevelsBelowRequest = slot.Properties.RewardedSlot ? 0 : slot.ItemPicker.RandomizerItemMinusMax;
        int maxLevel = Math.Min(topLevel, requestedLevel - minLevelsBelowRequest);
        return (minLevel, maxLevel);
    }

    private void LogProductsForRequestedItem(List<HotSalesProduct> products, int minLevel, int maxLevel)
    {
        if (products.Count == 0)
            TesterLog?.LogItemPickerStep(
                "4E1",
                $"TargetLevels: [{minLevel}, {maxLevel}]\nCatalogue Empty!{TesterLog.ItemsRejectedByItemPickerText}"
            );
        else
            TesterLog?.LogItemPickerStep(
                "4S",
                $"TargetLevels: [{minLevel}, {maxLevel}]\n{HotSalesTesterLog.FormatList(products.Select(product => $"({product.ItemInfo})"))}{TesterLog.ItemsRejectedByItemPickerText}"
            );
    }

    private string DescribeItemRank(ItemInfo requestedItem) =>
        $"({requestedItem}, {(_itemRanks.TryGetValue(requestedItem, out int rank) ? rank : 0)})";

    /// <summary>
    /// Only the first failing check is logged, so the order decides which code testers see. The set
    /// limit here counts requests already served, whereas the fallback counts items on sale.
    /// </summary>
    private bool CanPickProductForRequestedItem(ItemInfo requestedItem)
    {
        if (_requestedItemsWithPickedProduct.Contains(requestedItem))
            TesterLog?.LogItemRejectedByItemPicker("2R1", requestedItem);
        else if (IsMaxItemCountOfSetReached(_requestedItemsWithPickedProduct, requestedItem.SetID))
            TesterLog?.LogItemRejectedByItemPicker("2R2", requestedItem);
        else if (!_itemRanks.TryGetValue(requestedItem, out _))
            TesterLog?.LogItemRejectedByItemPicker("2R3", requestedItem);
        else if (!catalogue.ContainsItemSet(requestedItem.SetID))
            TesterLog?.LogItemRejectedByItemPicker("2R4", requestedItem);
        else
            return true;
        return false;
    }

    private HotSalesProduct? FindSellableProduct(ItemInfo item, bool isPaidByWatchingAd)
    {
        // Comes first because the ad check and the result need the product it finds.
        if (!catalogue.TryGetValue(item, out var product))
            TesterLog?.LogItemRejectedByItemPicker("4R1", item);
        else if (_itemsOnSale.Contains(item))
            TesterLog?.LogItemRejectedByItemPicker("4R2", item);
        else if (IsUndiscovered(item))
            TesterLog?.LogItemRejectedByItemPicker("4R3", item);
        else if (isPaidByWatchingAd && !product.CanBeBoughtByWatchingAd)
            TesterLog?.LogItemRejectedByItemPicker("4R4", item);
        else
            return product;
        return null;
    }

    private HotSalesProduct? PickFallbackProduct(bool isPaidByWatchingAd, Predicate<int> isItemSetAvailable)
    {
        // Each step runs only if the one before found nothing: discovered products of sets that
        // tasks can require, then of any set, then the cheapest of the required sets, discovered
        // or not. Among equal prices the shuffled order decides, as MinBy keeps the first.
        var product = FindRandomSellableProduct(isPaidByWatchingAd, isItemSetAvailable)
            ?? FindRandomSellableProduct(isPaidByWatchingAd, _ => true)
            ?? FindCheapestProduct(isPaidByWatchingAd, isItemSetAvailable);
        if (product is null)
            TesterLog?.LogItemPickerStep("3E2", "No Random Item Close Slot!");
        else
            TesterLog?.LogItemPickerStep("3E1", $"Value List Empty:!\nRandom Item: {product.ItemInfo}");
        return product;
    }

    /// <summary>
    /// Looks through the item sets in random order for products that can be sold, and returns the last one found. The search ends early if
    /// too many products were rejected.
    /// </summary>
    private HotSalesProduct? FindRandomSellableProduct(bool isPaidByWatchingAd, Predicate<int> isItemSetAllowed)
    {
        HotSalesProduct? lastSellableProduct = null;
        int rejections = 0;
        foreach (var (setID, products) in catalogue.GetProductsByItemSet().ToShuffledList())
        {
            if (!isItemSetAllowed(setID) || IsMaxItemCountOfSetReached(_itemsOnSale, setID))
            {
                rejections++;
                continue;
            }

            foreach (var product in products)
            {
                if (rejections > MaxRejectionsInSearch)
                    return lastSellableProduct;
                // A later match replaces an earlier one, so the last suitable product of the last
                // suitable set in the shuffled order wins, unless the limit ends the search
                // sooner.
                if (IsDiscoveredAndCanBeOffered(product.ItemInfo, product, isPaidByWatchingAd))
                    lastSellableProduct = product;
                else
                    rejections++;
            }
        }

        return lastSellableProduct;
    }

    /// <summary>
    /// Returns the cheapest product, as the last resort before a slot stays empty. Also considers items that the player can make but has
    /// not discovered yet.
    /// </summary>
    private HotSalesProduct? FindCheapestProduct(bool isPaidByWatchingAd, Predicate<int> isItemSetAllowed) =>
        catalogue
            .GetProductsByItemSet()
            .ToShuffledList()
            .Where(set => isItemSetAllowed(set.SetID) && !IsMaxItemCountOfSetReached(_itemsOnSale, set.SetID))
            .SelectMany(set => set.Items)
            .Where(product => CanOfferProduct(product.ItemInfo, product, isPaidByWatchingAd))
            .MinBy(product => product.GemCost);

    /// <summary>
    /// With SameItemSetMax 2, a set that already has two chosen items is full, and a third is
    /// refused.
    /// </summary>
    private bool IsMaxItemCountOfSetReached(IEnumerable<ItemInfo> chosenItems, int itemSetId) =>
        chosenItems.Count(item => item.SetID == itemSetId) >= config.SameItemSetMax;

    private bool CanOfferProduct(ItemInfo item, HotSalesProduct product, bool isPaidByWatchingAd) =>
        !_itemsOnSale.Contains(item) && (!isPaidByWatchingAd || product.CanBeBoughtByWatchingAd);

    /// <summary>
    /// Without an item collection handler, IsUndiscovered is false and the item passes as
    /// discovered.
    /// </summary>
    private bool IsDiscoveredAndCanBeOffered(ItemInfo item, HotSalesProduct product, bool isPaidByWatchingAd) =>
        CanOfferProduct(item, product, isPaidByWatchingAd) && !IsUndiscovered(item);

    /// <summary>True if the player has not had the item yet.</summary>
    private static bool IsUndiscovered(ItemInfo item) => ItemCollectionHandler.Current?.IsUndiscovered(item) == true;
}
