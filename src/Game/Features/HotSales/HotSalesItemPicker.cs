namespace RibbonRoom;

/// <summary>Chooses what goes on sale: for each slot, something a little below what the coming tasks ask for.</summary>
public sealed class HotSalesItemPicker(HotSalesConfig config, BoardEntity player, HotSalesCatalogue catalogue)
{
    private const int MaxRejections = 200;

    private readonly HotSalesItemRanks _itemRanks = new(config.RankConfig);
    private readonly HashSet<ItemInfo> _requestedItemsWithOffer = [];
    private readonly List<ItemInfo> _itemsOnSale = [];

    /// <summary>Hears of every decision; players have none.</summary>
    public HotSalesTesterLog? TesterLog { get; set; } = ConfigClient.IsTester() ? HotSalesTesterLog.Instance : null;

    /// <summary>The records of the new slots, still without stock. Gem slots choose first; a slot that finds nothing is left out.</summary>
    public List<HotSalesEntity.SlotEntity> PickSlots()
    {
        _requestedItemsWithOffer.Clear();
        _itemsOnSale.Clear();
        TesterLog?.StartNewLog();
        bool generated = player.BoardTask.DynamicTaskEnabled;
        var active = player.BoardTask.GetActiveTasksInStripPlaces();
        int horizon = config.Slots.Select(slot => slot.ItemPicker.TaskMax + 1).DefaultIfEmpty().Max();
        var coming = generated ? [] : GetUpcomingTasks().Take(horizon).ToList();
        var available = new AvailableItemSetCalculator(player, CurrentGame.MainBoardData).GetMaxLevelsByItemSetId(null);

        List<HotSalesEntity.SlotEntity> picked = [];
        foreach (var slot in config.Slots.OrderBy(slot => (slot.Properties.RewardedSlot, slot.Properties.SlotID)))
        {
            TesterLog?.StartSlot(slot.Properties.SlotID);
            var tasks = generated ? active : [.. coming.Take(slot.ItemPicker.TaskMax + 1).Skip(slot.ItemPicker.TaskMin)];
            if (tasks.Count > 0)
                TesterLog?.LogStep("1S", $"[{tasks[0].TaskNo}, {tasks[^1].TaskNo}]{TesterLog.RemovedTasksText}");
            else if (!generated)
            {
                TesterLog?.LogStep("1E1", "No Task Close Slot!");
                continue;
            }
            bool rewarded = slot.Properties.RewardedSlot;
            var product = PickProductForTasks(slot, tasks) ?? PickFallbackProduct(rewarded, available.ContainsKey);
            if (product is null)
                continue;

            _itemsOnSale.Add(product.ItemInfo.ToGrantedItemInfo());
            picked.Add(
                new()
                {
                    ID = slot.Properties.SlotID,
                    ItemInfo = product.ItemInfo,
                    GemPrice = rewarded ? 0 : product.GemCost,
                    Type = (int)(rewarded ? HotSalesSlot.Type.Rewarded : HotSalesSlot.Type.Gem),
                }
            );
            TesterLog?.LogStep("6S", $"Selected Item {product.ItemInfo}");
        }

        return picked;
    }

    /// <summary>The designed tasks from the first open one on, without those that are done or could be done now.</summary>
    private IEnumerable<BoardTaskItem> GetUpcomingTasks()
    {
        var (record, list) = (player.BoardTask, CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData);
        var ready = record.GetCompletableTaskNumbers(player);
        int first = record.GetMinUncompletedTaskNo();
        if (first == int.MaxValue)
            TesterLog?.LogStep("1E2", "No Completed Task and Active Task");
        for (int number = first == int.MaxValue ? record.GetMaxCompletedTaskNo() + 1 : first; ; number++)
        {
            if (record.IsTaskCompleted(number))
            {
                TesterLog?.LogRemovedTask("1R1", list.GetTaskDefinition(number));
                continue;
            }
            if (ready.Contains(number))
            {
                TesterLog?.LogRemovedTask("1R2", list.GetTaskDefinition(number));
                continue;
            }
            if (list.GetTaskDefinition(number) is not { } task)
                yield break;
            yield return task;
        }
    }

    private HotSalesProduct? PickProductForTasks(HotSalesSlotConfig slot, List<BoardTaskItem> tasks)
    {
        bool rewarded = slot.Properties.RewardedSlot;
        // Items of a retired generation are no longer sold.
        var wishes = tasks
            .SelectMany(task => task.GetRequiredItems())
            .Where(wish => !ItemChainManager.IsItemArchived(wish.SetID))
            .Distinct()
            .Where(CanOfferForRequestedItem);
        var ranked = _itemRanks.SortByRankValue(wishes).ToList();
        if (ranked.Count > 0)
            TesterLog?.LogStep("2S", HotSalesTesterLog.FormatList(ranked.Select(DescribeRank)) + TesterLog.RemovedItemsText);
        foreach (var wish in ranked)
        {
            TesterLog?.LogSelectedRequest(wish);
            if (CurrentGame.MainBoardData.GetBoardItemSet(wish.SetID) is not { Items: [.., var top] })
                continue;
            int low = Math.Max(1, wish.Level - slot.ItemPicker.RandomizerItemMinusMin);
            int high = Math.Min(top.Level, rewarded ? wish.Level : wish.Level - slot.ItemPicker.RandomizerItemMinusMax);
            var candidates = Enumerable
                .Range(1, top.Level)
                .Select(level => FindSellableProduct(new(wish.SetID, level), low, high, rewarded))
                .OfType<HotSalesProduct>()
                .ToList();
            if (candidates.Count == 0)
            {
                TesterLog?.LogStep("4E1", $"TargetLevels: [{low}, {high}]\nCatalogue Empty!{TesterLog.RemovedItemsText}");
                continue;
            }
            TesterLog?.LogStep(
                "4S",
                $"TargetLevels: [{low}, {high}]\n{HotSalesTesterLog.FormatList(candidates.Select(product => $"({product.ItemInfo})"))}{TesterLog.RemovedItemsText}"
            );
            _requestedItemsWithOffer.Add(wish);
            var product = Rng.PickItem(candidates);
            TesterLog?.LogStep(
                "5S",
                $"{HotSalesTesterLog.FormatList(candidates.Select((other, index) => $"({other.ItemInfo}, {index})"))}\nRandomizerIndex: {candidates.IndexOf(product)}"
            );
            return product;
        }

        return null;
    }

    private string DescribeRank(ItemInfo requestedItem) =>
        $"({requestedItem}, {(_itemRanks.TryGetValue(requestedItem, out int rank) ? rank : 0)})";

    private bool CanOfferForRequestedItem(ItemInfo requestedItem)
    {
        if (_requestedItemsWithOffer.Contains(requestedItem))
            TesterLog?.LogRemovedItem("2R1", requestedItem);
        else if (IsItemSetLimitReached(_requestedItemsWithOffer, requestedItem.SetID))
            TesterLog?.LogRemovedItem("2R2", requestedItem);
        else if (!_itemRanks.TryGetValue(requestedItem, out _))
            TesterLog?.LogRemovedItem("2R3", requestedItem);
        else if (!catalogue.ContainsItemSet(requestedItem.SetID))
            TesterLog?.LogRemovedItem("2R4", requestedItem);
        else
            return true;
        return false;
    }

    private HotSalesProduct? FindSellableProduct(ItemInfo item, int minLevel, int maxLevel, bool isPaidByAd)
    {
        if (item.Level < minLevel || item.Level > maxLevel)
            TesterLog?.LogRemovedItem("4R5", item);
        else if (!catalogue.TryGetValue(item, out var product))
            TesterLog?.LogRemovedItem("4R1", item);
        else if (_itemsOnSale.Contains(item))
            TesterLog?.LogRemovedItem("4R2", item);
        else if (IsUndiscovered(item))
            TesterLog?.LogRemovedItem("4R3", item);
        else if (isPaidByAd && !product.IsAvailableForAd)
            TesterLog?.LogRemovedItem("4R4", item);
        else
            return product;
        return null;
    }

    private HotSalesProduct? PickFallbackProduct(bool isPaidByAd, Predicate<int> isAvailable)
    {
        var product = PickRandomProduct(isPaidByAd, isAvailable)
            ?? PickRandomProduct(isPaidByAd, _ => true)
            ?? FindCheapestProduct(isPaidByAd, isAvailable);
        if (product is null)
            TesterLog?.LogStep("3E2", "No Random Item Close Slot!");
        else
            TesterLog?.LogStep("3E1", $"Value List Empty:!\nRandom Item: {product.ItemInfo}");
        return product;
    }

    /// <summary>The last item that may be sold, the sets being walked in a random order.</summary>
    private HotSalesProduct? PickRandomProduct(bool isPaidByAd, Predicate<int> isAllowed)
    {
        HotSalesProduct? found = null;
        int rejections = 0;
        foreach (var (setID, products) in catalogue.GetProductsByItemSet().Shuffle())
        {
            if (!isAllowed(setID) || IsItemSetLimitReached(_itemsOnSale, setID))
            {
                rejections++;
                continue;
            }

            foreach (var product in products)
            {
                if (rejections > MaxRejections)
                    return found;
                if (CanBeSold(product.ItemInfo, product, isPaidByAd))
                    found = product;
                else
                    rejections++;
            }
        }

        return found;
    }

    /// <summary>Rather something that the player can make but has not met yet than an empty shelf.</summary>
    private HotSalesProduct? FindCheapestProduct(bool isPaidByAd, Predicate<int> isAllowed) =>
        catalogue
            .GetProductsByItemSet()
            .Shuffle()
            .Where(set => isAllowed(set.SetID) && !IsItemSetLimitReached(_itemsOnSale, set.SetID))
            .SelectMany(set => set.Items)
            .Where(product => CanFillSlot(product.ItemInfo, product, isPaidByAd))
            .MinBy(product => product.GemCost);

    private bool IsItemSetLimitReached(IEnumerable<ItemInfo> chosen, int setID) =>
        chosen.Count(item => item.SetID == setID) >= config.SameItemSetMax;

    private bool CanFillSlot(ItemInfo item, HotSalesProduct product, bool isPaidByAd) =>
        !_itemsOnSale.Contains(item) && (!isPaidByAd || product.IsAvailableForAd);

    private bool CanBeSold(ItemInfo item, HotSalesProduct product, bool isPaidByAd) =>
        CanFillSlot(item, product, isPaidByAd) && !IsUndiscovered(item);

    /// <summary>The player has not had it yet.</summary>
    private static bool IsUndiscovered(ItemInfo item) => ItemCollectionHandler.Current?.IsUndiscovered(item) == true;
}
