/*
 * Fills the sale slots one after another, trying less fitting sources only when better ones give
 * nothing: a task's wish, a random item of an available set, a random item of any set, and last
 * the cheapest one of an available set. Pick is the way in and resets the two collections that the
 * slots share. _helpedWishes keeps two slots from serving the same wish, and _onSale keeps later
 * slots off what earlier ones took, so the order of the slots decides who gets what.
 */
namespace VevazAzovaz.Shop;

/// <summary>Chooses what goes on sale: for each slot, something a little below what the coming tasks ask for.</summary>
public sealed class HotSalesItemPicker(VeskHotSalesConfig config, BoardEntity player, HotSalesCatalogueService catalogue)
{
    private const int MostRejections = 200;

    private readonly HotSalesRankService _ranks = new(config.RankConfig);
    private readonly HashSet<ItemInfo> _helpedWishes = [];
    private readonly List<ItemInfo> _onSale = [];

    /// <summary>The records of the new slots, still without stock. Gem slots choose first; a slot that finds nothing is left out.</summary>
    public List<HotSalesEntity.SlotEntity> Pick()
    {
        _helpedWishes.Clear();
        _onSale.Clear();
        bool generated = player.BoardTask.DynamicTaskEnabled;
        var active = player.BoardTask.GetDefaultActiveBoardTaskItems();
        // TaskMax counts from zero and is included, hence the added 1. Without slots the horizon
        // is 0 and no task is read.
        int horizon = config.Slots.Select(slot => slot.ItemPicker.TaskMax + 1).DefaultIfEmpty().Max();
        var coming = generated ? [] : ComingTasks().Take(horizon).ToList();
        var available = new AvailableItemSetCalculator(player, Live.MainBoard).GetAvailableItemSets(null);

        List<HotSalesEntity.SlotEntity> picked = [];
        // False sorts before true, so gem slots come before rewarded ones, and each group goes by
        // SlotID.
        foreach (var slot in config.Slots.OrderBy(slot => (slot.Properties.RewardedSlot, slot.Properties.SlotID)))
        {
            // With TaskMin 1 and TaskMax 3 this takes four tasks and drops the first, leaving the
            // second to the fourth. Generated tasks have no such window: each slot sees all the
            // active ones, and having none does not skip the slot, which then goes on to the
            // random choices.
            var tasks = generated ? active : [.. coming.Take(slot.ItemPicker.TaskMax + 1).Skip(slot.ItemPicker.TaskMin)];
            if (!generated && tasks.Count == 0)
                continue;
            bool rewarded = slot.Properties.RewardedSlot;
            var product = FromWishes(slot, tasks)
                ?? AtRandom(rewarded, available.ContainsKey)
                ?? AtRandom(rewarded, _ => true)
                ?? Cheapest(rewarded, available.ContainsKey);
            if (product is null)
                continue;

            _onSale.Add(product.ItemInfo.GetActiveItemInfo());
            picked.Add(
                new()
                {
                    ID = slot.Properties.SlotID,
                    ItemInfo = product.ItemInfo,
                    GemPrice = rewarded ? 0 : product.GemCost,
                    Type = (int)(rewarded ? HotSalesSlot.Type.Rewarded : HotSalesSlot.Type.Gem),
                }
            );
        }

        return picked;
    }

    /// <summary>The designed tasks from the first open one on, without those that are done or could be done now.</summary>
    private IEnumerable<BoardTaskItem> ComingTasks()
    {
        var (record, list) = (player.BoardTask, Live.Balance.BalanceBoardTaskConfig.BoardTaskData);
        var ready = record.GetReadyToDoneTasks(player);
        int first = record.GetSmallestNonCompletedTaskNo();
        // int.MaxValue means that no open task was found, so the walk starts right after the
        // highest completed number. The loop has no limit of its own and ends at the first number
        // without a designed task.
        for (int number = first == int.MaxValue ? record.GetMaxCompletedBoardTask() + 1 : first; ; number++)
        {
            if (record.IsTaskCompleted(number) || ready.Contains(number))
                continue;
            if (list.GetBoardTaskItem(number) is not { } task)
                yield break;
            yield return task;
        }
    }

    private HotSalesProduct? FromWishes(VeskHotSalesSlotConfig slot, List<BoardTaskItem> tasks)
    {
        bool rewarded = slot.Properties.RewardedSlot;
        // Several goals may ask for the same item, so they are reduced to distinct ones. Sets that
        // already had their share of helped wishes are left out.
        var wishes = tasks
            .SelectMany(task => task.GetGoals())
            .Select(goal => goal.ToItemInfo())
            .Distinct()
            .Where(wish => !_helpedWishes.Contains(wish) && !IsSetFull(_helpedWishes, wish.SetID));
        foreach (var wish in _ranks.Rank(wishes))
        {
            if (Live.MainBoard.GetBoardItemSet(wish.SetID) is not { Items: [.., var top] })
                continue;
            // For a wish of level 7 with a minimum offset of 3 and a maximum offset of 1, a gem
            // slot looks at levels 4 to 6 and a rewarded slot at 4 to 7. The range stays between 1
            // and the level of the set's last item; if it comes out empty, the next wish is tried.
            int low = Math.Max(1, wish.Level - slot.ItemPicker.RandomizerItemMinusMin);
            int high = Math.Min(top.Level, rewarded ? wish.Level : wish.Level - slot.ItemPicker.RandomizerItemMinusMax);

            List<HotSalesProduct> candidates = [];
            for (int level = low; level <= high; level++)
            {
                var item = new ItemInfo(wish.SetID, level);
                if (catalogue.TryGetItemConfig(item, out var product) && MayBeSold(item, product, rewarded))
                    candidates.Add(product);
            }

            if (candidates.Count == 0)
                continue;
            // Marked only once a candidate exists, so a wish that gave this slot nothing stays
            // open to later slots.
            _helpedWishes.Add(wish);
            return Rng.Pick(candidates);
        }

        return null;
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
                // Skipped sets and unfit products share one count over the whole walk. Once it
                // passes the limit, the search settles for what it has found so far, which may be
                // null.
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

    /// <summary>
    /// With a SameItemSetMax of 2, a set is full once two of the chosen items belong to it.
    /// </summary>
    private bool IsSetFull(IEnumerable<ItemInfo> chosen, int setID) => chosen.Count(item => item.SetID == setID) >= config.SameItemSetMax;

    private bool Fits(ItemInfo item, HotSalesProduct product, bool rewarded) => !_onSale.Contains(item) && (!rewarded || product.Rewarded);

    /// <summary>
    /// Without a collection handler no item counts as new, so the check passes. Cheapest uses Fits
    /// alone and can therefore offer new items.
    /// </summary>
    private bool MayBeSold(ItemInfo item, HotSalesProduct product, bool rewarded) =>
        Fits(item, product, rewarded) && Live.Features?.GetItemCollectionHandler()?.IsNewItem(item) != true;
}
