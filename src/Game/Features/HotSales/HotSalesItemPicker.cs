namespace RibbonRoom;

/// <summary>Chooses what goes on sale: for each slot, something a little below what the coming tasks ask for.</summary>
public sealed class HotSalesItemPicker(HotSalesConfig config, BoardEntity player, HotSalesCatalogueService catalogue)
{
    private const int MostRejections = 200;

    private readonly HotSalesRankService _ranks = new(config.RankConfig);
    private readonly HashSet<ItemInfo> _helpedWishes = [];
    private readonly List<ItemInfo> _onSale = [];

    /// <summary>Hears of every decision.</summary>
    public HotSalesItemPickerTesterBase Tester { get; set; } = ConfigClient.IsTester() ? HotSalesTester.Instance : new();

    /// <summary>The records of the new slots, still without stock. Gem slots choose first; a slot that finds nothing is left out.</summary>
    public List<HotSalesEntity.SlotEntity> GetSlots()
    {
        _helpedWishes.Clear();
        _onSale.Clear();
        Tester.Start();
        bool generated = player.BoardTask.DynamicTaskEnabled;
        var active = player.BoardTask.GetDefaultActiveBoardTaskItems();
        int horizon = config.Slots.Select(slot => slot.ItemPicker.TaskMax + 1).DefaultIfEmpty().Max();
        var coming = generated ? [] : ComingTasks().Take(horizon).ToList();
        var available = new AvailableItemSetCalculator(player, Live.MainBoard).GetAvailableItemSets(null);

        List<HotSalesEntity.SlotEntity> picked = [];
        foreach (var slot in config.Slots.OrderBy(slot => (slot.Properties.RewardedSlot, slot.Properties.SlotID)))
        {
            Tester.StartForSlot(slot);
            var tasks = generated ? active : [.. coming.Take(slot.ItemPicker.TaskMax + 1).Skip(slot.ItemPicker.TaskMin)];
            if (tasks.Count > 0)
                Tester.Success_1S_BoardTaskListFound(tasks);
            else if (!generated)
            {
                Tester.Exception_1E1_NoBoardTaskAvailable();
                continue;
            }
            bool rewarded = slot.Properties.RewardedSlot;
            var product = FromWishes(slot, tasks) ?? FromShelves(rewarded, available.ContainsKey);
            if (product is null)
                continue;

            _onSale.Add(product.ItemInfo.AsGiven());
            picked.Add(
                new()
                {
                    ID = slot.Properties.SlotID,
                    ItemInfo = product.ItemInfo,
                    GemPrice = rewarded ? 0 : product.GemCost,
                    Type = (int)(rewarded ? HotSalesSlot.Type.Rewarded : HotSalesSlot.Type.Gem),
                }
            );
            Tester.Success_6S_FinishSlot(product.ItemInfo);
        }

        return picked;
    }

    /// <summary>The designed tasks from the first open one on, without those that are done or could be done now.</summary>
    private IEnumerable<BoardTaskItem> ComingTasks()
    {
        var (record, list) = (player.BoardTask, Live.Balance.BalanceBoardTaskConfig.BoardTaskData);
        var ready = record.GetReadyToDoneTasks(player);
        int first = record.GetSmallestNonCompletedTaskNo();
        if (first == int.MaxValue)
            Tester.Exception_1E2_MaxIntegerStartTask();
        for (int number = first == int.MaxValue ? record.GetMaxCompletedBoardTask() + 1 : first; ; number++)
        {
            if (record.IsTaskCompleted(number))
            {
                Tester.Remove_1R1_AddRemoveCompletedBoardTaskItem(list.GetBoardTaskItem(number));
                continue;
            }
            if (ready.Contains(number))
            {
                Tester.Remove_1R2_AddRemoveDoneableBoardTaskItem(list.GetBoardTaskItem(number));
                continue;
            }
            if (list.GetBoardTaskItem(number) is not { } task)
                yield break;
            yield return task;
        }
    }

    private HotSalesProduct? FromWishes(HotSalesSlotConfig slot, List<BoardTaskItem> tasks)
    {
        bool rewarded = slot.Properties.RewardedSlot;
        // Items of a retired generation are no longer sold.
        var wishes = tasks
            .SelectMany(task => task.GetTakenItems())
            .Where(wish => !ItemChainManager.IsItemArchived(wish.SetID))
            .Distinct()
            .Where(MayBeHelped);
        var ranked = _ranks.SortByRankValue(wishes).ToList();
        if (ranked.Count > 0)
            Tester.Success_2S_ItemValueListFound(ranked, _ranks);
        foreach (var wish in ranked)
        {
            Tester.Success_3S_ItemFoundOnValueList(wish);
            if (Live.MainBoard.GetBoardItemSet(wish.SetID) is not { Items: [.., var top] })
                continue;
            int low = Math.Max(1, wish.Level - slot.ItemPicker.RandomizerItemMinusMin);
            int high = Math.Min(top.Level, rewarded ? wish.Level : wish.Level - slot.ItemPicker.RandomizerItemMinusMax);
            var candidates = Enumerable
                .Range(1, top.Level)
                .Select(level => FindProduct(new(wish.SetID, level), low, high, rewarded))
                .OfType<HotSalesProduct>()
                .ToList();
            if (candidates.Count == 0)
            {
                Tester.Exception_4E1_NoEligibleItem(low, high);
                continue;
            }
            Tester.Success_4S_CatalogueSearch(candidates, low, high);
            _helpedWishes.Add(wish);
            var product = Rng.Pick(candidates);
            Tester.Success_5S_Randomizer(candidates, candidates.IndexOf(product));
            return product;
        }

        return null;
    }

    private bool MayBeHelped(ItemInfo wish)
    {
        if (_helpedWishes.Contains(wish))
            Tester.Remove_2R1_ItemIsAlreadySelected(wish);
        else if (IsSetFull(_helpedWishes, wish.SetID))
            Tester.Remove_2R2_ItemIsAlreadySelected(wish);
        else if (!_ranks.TryGetItemConfig(wish, out _))
            Tester.Remove_2R3_ItemIsNotInValueList(wish);
        else if (!catalogue.Contains(wish.SetID))
            Tester.Remove_2R4_ItemSetIsNotInCatalogue(wish);
        else
            return true;
        return false;
    }

    private HotSalesProduct? FindProduct(ItemInfo item, int low, int high, bool rewarded)
    {
        if (item.Level < low || item.Level > high)
            Tester.Remove_4R5_ItemIsNotInRangeOrDoesntExits(item);
        else if (!catalogue.TryGetItemConfig(item, out var product))
            Tester.Remove_4R1_ItemIsNotInCatalogue(item);
        else if (_onSale.Contains(item))
            Tester.Remove_4R2_ItemIsAlreadySelected(item);
        else if (IsLocked(item))
            Tester.Remove_4R3_ItemIsLocked(item);
        else if (rewarded && !product.Rewarded)
            Tester.Remove_4R4_ItemIsNotRewarded(item);
        else
            return product;
        return null;
    }

    private HotSalesProduct? FromShelves(bool rewarded, Predicate<int> isAvailable)
    {
        var product = AtRandom(rewarded, isAvailable) ?? AtRandom(rewarded, _ => true) ?? Cheapest(rewarded, isAvailable);
        if (product is null)
            Tester.Exception_3E2_NoAvailableSetForRandomOnValueList();
        else
            Tester.Exception_3E1_NoEligibleItemOnValueListWithRandom(product.ItemInfo);
        return product;
    }

    /// <summary>The last item that may be sold, the sets being walked in a random order.</summary>
    private HotSalesProduct? AtRandom(bool rewarded, Predicate<int> isAllowed)
    {
        HotSalesProduct? found = null;
        int rejections = 0;
        foreach (var (setID, products) in catalogue.GetValues().Shuffle())
        {
            if (!isAllowed(setID) || IsSetFull(_onSale, setID))
            {
                rejections++;
                continue;
            }

            foreach (var product in products)
            {
                if (rejections > MostRejections)
                    return found;
                if (MayBeSold(product.ItemInfo, product, rewarded))
                    found = product;
                else
                    rejections++;
            }
        }

        return found;
    }

    /// <summary>Rather something that the player can make but has not met yet than an empty shelf.</summary>
    private HotSalesProduct? Cheapest(bool rewarded, Predicate<int> isAllowed) =>
        catalogue
            .GetValues()
            .Shuffle()
            .Where(set => isAllowed(set.SetID) && !IsSetFull(_onSale, set.SetID))
            .SelectMany(set => set.Items)
            .Where(product => Fits(product.ItemInfo, product, rewarded))
            .MinBy(product => product.GemCost);

    private bool IsSetFull(IEnumerable<ItemInfo> chosen, int setID) => chosen.Count(item => item.SetID == setID) >= config.SameItemSetMax;

    private bool Fits(ItemInfo item, HotSalesProduct product, bool rewarded) => !_onSale.Contains(item) && (!rewarded || product.Rewarded);

    private bool MayBeSold(ItemInfo item, HotSalesProduct product, bool rewarded) => Fits(item, product, rewarded) && !IsLocked(item);

    /// <summary>The player has not had it yet.</summary>
    private static bool IsLocked(ItemInfo item) => ItemCollectionHandler.Current?.IsNewItem(item) == true;
}
