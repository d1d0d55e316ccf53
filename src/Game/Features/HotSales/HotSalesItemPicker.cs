namespace RibbonRoom;

/// <summary>Chooses what goes on sale: for each slot, something a little below what the coming tasks ask for.</summary>
public sealed class HotSalesItemPicker(HotSalesConfig config, BoardEntity player, HotSalesCatalogueService catalogue)
{
    private const int MostRejections = 200;

    private readonly HotSalesRankService _ranks = new(config.RankConfig);
    private readonly HashSet<ItemInfo> _helpedWishes = [];
    private readonly List<ItemInfo> _onSale = [];

    /// <summary>Hears of every decision; players have none.</summary>
    public HotSalesTester? Tester { get; set; } = ConfigClient.IsTester() ? HotSalesTester.Instance : null;

    /// <summary>The records of the new slots, still without stock. Gem slots choose first; a slot that finds nothing is left out.</summary>
    public List<HotSalesEntity.SlotEntity> GetSlots()
    {
        _helpedWishes.Clear();
        _onSale.Clear();
        Tester?.Start();
        bool generated = player.BoardTask.DynamicTaskEnabled;
        var active = player.BoardTask.GetDefaultActiveBoardTaskItems();
        int horizon = config.Slots.Select(slot => slot.ItemPicker.TaskMax + 1).DefaultIfEmpty().Max();
        var coming = generated ? [] : ComingTasks().Take(horizon).ToList();
        var available = new AvailableItemSetCalculator(player, CurrentGame.MainBoard).GetAvailableItemSets(null);

        List<HotSalesEntity.SlotEntity> picked = [];
        foreach (var slot in config.Slots.OrderBy(slot => (slot.Properties.RewardedSlot, slot.Properties.SlotID)))
        {
            Tester?.StartSlot(slot.Properties.SlotID);
            var tasks = generated ? active : [.. coming.Take(slot.ItemPicker.TaskMax + 1).Skip(slot.ItemPicker.TaskMin)];
            if (tasks.Count > 0)
                Tester?.Note("1S", $"[{tasks[0].TaskNo}, {tasks[^1].TaskNo}]{Tester.RemovedTasks}");
            else if (!generated)
            {
                Tester?.Note("1E1", "No Task Close Slot!");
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
            Tester?.Note("6S", $"Selected Item {product.ItemInfo}");
        }

        return picked;
    }

    /// <summary>The designed tasks from the first open one on, without those that are done or could be done now.</summary>
    private IEnumerable<BoardTaskItem> ComingTasks()
    {
        var (record, list) = (player.BoardTask, CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData);
        var ready = record.GetReadyToDoneTasks(player);
        int first = record.GetSmallestNonCompletedTaskNo();
        if (first == int.MaxValue)
            Tester?.Note("1E2", "No Completed Task and Active Task");
        for (int number = first == int.MaxValue ? record.GetMaxCompletedBoardTask() + 1 : first; ; number++)
        {
            if (record.IsTaskCompleted(number))
            {
                Tester?.RemoveTask("1R1", list.GetBoardTaskItem(number));
                continue;
            }
            if (ready.Contains(number))
            {
                Tester?.RemoveTask("1R2", list.GetBoardTaskItem(number));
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
            Tester?.Note("2S", HotSalesTester.List(ranked.Select(WithRank)) + Tester.RemovedItems);
        foreach (var wish in ranked)
        {
            Tester?.Select(wish);
            if (CurrentGame.MainBoard.GetBoardItemSet(wish.SetID) is not { Items: [.., var top] })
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
                Tester?.Note("4E1", $"TargetLevels: [{low}, {high}]\nCatalogue Empty!{Tester.RemovedItems}");
                continue;
            }
            Tester?.Note(
                "4S",
                $"TargetLevels: [{low}, {high}]\n{HotSalesTester.List(candidates.Select(product => $"({product.ItemInfo})"))}{Tester.RemovedItems}"
            );
            _helpedWishes.Add(wish);
            var product = Rng.Pick(candidates);
            Tester?.Note(
                "5S",
                $"{HotSalesTester.List(candidates.Select((other, index) => $"({other.ItemInfo}, {index})"))}\nRandomizerIndex: {candidates.IndexOf(product)}"
            );
            return product;
        }

        return null;
    }

    private string WithRank(ItemInfo wish) => $"({wish}, {(_ranks.TryGetItemConfig(wish, out int rank) ? rank : 0)})";

    private bool MayBeHelped(ItemInfo wish)
    {
        if (_helpedWishes.Contains(wish))
            Tester?.Remove("2R1", wish);
        else if (IsSetFull(_helpedWishes, wish.SetID))
            Tester?.Remove("2R2", wish);
        else if (!_ranks.TryGetItemConfig(wish, out _))
            Tester?.Remove("2R3", wish);
        else if (!catalogue.Contains(wish.SetID))
            Tester?.Remove("2R4", wish);
        else
            return true;
        return false;
    }

    private HotSalesProduct? FindProduct(ItemInfo item, int low, int high, bool rewarded)
    {
        if (item.Level < low || item.Level > high)
            Tester?.Remove("4R5", item);
        else if (!catalogue.TryGetItemConfig(item, out var product))
            Tester?.Remove("4R1", item);
        else if (_onSale.Contains(item))
            Tester?.Remove("4R2", item);
        else if (IsLocked(item))
            Tester?.Remove("4R3", item);
        else if (rewarded && !product.Rewarded)
            Tester?.Remove("4R4", item);
        else
            return product;
        return null;
    }

    private HotSalesProduct? FromShelves(bool rewarded, Predicate<int> isAvailable)
    {
        var product = AtRandom(rewarded, isAvailable) ?? AtRandom(rewarded, _ => true) ?? Cheapest(rewarded, isAvailable);
        if (product is null)
            Tester?.Note("3E2", "No Random Item Close Slot!");
        else
            Tester?.Note("3E1", $"Value List Empty:!\nRandom Item: {product.ItemInfo}");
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
