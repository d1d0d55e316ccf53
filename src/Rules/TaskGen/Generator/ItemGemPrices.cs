/*
 * Prices an item by working out how much energy its spawner needs to make it, then turning that
 * energy and the recharges it causes into gems. Both public price methods lead to
 * CalculateGemPrice, which picks a formula by the spawner that SpawnerFinder returns. The formulas
 * pass one OwnedItemPool along and each step takes items out of it, so an item that lowers one
 * cost can't lower a later one, and the order of steps affects the result. Prices without owned
 * items are cached until RemoveItemSetsWithoutPrice clears them, so a new spawner level or energy
 * multiplier doesn't change a cached price before that call.
 */
using static RibbonRoom.MergeCostCalculator;

namespace RibbonRoom;

/// <summary>
/// Calculates the gem price of an item. It consists of the price of the energy that the item costs, and the price of skipping the recharges
/// of its spawner. Items that the player already has reduce the price.
/// </summary>
/// <param name="gemsFor100Energy">The value of 100 energy in gems.</param>
public sealed class ItemGemPrices(SpawnerFinder spawners, BoardData boardData, ItemChainManager itemChains, float gemsFor100Energy)
{
    /// <summary>
    /// Higher counts, and NaN, are replaced by the default below, which also keeps the loop in
    /// CalculateEnergyToBuildMachines short.
    /// </summary>
    private const float MaxPlausibleMachinesToBuildPerItem = 1000;
    private const float DefaultMachinesToBuildPerItem = 10;

    /// <summary>
    /// Also holds 0 for items without a price, so their spawner isn't searched for again on the
    /// next request.
    /// </summary>
    private readonly Dictionary<ItemInfo, float> _gemPricesIgnoringOwnedItems = [];

    public float GetGemPriceIgnoringOwnedItems(int itemSetId, int level)
    {
        var item = new ItemInfo(itemSetId, level);
        if (!_gemPricesIgnoringOwnedItems.TryGetValue(item, out float price))
        {
            // With an empty pool nothing is deducted. A missing price becomes 0, which
            // RemoveItemSetsWithoutPrice treats as unpriced.
            price = CalculateGemPrice(item, new OwnedItemPool([])) ?? 0;
            _gemPricesIgnoringOwnedItems[item] = price;
        }
        return price;
    }

    /// <summary>Returns the item's price for a player who already has <paramref name="ownedItems"/>. The list is not changed.</summary>
    public float CalculateGemPriceReducedByOwnedItems(
        int itemSetId,
        int level,
        float gemPriceIgnoringOwnedItems,
        List<ItemInfo> ownedItems,
        out List<ItemInfo> usedItems
    )
    {
        var item = new ItemInfo(itemSetId, level);
        var pool = new OwnedItemPool(ownedItems);
        // The finished item is looked for first. If the player has it, the price is 0 and it is
        // the one used item. Otherwise the formula can take lower items, spawner pieces or tokens
        // from the same pool.
        bool isOwned = pool.TryUseItem(item);
        // The fallback applies when no formula fits, and in that case nothing has been taken from
        // the pool.
        float price = isOwned ? 0 : CalculateGemPrice(item, pool) ?? gemPriceIgnoringOwnedItems;
        usedItems = pool.ItemsUsedForTask;
        return price;
    }

    /// <summary>Updates all prices, and removes the item sets for which no price can be calculated.</summary>
    public void RemoveItemSetsWithoutPrice(OrderedDictionary<int, int> availableSets)
    {
        // The cache must be empty before the check below, or the check would see prices for
        // earlier spawner levels. The check then fills it again.
        _gemPricesIgnoringOwnedItems.Clear();
        // The value of an entry is the highest level to check, and one level with a price above 0
        // keeps the set. The ids go into a list first, so that nothing is removed from the
        // dictionary while it is being enumerated.
        var unpriced = availableSets
            .Where(set => !Enumerable.Range(1, set.Value).Any(level => GetGemPriceIgnoringOwnedItems(set.Key, level) > 0))
            .Select(set => set.Key)
            .ToList();
        unpriced.ForEach(setId => availableSets.Remove(setId));
        if (unpriced.Count > 0)
            TaskGenerationLog.Write($"Removed {unpriced.Count} sets with no chain data: [{string.Join(", ", unpriced)}]");
    }

    /// <summary>
    /// Returns how much energy the player spends for each unit of a spawner's capacity. This depends on the current energy multiplier.
    /// </summary>
    private static float GetEnergyPerUnitOfSpawnerCapacity(int spawnerSetId)
    {
        var multiplier = CurrentGame.EnergyMultiplier;
        if (multiplier == null)
            return 1;
        var capacityCost = multiplier.GetSpawnerCapacityUsedPerSpawn(spawnerSetId, isEventBoard: false);
        // If a spawn costs 4 energy and uses 2 capacity, each unit costs 2 energy. The check
        // avoids a division by zero.
        return capacityCost > 0 ? multiplier.GetEnergyCostOfSpawn(spawnerSetId, isEventBoard: false) / capacityCost : 1;
    }

    private static float CalculateGemPriceOfRecharges(RechargingSpawnerBoardItem spawner, float energy)
    {
        var config = spawner.Config;
        if (config == null || config.BigCapacity < 1)
            return 0;
        // Recharges aren't rounded. With 1 energy per unit and a capacity of 100, 250 energy means
        // 2.5 recharges, so a skip price of 20 gems adds 50.
        float rechargeCount = energy / (GetEnergyPerUnitOfSpawnerCapacity(spawner.SetID) * config.BigCapacity);
        return rechargeCount * config.GemSkipAmount;
    }

    /// <summary>Returns how many of these spawners the player uses up by spending this much energy on them.</summary>
    private static float CalculateNeededSpawnerCount(PerishableSpawnerBoardItem spawner, float energy) =>
        energy / (GetEnergyPerUnitOfSpawnerCapacity(spawner.SetID) * Math.Max(1, spawner.Config.Capacity));

    /// <summary>
    /// Returns the energy that the player must still spend on the spawner to get the item. Lower items of the same set in
    /// <paramref name="pool"/> reduce it.
    /// </summary>
    private static float CalculateEnergyStillNeeded(
        BoardItemData spawner,
        ItemInfo item,
        OwnedItemPool pool,
        bool canUseMoreThanNeeded = false
    )
    {
        // This is 0 if the spawner can't make the item. The energy is then float.MaxValue, and the
        // pool returns it without using any items.
        float itemsPerTap = CalculateLevelOneItemsPerTap(spawner.GetSpawnableItems(), item.SetID);
        // If the level counts as 8 items of level 1 and a tap gives 0.5 of them, the item takes 16
        // taps, and a tap counts as one energy.
        float fullEnergy = CalculateTapsForItem(itemsPerTap, item.Level);
        // The limit is one level below the item, because CalculateGemPriceReducedByOwnedItems has
        // already looked for the item itself.
        return pool.UseItemsAndGetEnergyStillNeeded(fullEnergy, item.SetID, item.Level - 1, itemsPerTap, canUseMoreThanNeeded);
    }

    private float CalculateGemPriceOfEnergy(float energy) => energy / 100 * gemsFor100Energy;

    private float CalculateGemPriceOfEnergyAndRecharges(RechargingSpawnerBoardItem spawner, float energy) =>
        CalculateGemPriceOfEnergy(energy) + CalculateGemPriceOfRecharges(spawner, energy);

    /// <summary>
    /// Returns null if no formula fits, and each public method then applies its own fallback. An
    /// auto spawner doesn't use energy, so its formula prices just the recharges, although these
    /// are still derived from the number of taps.
    /// </summary>
    private float? CalculateGemPrice(ItemInfo item, OwnedItemPool pool) =>
        spawners.GetSpawnerDataForItemSet(item.SetID) switch
        {
            (RechargingSpawnerBoardItem spawner, SpawnerType.DefaultSpawner) => CalculateGemPriceOfEnergyAndRecharges(
                spawner,
                CalculateEnergyStillNeeded(spawner, item, pool)
            ),
            (RechargingSpawnerBoardItem spawner, SpawnerType.AutoSpawner) => CalculateGemPriceOfRecharges(
                spawner,
                CalculateEnergyStillNeeded(spawner, item, pool)
            ),
            (PerishableSpawnerBoardItem spawner, _) => CalculatePriceOfItemFromPerishableSpawner(item, spawner, pool),
            (ChargeableBoardItem chargeable, _) => CalculatePriceOfItemFromChargeableSpawner(item, chargeable, pool),
            (MachineBoardItem progressive, _) => CalculatePriceOfItemFromMachine(item, progressive, pool),
            _ => null,
        };

    /// <summary>Returns the price of an item from a spawner that disappears when it is used up.</summary>
    private float CalculatePriceOfItemFromPerishableSpawner(ItemInfo item, PerishableSpawnerBoardItem spawner, OwnedItemPool pool)
    {
        // This step takes lower items of the wanted set from the pool. The pieces of the spawner
        // are deducted separately below.
        float energy = CalculateEnergyStillNeeded(spawner, item, pool);
        var parent = spawners.FindParentSpawner(spawner.SetID);
        // Without a rechargeable parent there is no known cost for replacing the spawner, so just
        // the taps on it are priced.
        if (parent == null)
            return CalculateGemPriceOfEnergy(energy);
        int levelOfCompleteSpawner = boardData.FindItems(spawner.SetID)!.Count;
        long levelOnePiecesPerSpawner = MergeRules.CountLevelOneItems(levelOfCompleteSpawner);
        // For example, 20 energy on spawners with capacity 10 uses up 2 of them at 1 energy per
        // unit. At 8 pieces each that is 16 pieces, and at 0.5 pieces per tap the parent needs 32
        // energy.
        float neededPieces = levelOnePiecesPerSpawner * CalculateNeededSpawnerCount(spawner, energy);
        float piecesPerTap = CalculateLevelOneItemsPerTap(parent.GetSpawnableItems(), spawner.SetID);
        float parentEnergyWithoutOwnedPieces = neededPieces / piecesPerTap;
        // Owned pieces of any level count, including complete spawners, so there is no level
        // limit.
        float parentEnergy = pool.UseItemsAndGetEnergyStillNeeded(
            parentEnergyWithoutOwnedPieces,
            spawner.SetID,
            maxItemLevel: int.MaxValue,
            piecesPerTap
        );
        // The player taps twice over: on the perishable spawner for the item, and on the parent
        // for the pieces. Recharges are priced for the parent alone.
        return CalculateGemPriceOfEnergy(energy) + CalculateGemPriceOfEnergyAndRecharges(parent, parentEnergy);
    }

    /// <summary>Returns the price of an item from a machine that is charged with tokens.</summary>
    private float CalculatePriceOfItemFromChargeableSpawner(ItemInfo item, ChargeableBoardItem chargeable, OwnedItemPool pool)
    {
        var chargedSpawner = boardData.FindItems(chargeable.SetID)!.Find(level => level is PerishableSpawnerBoardItem);
        if (chargedSpawner == null)
            TaskGenerationLog.WriteWarning($"Could not find Perishable Spawner in Set {chargeable.SetID} for Chargeable Spawner.");
        // Here a lower item may be used even if it is worth more than the energy that is left.
        // Without a charged spawner the energy is 0, so no tokens are needed either.
        float energy = chargedSpawner == null ? 0 : CalculateEnergyStillNeeded(chargedSpawner, item, pool, canUseMoreThanNeeded: true);
        int tokenSet = chargeable.ChargeSetID;
        // Tokens can be priced if a rechargeable spawner makes them. Otherwise the price covers
        // just the taps on the charged machine.
        if (spawners.GetSpawnerDataForItemSet(tokenSet).Data is not RechargingSpawnerBoardItem pouch)
        {
            TaskGenerationLog.WriteWarning($"Could not find Token Pouch for Token Set {tokenSet}.");
            return CalculateGemPriceOfEnergy(energy);
        }
        const int chargesPerEnergy = 1;
        float pouchEnergy = CalculateEnergyToGetTokensFromPouch(pouch, tokenSet, neededCharges: energy * chargesPerEnergy, pool);
        return CalculateGemPriceOfEnergy(energy) + CalculateGemPriceOfEnergyAndRecharges(pouch, pouchEnergy);
    }

    private float CalculateEnergyToGetTokensFromPouch(
        RechargingSpawnerBoardItem pouch,
        int tokenSet,
        float neededCharges,
        OwnedItemPool pool
    )
    {
        // Example: 30 charges at 5 per token need 6 tokens of level 1. If a tap gives 0.5 tokens,
        // that is 12 energy before owned tokens are deducted.
        float chargesPerToken = GetChargesGivenByLevelOneToken(tokenSet);
        float neededTokens = chargesPerToken > 0 ? neededCharges / chargesPerToken : 0;
        float tokensPerTap = CalculateLevelOneItemsPerTap(pouch.GetSpawnableItems(), tokenSet);
        float energyWithoutOwnedTokens = CalculateTapsForLevelOneItems(neededTokens, tokensPerTap);
        // A token is used while any charge is missing, even if it gives more than the rest,
        // because a charge can't be taken from part of a token.
        return pool.UseItemsAndGetEnergyStillNeeded(
            energyWithoutOwnedTokens,
            tokenSet,
            maxItemLevel: int.MaxValue,
            tokensPerTap,
            canUseMoreThanNeeded: true
        );
    }

    private float GetChargesGivenByLevelOneToken(int tokenSetId)
    {
        // The pattern needs a token at the last level, and also fails if the set is null or empty.
        if (boardData.FindItems(tokenSetId) is not [.., MachineChargeBoardItem topToken])
            return 1;
        // Spreads the charge of the top token over the level 1 tokens merged into it. The cast
        // keeps the fraction: 20 charges over 8 tokens give 2.5 each.
        return topToken.Config.ChargedCapacity / (float)MergeRules.CountLevelOneItems(topToken.Level);
    }

    /// <summary>Returns the price of an item from a machine that the player builds by delivering items.</summary>
    private float? CalculatePriceOfItemFromMachine(ItemInfo item, MachineBoardItem unfinishedMachine, OwnedItemPool pool)
    {
        // The set must start with an unfinished machine and end with the finished one, so it has
        // at least two levels.
        if (boardData.FindItems(unfinishedMachine.SetID) is not [MachineBoardItem, .., PerishableSpawnerBoardItem finishedMachine] levels)
            return null;
        float energy = CalculateEnergyStillNeeded(finishedMachine, item, pool);
        float machineCount = CalculateNeededMachineCount(finishedMachine, energy);
        // No machine has to be built if owned items cover the need, and without goals there is
        // nothing to deliver.
        if (energy <= 0 || unfinishedMachine.Config.ProgressiveItemGoals.Count == 0)
            return CalculateGemPriceOfEnergy(energy);
        int childSpawnerSetId = itemChains.GetSetIdOfSpawnerMadeBy(unfinishedMachine.SetID);
        if (spawners.GetSpawnerDataForItemSet(childSpawnerSetId).Data is not RechargingSpawnerBoardItem childSpawner)
            return CalculateGemPriceOfEnergy(energy);

        // Counts one goal for each step from a level to the next, so a set of five levels has four
        // goals per machine.
        int goalsPerMachine = levels.Count - 1;
        float goalEnergy = CalculateEnergyToBuildMachines(unfinishedMachine, childSpawner, machineCount, goalsPerMachine, pool);
        return CalculateGemPriceOfEnergy(energy) + CalculateGemPriceOfEnergyAndRecharges(childSpawner, goalEnergy);
    }

    private static float CalculateNeededMachineCount(PerishableSpawnerBoardItem finishedMachine, float energy)
    {
        // An item that the machine can't make has an energy of float.MaxValue. The resulting count
        // must not reach the loop over machines, whose int index could never catch up with it.
        float machineCount = CalculateNeededSpawnerCount(finishedMachine, energy);
        // False if the count is too high or NaN.
        bool isPlausible = machineCount <= MaxPlausibleMachinesToBuildPerItem;
        if (isPlausible)
            return machineCount;
        LogManager.LogWarning(
            $"[CalculateGemIndexForProgressiveSpawner] Unreasonable sewingMachineTaskNeed={machineCount}, capping at 10. "
                + $"nominalItemEnergy={energy}, perishableCapacity={finishedMachine.Config.Capacity}, "
                + $"emcm={GetEnergyPerUnitOfSpawnerCapacity(finishedMachine.SetID)}"
        );
        return DefaultMachinesToBuildPerItem;
    }

    private static float CalculateEnergyToBuildMachines(
        MachineBoardItem unfinishedMachine,
        RechargingSpawnerBoardItem childSpawner,
        float machineCount,
        int goalsPerMachine,
        OwnedItemPool pool
    )
    {
        var spawnedItems = childSpawner.GetSpawnableItems();
        // A partly used machine is charged by its share. For 2.5 machines, the first counts half
        // and the loop adds two whole ones. For 3 machines, the first counts fully and the loop
        // again adds two.
        float fraction = machineCount % 1;
        bool isWholeNumberOfMachines = fraction < 0.001f;
        float usedShareOfFirstMachine = isWholeNumberOfMachines ? 1 : fraction;
        float totalEnergy = CalculateEnergyForMostExpensiveGoal(machineIndex: 0) * usedShareOfFirstMachine;
        for (int machineIndex = 1; machineIndex < machineCount; machineIndex++)
            totalEnergy += CalculateEnergyForMostExpensiveGoal(machineIndex);
        return totalEnergy;

        // Goals of one machine aren't added up: the most expensive one sets the energy. Even so,
        // each goal takes its owned items from the pool, so earlier goals and machines get them
        // first.
        float CalculateEnergyForMostExpensiveGoal(int machineIndex)
        {
            float highestEnergy = 0;
            // Goal numbers start at 1 and run on from machine to machine. With four goals each,
            // the third machine has goals 9 to 12.
            int firstGoalNo = 1 + machineIndex * goalsPerMachine;
            for (int goalNo = firstGoalNo; goalNo < firstGoalNo + goalsPerMachine; goalNo++)
            {
                float goalEnergy = CalculateEnergyForMachineGoal(GetMachineGoal(unfinishedMachine, goalNo), spawnedItems, pool);
                highestEnergy = Math.Max(highestEnergy, goalEnergy);
            }
            return highestEnergy;
        }
    }

    private static float CalculateEnergyForMachineGoal(ProgressiveItemGoalData goal, List<SpawnableItem>? spawnedItems, OwnedItemPool pool)
    {
        // A goal that the child spawner can't make adds 0 instead of float.MaxValue, so it doesn't
        // swamp the other goals.
        float itemsPerTap = CalculateLevelOneItemsPerTap(spawnedItems, goal.SetID);
        // Owned items of the goal's own level count too, since nothing has looked for them before.
        return itemsPerTap > 0
            ? pool.UseItemsAndGetEnergyStillNeeded(CalculateTapsForItem(itemsPerTap, goal.Level), goal.SetID, goal.Level, itemsPerTap)
            : 0;
    }

    private static ProgressiveItemGoalData GetMachineGoal(MachineBoardItem machine, int goalNo)
    {
        int goalCount = machine.Config.ProgressiveItemGoals.Count;
        if (goalNo <= goalCount)
            return machine.GetGoalOfMachineTask(goalNo);
        int loopStart = machine.Config.GetGoalNumberWhereLoopStarts();
        int loopLength = goalCount - loopStart + 1;
        // Past the last goal, the numbers repeat from the start of the loop. With 10 goals and a
        // loop from 7, the length is 4, so goal 11 becomes 7 and goal 13 becomes 9. An empty loop
        // repeats the last goal, which avoids a modulo by zero.
        return machine.GetGoalOfMachineTask(loopLength <= 0 ? goalCount : loopStart + (goalNo - loopStart) % loopLength);
    }
}
