/*
 * Prices an item by working back to what makes it. CalculateGemPrice picks a formula by the kind
 * of spawner, the formula turns the item into the taps it needs, and a HeldItemPool lowers those
 * taps by what is already held. GetFullGemPrice runs this with an empty pool and stores the
 * result, while CalculateRemainingGemPrice runs it with the player's items. Spawners that must
 * first be built or charged add taps on a second spawner, drawn from the same pool. Stored prices
 * last until RemoveSetsWithoutPrice clears them, which the task search does before it prices any
 * combination.
 */
using static RibbonRoom.MergeCalculator;

namespace RibbonRoom;

// An item's gem index is what its energy and its spawners' skipped recharges would cost. The nominal index is the price for a player
// who holds nothing, so each kind of spawner has one formula for both.
public partial class TaskContentGenerator
{
    /// <summary>
    /// Above this count CalculatePriceFromProgressiveSpawner switches to FallbackMachineCount, so
    /// this also bounds the passes of its wish loop.
    /// </summary>
    private const float MaxPlausibleMachineCount = 1000;
    private const float FallbackMachineCount = 10;

    /// <summary>
    /// Each lookup builds a new ItemInfo, so a hit depends on ItemInfo comparing by value.
    /// </summary>
    private readonly Dictionary<ItemInfo, float> _fullGemPricesByItem = [];

    public float GetFullGemPrice(int setId, int level)
    {
        var item = new ItemInfo(setId, level);
        // An item without a price is stored as 0 too, so it is not worked out again until the
        // dictionary is cleared.
        if (!_fullGemPricesByItem.TryGetValue(item, out float index))
            _fullGemPricesByItem[item] = index = CalculateGemPrice(item, new HeldItemPool([])) ?? 0;
        return index;
    }

    /// <summary>The price less what <paramref name="availableItems"/> already cover. That list is left as it is.</summary>
    public float CalculateRemainingGemPrice(
        int setId,
        int level,
        float fullGemPrice,
        List<ItemInfo> availableItems,
        out List<ItemInfo> usedItems
    )
    {
        var pool = new HeldItemPool(availableItems);
        usedItems = pool.UsedItems;
        // A held copy of the item itself makes the price 0. Otherwise the same pool lowers the
        // calculated price, and an item that no formula fits keeps fullGemPrice.
        return pool.TryUseItem(new(setId, level)) ? 0 : CalculateGemPrice(new(setId, level), pool) ?? fullGemPrice;
    }

    /// <summary>Energy spent for each unit of capacity, under the energy multiplier.</summary>
    private static float GetEnergyPerCapacityUnit(int spawnerSetId) =>
        CurrentGame.Features?.EnergyMultiplierHandler is { } multiplier
        && multiplier.GetCapacityCost(spawnerSetId, isEventBoard: false) is > 0 and var capacity
            ? multiplier.GetEnergyCost(spawnerSetId, isEventBoard: false) / capacity
            : 1;

    /// <summary>
    /// Recharges are charged by the fraction. With 150 energy, 1 energy per unit, a BigCapacity of
    /// 100 and a skip price of 20, the result is 1.5 * 20 = 30. A missing config or a BigCapacity
    /// below 1 gives 0, which also keeps zero out of the divisor.
    /// </summary>
    private static float CalculateRechargePrice(BoardItemSpawnerData spawner, float energy) =>
        spawner.Config is { BigCapacity: >= 1 } config
            ? energy / (GetEnergyPerCapacityUnit(spawner.SetID) * config.BigCapacity) * config.GemSkipAmount
            : 0;

    /// <summary>How many such spawners so much energy uses up.</summary>
    private static float CalculateUsedUpSpawnerCount(BoardItemPerishableSpawner spawner, float energy) =>
        energy / (GetEnergyPerCapacityUnit(spawner.SetID) * Math.Max(1, spawner.Config.Capacity));

    /// <summary>The energy that is still to be spent on a spawner for an item, once the lower items in the pool are counted.</summary>
    private static float CalculateMissingEnergy(BoardItemData spawner, ItemInfo item, HeldItemPool pool, bool canExceedNeed = false)
    {
        float yield = CalculateLevelOneItemsPerTap(spawner.GetSpawnedItems(), item.SetID);
        // The limit of item.Level - 1 leaves out the item's own level, because
        // CalculateRemainingGemPrice has already asked the pool for the finished item.
        return pool.ReduceNeededEnergy(CalculateTapsForItem(yield, item.Level), item.SetID, item.Level - 1, yield, canExceedNeed);
    }

    /// <summary>Prices every level afresh and drops the sets that have no price.</summary>
    private void RemoveSetsWithoutPrice(OrderedDictionary<int, int> availableSets)
    {
        // Prices depend on the energy multiplier in force, so those of an earlier request must go
        // before the sets are judged.
        _fullGemPricesByItem.Clear();
        // Any stops at the first level with a price above 0, so the higher levels of a set that
        // stays are priced only when something asks for them. ToList completes the query before
        // the removal below, since the dictionary must not change while it is being enumerated.
        var unpriced = availableSets
            .Where(set => !Enumerable.Range(1, set.Value).Any(level => GetFullGemPrice(set.Key, level) > 0))
            .Select(set => set.Key)
            .ToList();
        unpriced.ForEach(setId => availableSets.Remove(setId));
        if (unpriced.Count > 0)
            Log($"Removed {unpriced.Count} sets with no chain data: [{string.Join(", ", unpriced)}]");
    }

    /// <summary>
    /// EnergyGemIndex is the price of 100 energy: at 10, an item that takes 50 energy costs 5.
    /// </summary>
    private float CalculateEnergyPrice(float energy) => energy / 100 * _config.EnergyGemIndex;

    private float CalculateEnergyAndRechargePrice(BoardItemSpawnerData spawner, float energy) =>
        CalculateEnergyPrice(energy) + CalculateRechargePrice(spawner, energy);

    /// <summary>
    /// An AutoSpawner item pays for recharges but not for energy. A pair that fits no arm gives
    /// null, which GetFullGemPrice turns into 0 and CalculateRemainingGemPrice into the full price.
    /// </summary>
    private float? CalculateGemPrice(ItemInfo item, HeldItemPool pool) =>
        GetSpawnerDataForItemSet(item.SetID) switch
        {
            (BoardItemSpawnerData spawner, SpawnerType.DefaultSpawner) => CalculateEnergyAndRechargePrice(
                spawner,
                CalculateMissingEnergy(spawner, item, pool)
            ),
            (BoardItemSpawnerData spawner, SpawnerType.AutoSpawner) => CalculateRechargePrice(
                spawner,
                CalculateMissingEnergy(spawner, item, pool)
            ),
            (BoardItemPerishableSpawner spawner, _) => CalculatePriceFromPerishableSpawner(item, spawner, pool),
            (BoardItemChargeable chargeable, _) => CalculatePriceFromChargeableSpawner(item, chargeable, pool),
            (BoardItemProgressive progressive, _) => CalculatePriceFromProgressiveSpawner(item, progressive, pool),
            _ => null,
        };

    /// <summary>Its own taps, and those on the parent for the pieces of every such spawner that they use up.</summary>
    private float CalculatePriceFromPerishableSpawner(ItemInfo item, BoardItemPerishableSpawner spawner, HeldItemPool pool)
    {
        // The item's own energy comes first, because the number of spawners used up, and so the
        // pieces needed from the parent, follows from it.
        float energy = CalculateMissingEnergy(spawner, item, pool);
        if (FindParentSpawner(spawner.SetID) is not { } parent)
            return CalculateEnergyPrice(energy);
        // The number of levels in the set stands for its top level here. If that level takes 8
        // level one pieces and the energy uses up 1.5 spawners, 12 pieces are needed, and a yield
        // of 0.5 per tap makes that 24 taps on the parent.
        float pieces = GetLevelOneItemCount(_boardData.FindItems(spawner.SetID)!.Count) * CalculateUsedUpSpawnerCount(spawner, energy);
        float yield = CalculateLevelOneItemsPerTap(parent.GetSpawnedItems(), spawner.SetID);
        return CalculateEnergyPrice(energy)
            + CalculateEnergyAndRechargePrice(parent, pool.ReduceNeededEnergy(pieces / yield, spawner.SetID, int.MaxValue, yield));
    }

    /// <summary>Its own taps, and those on the pouch for the tokens that charge it.</summary>
    private float CalculatePriceFromChargeableSpawner(ItemInfo item, BoardItemChargeable chargeable, HeldItemPool pool)
    {
        var charged = _boardData.FindItems(chargeable.SetID)!.Find(level => level is BoardItemPerishableSpawner);
        if (charged == null)
            LogWarning($"Could not find Perishable Spawner in Set {chargeable.SetID} for Chargeable Spawner.");
        // Without a charged level the energy is 0, and the token demand below becomes 0 with it.
        float energy = charged == null ? 0 : CalculateMissingEnergy(charged, item, pool, canExceedNeed: true);
        int tokenSet = chargeable.ChargeSetID;
        if (GetSpawnerDataForItemSet(tokenSet).Data is not BoardItemSpawnerData pouch)
        {
            LogWarning($"Could not find Token Pouch for Token Set {tokenSet}.");
            return CalculateEnergyPrice(energy);
        }
        // Spreads the charge of the top token over the level one tokens merged into it: 40 charge
        // from 8 tokens is 5 each, so 100 energy needs 20 tokens. The cast keeps the fraction. A
        // set that does not end in a BoardItemCharge counts as 1 charge per token.
        float chargesInOneToken = _boardData.FindItems(tokenSet) is [.., BoardItemCharge top]
            ? top.Config.ChargedCapacity / (float)GetLevelOneItemCount(top.Level)
            : 1;
        float yield = CalculateLevelOneItemsPerTap(pouch.GetSpawnedItems(), tokenSet);
        // A token without charge asks for no tokens instead of dividing by zero.
        float tokenEnergy = CalculateTapsForAmount(chargesInOneToken > 0 ? energy / chargesInOneToken : 0, yield);
        return CalculateEnergyPrice(energy)
            + CalculateEnergyAndRechargePrice(
                pouch,
                pool.ReduceNeededEnergy(tokenEnergy, tokenSet, int.MaxValue, yield, canExceedNeed: true)
            );
    }

    /// <summary>Its own taps, and for every machine that they use up the dearest of the wishes that build it.</summary>
    private float? CalculatePriceFromProgressiveSpawner(ItemInfo item, BoardItemProgressive progressive, HeldItemPool pool)
    {
        // The set must open with the progressive item and close with the perishable spawner it
        // becomes; any other shape has no price.
        if (_boardData.FindItems(progressive.SetID) is not [BoardItemProgressive, .., BoardItemPerishableSpawner machine] levels)
            return null;
        float energy = CalculateMissingEnergy(machine, item, pool),
            machines = CalculateUsedUpSpawnerCount(machine, energy);
        // The negated comparison also catches NaN, which a plain greater-than test would let
        // through. Only the machine count changes; the energy price at the end still uses the full
        // energy.
        if (machines is not <= MaxPlausibleMachineCount)
        {
            LogManager.LogWarning(
                $"[CalculateGemIndexForProgressiveSpawner] Unreasonable sewingMachineTaskNeed={machines}, capping at 10. "
                    + $"nominalItemEnergy={energy}, perishableCapacity={machine.Config.Capacity}, "
                    + $"emcm={GetEnergyPerCapacityUnit(machine.SetID)}"
            );
            machines = FallbackMachineCount;
        }
        var wishes = progressive.Config;
        // With no energy to spend, no wishes, or no child spawner to fulfil them, only the energy
        // price is left.
        if (
            energy <= 0
            || wishes.ProgressiveItemGoals.Count == 0
            || GetSpawnerDataForItemSet(_itemChainManager.GetChildChainSpawnerSetId(progressive.SetID)).Data
                is not BoardItemSpawnerData child
        )
            return CalculateEnergyPrice(energy);

        // The first pass carries the fraction of a machine: 2.3 machines make three passes that
        // count 0.3, 1 and 1. A whole number such as 2 makes two full passes.
        float firstShare = machines % 1 is >= 0.001f and var part ? part : 1,
            wishEnergy = 0;
        // taskIndex runs on across passes, so the second machine gets the wishes that follow the
        // first one's. With five levels a pass reads four wishes: 1 to 4, then 5 to 8.
        for (int pass = 0, taskIndex = 1; pass < Math.Max(1, MathF.Ceiling(machines)); pass++)
        {
            float dearest = 0;
            for (int step = 1; step < levels.Count; step++)
            {
                var wish = GetLoopedProgressiveGoal(progressive, taskIndex++);
                // A wish that the child cannot spawn is skipped but still uses up its index. Held
                // items up to and including the wished level count here, as the limit is
                // wish.Level itself.
                if (CalculateLevelOneItemsPerTap(child.GetSpawnedItems(), wish.SetID) is > 0 and var yield)
                    dearest = Math.Max(
                        dearest,
                        pool.ReduceNeededEnergy(CalculateTapsForItem(yield, wish.Level), wish.SetID, wish.Level, yield)
                    );
            }
            wishEnergy += dearest * (pass == 0 ? firstShare : 1);
        }
        return CalculateEnergyPrice(energy) + CalculateEnergyAndRechargePrice(child, wishEnergy);
    }

    private static ProgressiveItemGoalData GetLoopedProgressiveGoal(BoardItemProgressive machine, int taskIndex)
    {
        // Goals are numbered from 1 and the loop includes its last goal, hence the + 1. With 5
        // goals and a loop start of 3 the length is 3, so index 6 gives goal 3, 7 gives 4, 8 gives
        // 5 and 9 gives 3 again.
        int count = machine.Config.ProgressiveItemGoals.Count,
            start = machine.Config.GetLoopStartIndex(),
            length = count - start + 1;
        // A loop start beyond the last goal gives a length of 0 or less; the last goal then
        // repeats, which also avoids a modulo by zero.
        return machine.GetGoal(
            taskIndex <= count ? taskIndex
            : length <= 0 ? count
            : start + (taskIndex - start) % length
        );
    }
}
