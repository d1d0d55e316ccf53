using static RibbonRoom.GemIndexCalculator;

namespace RibbonRoom;

// An item's gem index is what its energy and its spawners' skipped recharges would cost. The nominal index is the price for a player
// who holds nothing, so each kind of spawner has one formula for both.
public partial class TaskContentGenerator
{
    private const float MostMachines = 1000;
    private const float MachinesWhenUnreasonable = 10;

    private readonly Dictionary<ItemInfo, float> _nominalGemIndexCache = [];

    public float GetNominalGemIndex(int setId, int level)
    {
        var item = new ItemInfo(setId, level);
        if (!_nominalGemIndexCache.TryGetValue(item, out float index))
            _nominalGemIndexCache[item] = index = CalculateGemIndex(item, new HeldItemPool([])) ?? 0;
        return index;
    }

    /// <summary>The price less what <paramref name="availableItems"/> already cover. That list is left as it is.</summary>
    public float CalculateRealGemIndex(
        int setId,
        int level,
        float nominalGemIndex,
        List<ItemInfo> availableItems,
        out List<ItemInfo> usedItems
    )
    {
        var pool = new HeldItemPool(availableItems);
        usedItems = pool.Used;
        return pool.TryTake(new(setId, level)) ? 0 : CalculateGemIndex(new(setId, level), pool) ?? nominalGemIndex;
    }

    /// <summary>Energy spent for each unit of capacity, under the energy multiplier.</summary>
    private static float GetEMCM(int spawnerSetId) =>
        CurrentGame.Features?.EnergyMultiplierHandler is { } multiplier
        && multiplier.GetCapacityReduceAmount(spawnerSetId, isBoardEvent: false) is > 0 and var capacity
            ? multiplier.GetEnergyConsumeAmount(spawnerSetId, isBoardEvent: false) / capacity
            : 1;

    private static float RechargePrice(BoardItemSpawnerData spawner, float energy) =>
        spawner.Config is { BigCapacity: >= 1 } config ? energy / (GetEMCM(spawner.SetID) * config.BigCapacity) * config.GemSkipAmount : 0;

    /// <summary>How many such spawners so much energy uses up.</summary>
    private static float SpawnersUsedUp(BoardItemPerishableSpawner spawner, float energy) =>
        energy / (GetEMCM(spawner.SetID) * Math.Max(1, spawner.Config.Capacity));

    /// <summary>The energy that is still to be spent on a spawner for an item, once the lower items in the pool are counted.</summary>
    private static float MissingEnergy(BoardItemData spawner, ItemInfo item, HeldItemPool pool, bool mayOvershoot = false)
    {
        float yield = CalculateSumOfItemProbability(spawner.GetSpawnedItems(), item.SetID);
        return pool.Cover(CalculateNominalItemEnergy(yield, item.Level), item.SetID, item.Level - 1, yield, mayOvershoot);
    }

    /// <summary>Prices every level afresh and drops the sets that have no price.</summary>
    private void CalculateNominalGemIndices(OrderedDictionary<int, int> availableSets)
    {
        _nominalGemIndexCache.Clear();
        var unpriced = availableSets
            .Where(set => !Enumerable.Range(1, set.Value).Any(level => GetNominalGemIndex(set.Key, level) > 0))
            .Select(set => set.Key)
            .ToList();
        unpriced.ForEach(setId => availableSets.Remove(setId));
        if (unpriced.Count > 0)
            Note($"Removed {unpriced.Count} sets with no chain data: [{string.Join(", ", unpriced)}]");
    }

    private float EnergyPrice(float energy) => energy / 100 * _config.EnergyGemIndex;

    private float TapsPrice(BoardItemSpawnerData spawner, float energy) => EnergyPrice(energy) + RechargePrice(spawner, energy);

    private float? CalculateGemIndex(ItemInfo item, HeldItemPool pool) =>
        GetSpawnerDataForItemSet(item.SetID) switch
        {
            (BoardItemSpawnerData spawner, SpawnerType.DefaultSpawner) => TapsPrice(spawner, MissingEnergy(spawner, item, pool)),
            (BoardItemSpawnerData spawner, SpawnerType.AutoSpawner) => RechargePrice(spawner, MissingEnergy(spawner, item, pool)),
            (BoardItemPerishableSpawner spawner, _) => CalculateGemIndexForPerishableSpawner(item, spawner, pool),
            (BoardItemChargeable chargeable, _) => CalculateGemIndexForChargeableSpawner(item, chargeable, pool),
            (BoardItemProgressive progressive, _) => CalculateGemIndexForProgressiveSpawner(item, progressive, pool),
            _ => null,
        };

    /// <summary>Its own taps, and those on the parent for the pieces of every such spawner that they use up.</summary>
    private float CalculateGemIndexForPerishableSpawner(ItemInfo item, BoardItemPerishableSpawner spawner, HeldItemPool pool)
    {
        float energy = MissingEnergy(spawner, item, pool);
        if (GetParentSpawnerForChain(spawner.SetID) is not { } parent)
            return EnergyPrice(energy);
        float pieces = GetItemMergeValue(_boardData.GetBoardItemSetItems(spawner.SetID)!.Count) * SpawnersUsedUp(spawner, energy);
        float yield = CalculateSumOfItemProbability(parent.GetSpawnedItems(), spawner.SetID);
        return EnergyPrice(energy) + TapsPrice(parent, pool.Cover(pieces / yield, spawner.SetID, int.MaxValue, yield));
    }

    /// <summary>Its own taps, and those on the pouch for the tokens that charge it.</summary>
    private float CalculateGemIndexForChargeableSpawner(ItemInfo item, BoardItemChargeable chargeable, HeldItemPool pool)
    {
        var charged = _boardData.GetBoardItemSetItems(chargeable.SetID)!.Find(level => level is BoardItemPerishableSpawner);
        if (charged == null)
            Warn($"Could not find Perishable Spawner in Set {chargeable.SetID} for Chargeable Spawner.");
        float energy = charged == null ? 0 : MissingEnergy(charged, item, pool, mayOvershoot: true);
        int tokenSet = chargeable.ChargeSetID;
        if (GetSpawnerDataForItemSet(tokenSet).Data is not BoardItemSpawnerData pouch)
        {
            Warn($"Could not find Token Pouch for Token Set {tokenSet}.");
            return EnergyPrice(energy);
        }
        float chargesInOneToken = _boardData.GetBoardItemSetItems(tokenSet) is [.., BoardItemCharge top]
            ? top.Config.ChargedCapacity / (float)GetItemMergeValue(top.Level)
            : 1;
        float yield = CalculateSumOfItemProbability(pouch.GetSpawnedItems(), tokenSet);
        float tokenEnergy = CalculateTapsForAmount(chargesInOneToken > 0 ? energy / chargesInOneToken : 0, yield);
        return EnergyPrice(energy) + TapsPrice(pouch, pool.Cover(tokenEnergy, tokenSet, int.MaxValue, yield, mayOvershoot: true));
    }

    /// <summary>Its own taps, and for every machine that they use up the dearest of the wishes that build it.</summary>
    private float? CalculateGemIndexForProgressiveSpawner(ItemInfo item, BoardItemProgressive progressive, HeldItemPool pool)
    {
        if (_boardData.GetBoardItemSetItems(progressive.SetID) is not [BoardItemProgressive, .., BoardItemPerishableSpawner machine] levels)
            return null;
        float energy = MissingEnergy(machine, item, pool),
            machines = SpawnersUsedUp(machine, energy);
        if (machines is not <= MostMachines)
        {
            LogManager.LogWarning(
                $"[CalculateGemIndexForProgressiveSpawner] Unreasonable sewingMachineTaskNeed={machines}, capping at 10. "
                    + $"nominalItemEnergy={energy}, perishableCapacity={machine.Config.Capacity}, "
                    + $"emcm={GetEMCM(machine.SetID)}"
            );
            machines = MachinesWhenUnreasonable;
        }
        var wishes = progressive.Config;
        if (
            energy <= 0
            || wishes.ProgressiveItemGoals.Count == 0
            || GetSpawnerDataForItemSet(_itemChainManager.GetChildChainSpawnerSetId(progressive.SetID)).Data
                is not BoardItemSpawnerData child
        )
            return EnergyPrice(energy);

        float firstShare = machines % 1 is >= 0.001f and var part ? part : 1,
            wishEnergy = 0;
        for (int pass = 0, taskIndex = 1; pass < Math.Max(1, MathF.Ceiling(machines)); pass++)
        {
            float dearest = 0;
            for (int step = 1; step < levels.Count; step++)
            {
                var wish = GetProgressiveGoalAtIndex(progressive, taskIndex++);
                if (CalculateSumOfItemProbability(child.GetSpawnedItems(), wish.SetID) is > 0 and var yield)
                    dearest = Math.Max(dearest, pool.Cover(CalculateNominalItemEnergy(yield, wish.Level), wish.SetID, wish.Level, yield));
            }
            wishEnergy += dearest * (pass == 0 ? firstShare : 1);
        }
        return EnergyPrice(energy) + TapsPrice(child, wishEnergy);
    }

    private static ProgressiveItemGoalData GetProgressiveGoalAtIndex(BoardItemProgressive machine, int taskIndex)
    {
        int count = machine.Config.ProgressiveItemGoals.Count,
            start = machine.Config.GetLoopStart(),
            length = count - start + 1;
        return machine.GetGoal(
            taskIndex <= count ? taskIndex
            : length <= 0 ? count
            : start + (taskIndex - start) % length
        );
    }
}
