/*
 * Looks for contradictions between the item sets, the chains that link them, the balance
 * configuration, the texts and the pictures. The methods with the ContentCheck attribute are the
 * entry points: they yield a message for what they find and nothing if the content is in order.
 * They read the content through Board, the two properties with item sets, BoardDataLoader and
 * RemoteFeatures, and keep no state of their own. Chains come from two sources: BoardDataLoader
 * gives the item sets of each version, and RemoteFeatures.ItemChains gives the levels at which
 * links unlock and are archived.
 */
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>Checks the item sets, their chains and the main board.</summary>
internal static class ItemChecks
{
    private static BoardData Board => BoardDataLoader.LoadMainBoard();

    /// <summary>
    /// Joins the sets of both balance groups. Union compares the sets by their own equality and not
    /// by SetID, so code that uses this must cope with the same ID coming up twice.
    /// </summary>
    private static IEnumerable<BoardItemSetData> MainBoardItemSets =>
        Board.BoardItemDictionary.Values.Union(Board.BoardItemDictionaryVariant.Values);

    /// <summary>Includes the item sets of the daily challenge.</summary>
    private static IEnumerable<BoardItemSetData> AllItemSets => MainBoardItemSets.Concat(DailyChallengeChecks.DailyChallengeItemSets);

    [ContentCheck]
    internal static IEnumerable<string> FindItemSetErrors()
    {
        foreach (var set in MainBoardItemSets)
        {
            var name = $"Item set {set.SetID}";
            if (set.Items.Count == 0)
                yield return $"{name} has no levels";
            // A set must be in both dictionaries, because a player of either balance group needs
            // to find it.
            if (!Board.BoardItemDictionary.ContainsKey(set.SetID) || !Board.BoardItemDictionaryVariant.ContainsKey(set.SetID))
                yield return $"{name} belongs to only one of the two balance groups: remove its Dictionary, or add the set for the other group";
            // Both lists are optional, and a missing one is skipped. A list that exists needs one
            // price per level: for three levels, both 5, 10 and 5, 0, 10 are errors.
            foreach (var prices in new[] { set.PriceGroup?.ItemPriceList, set.JellyGroupData?.JellyPriceList })
                if (prices != null && (prices.Count != set.Items.Count || prices.Exists(price => price < 1)))
                    yield return $"{name} needs a price of at least 1 for each of its {set.Items.Count} levels";
            // The first level of the charge set stands for the whole set. If the set doesn't
            // exist, the pattern fails as well, so a wrong ID gives the same message.
            foreach (var machine in set.Items.OfType<ChargeableBoardItem>())
                if (Board.GetItemData(machine.ChargeSetID, 1, skipWarning: true) is not MachineChargeBoardItem)
                    yield return $"{name} has the ChargeSetID {machine.ChargeSetID}, but that set contains no charges";
        }
    }

    [ContentCheck]
    internal static IEnumerable<string> FindItemChainErrors() => FindChainConfigErrors().Concat(FindChainVersionErrors());

    private static IEnumerable<string> FindChainConfigErrors()
    {
        foreach (var chain in RemoteFeatures.ItemChains.ReadBuiltInValue().ItemChains)
        {
            var name = $"The balance of chain {chain.ChainIndex}";
            // Links are looked up by LinkIndex elsewhere, as in the check of archive levels, so an
            // index must be unique within its chain. An index gives one message, however often it
            // is repeated.
            foreach (var sameLinks in chain.Links.GroupBy(link => link.LinkIndex).Where(links => links.Count() > 1))
                yield return $"{name} lists link {sameLinks.Key} twice";
            foreach (var link in chain.Links.Where(link => link.LinkIndex < 0 || link.UnlockLevel < 0 || link.SpawnerSetId < 1))
                yield return $"{name} has an invalid link: LinkIndex {link.LinkIndex} and UnlockLevel {link.UnlockLevel} must be at least 0, SpawnerSetId {link.SpawnerSetId} at least 1";
        }
    }

    private static IEnumerable<string> FindChainVersionErrors()
    {
        // Shared by all chains and links, so that an item set belongs to one link only. The first
        // link that lists an ID keeps it, and the later one is reported.
        HashSet<int> chainedSets = [];
        foreach (var chain in BoardDataLoader.ReadItemChains(Assets.ReadText))
        foreach (var link in chain.Versions)
        {
            var name = $"Link {link.VersionIndex} of chain {chain.ChainIndex}";
            // Only the highest level has to spawn items. Comparing with true also catches a set
            // that is missing or empty, since the chain of calls then gives null.
            if (Board.FindItems(link.SpawnerSetId)?.LastOrDefault()?.CanSpawnItems() != true)
                yield return $"{name}: the last item of set {link.SpawnerSetId} must be a spawner";
            // Each link has its own set IDs, so they are first translated to those of the first
            // version. If the first version spawns 11 and 12, a link with 21 and 22 passes when
            // these translate to 11 and 12 in that order; 22 and 21 would fail. Versions[0] exists
            // here, because the loop runs over Versions.
            if (
                !link
                    .SpawnedItemSetIds.Select(ItemChainManager.GetSetIdInFirstChainVersion)
                    .SequenceEqual(chain.Versions[0].SpawnedItemSetIds)
            )
                yield return $"{name} must have the same item sets as the first link, in the same order";
            foreach (int id in link.AllItemSetIds)
            {
                if (!chainedSets.Add(id))
                    yield return $"{name}: set {id} is also in another link";
                var setError = FindErrorInItemSetOfChain(id);
                if (setError != null)
                    yield return $"{name}: {setError}";
            }
        }
    }

    /// <summary>
    /// Returns only the first error, as the later tests build on the earlier ones: the levels can't
    /// be counted before the set is known to exist.
    /// </summary>
    private static string? FindErrorInItemSetOfChain(int itemSetId)
    {
        int originalSet = ItemChainManager.GetSetIdInFirstChainVersion(itemSetId);
        var set = Board.GetItemSet(itemSetId);
        if (set == null)
            return $"there is no set {itemSetId}";
        // If the set of the first version doesn't exist, its count is null, which differs from any
        // number, so this is reported too.
        if (set.Items.Count != Board.FindItems(originalSet)?.Count)
            return $"set {itemSetId} must have as many levels as set {originalSet}";
        // Matches when there is no price group and the first item is a PlainBoardItem. An empty
        // set or one that starts with another type of item needs no prices here.
        if (set is { PriceGroup: null, Items: [PlainBoardItem, ..] })
            return $"set {itemSetId} has no Prices, so players could never remove its items";
        return null;
    }

    /// <summary>Finds item sets that a chain lists, but that no spawner gives.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindItemSetsThatNoSpawnerGives()
    {
        // The result depends on the balance of the current profile, so this runs once for each
        // profile. It looks at the first version of each chain only, and each chain needs at least
        // one.
        var spawnedSets = TaskChecks.GetSetIdsSpawnedForNewPlayers(CurrentGame.Balance.SpawnersConfig);
        return from chain in BoardDataLoader.ReadItemChains(Assets.ReadText)
            let version = chain.Versions[0]
            from set in version.SpawnedItemSetIds
            where !spawnedSets.Contains(set)
            select $"content/items/chains.json: spawner {version.SpawnerSetId} must give the items of set {set}: add {set}_1 to its SpawnedItems in default_spawner_config.json";
    }

    [ContentCheck]
    private static IEnumerable<string> FindItemSetsMissingInAlbum()
    {
        // The tabs are merged, so it doesn't matter which tab shows a set. Unlike the check of the
        // spawners above, this one covers the later versions of each chain too.
        var setsInAlbum = ItemCollectionData.Load().ItemCollectionTabList.SelectMany(tab => tab.SerializedItemSetList).ToHashSet();
        return from chain in BoardDataLoader.ReadItemChains(Assets.ReadText)
            from set in chain.Versions.SelectMany(version => version.AllItemSetIds)
            where !setsInAlbum.Contains(set)
            select $"content/daily/album.json: players can't see the items of set {set}: add {set} to the SerializedItemSetList of a tab";
    }

    /// <summary>
    /// Finds item sets that are missing in the configuration of a task support chest. The chest would give their items for free.
    /// </summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    internal static IEnumerable<string> FindItemSetsMissingInTaskSupportChests()
    {
        // Tasks name item sets by their ID in the first version of a chain.
        var requestedSets = RemoteFeatures
            .GeneratedTasks.ReadBuiltInValue()
            .BoardTaskLevelConfigList!.SelectMany(level => level.ItemSetBag!.Keys)
            .ToHashSet();
        // Keeps the sets of all versions whose first version is requested. If tasks ask for 11,
        // and 21 is its counterpart in a later link, both must be in the chests.
        var spawnedSets = BoardDataLoader
            .ReadItemChains(Assets.ReadText)
            .SelectMany(chain => chain.Versions)
            .SelectMany(link => link.SpawnedItemSetIds)
            .Where(set => requestedSets.Contains(ItemChainManager.GetSetIdInFirstChainVersion(set)))
            .ToList();
        // Each category must list each of these sets by itself; a row in another category of the
        // same chest doesn't count. SetID is text in these rows, so the number is turned into text
        // to compare it. No chests means no errors.
        foreach (var chest in CurrentGame.Balance.ChestsConfig.TaskSupportChests ?? [])
        foreach (var (index, category) in chest.Categories.Index())
        foreach (var set in spawnedSets.Where(set => !category.Sets.Exists(row => row.SetID == $"{set}")))
            yield return $"Category {index + 1} of the task support chest {chest.SetIDLevel} lacks set {set}, so the chest would give its items for free";
    }

    [ContentCheck]
    internal static IEnumerable<string> FindItemTipErrors()
    {
        // A split tip needs three items and the other kinds two. HasSplitTip decides if several
        // flags are set. Sets without a tip are not looked at.
        foreach (var set in AllItemSets.Where(set => set.HasTip || set.HasSplitTip || set.HasShortTip))
            if (set.ItemTreeTipItemKeys.Count != (set.HasSplitTip ? 3 : 2))
                yield return $"The tip of item set {set.SetID} must name {(set.HasSplitTip ? "three" : "two")} items, not {set.ItemTreeTipItemKeys.Count}";
    }

    /// <summary>
    /// Finds items whose spawner wears out, so that the player must make it again with the items of another spawner. The item information
    /// names only the spawner that wears out. So a tip must show the one before.
    /// </summary>
    [ContentCheck]
    internal static IEnumerable<string> FindItemsWithoutTipForTheirFirstSpawner() =>
        from chain in BoardDataLoader.ReadItemChains(Assets.ReadText)
        from version in chain.Versions
        from set in MainBoardItemSets
        where version.SpawnedItemSetIds.Contains(set.SetID)
        where Board.FindItems(version.SpawnerSetId)?.LastOrDefault() is PerishableSpawnerBoardItem
        where !HasTipFromPermanentSpawnerTo(version.SpawnerSetId, set)
        select $"Item set {set.SetID} comes from set {version.SpawnerSetId}, which wears out: set HasShortTip, and let TipItems name the spawner behind it and an item of set {version.SpawnerSetId}";

    /// <summary>
    /// True only for a short tip with exactly two items: first a TapSpawnerBoardItem, then any item
    /// of the spawner set that wears out. A key without an item gives null, which doesn't match, so
    /// the set is reported.
    /// </summary>
    private static bool HasTipFromPermanentSpawnerTo(int spawnerSetId, BoardItemSetData set)
    {
        var tipItems = set.ItemTreeTipItemKeys.ConvertAll(key => Board.GetItemData(ItemKeyConverter.ParseItemInfo(key), skipWarning: true));
        return set.HasShortTip && tipItems is [TapSpawnerBoardItem, { } wornOutSpawner] && wornOutSpawner.SetID == spawnerSetId;
    }

    /// <summary>Finds errors in the levels at which item chains are archived.</summary>
    [ContentCheck]
    internal static IEnumerable<string> FindErrorsInPlayerLevelsThatArchiveItemChains()
    {
        // An ArchiveLevel of 0 means that the link is never archived, so such links take no part
        // in either comparison.
        var archivedLinks = (
            from chain in RemoteFeatures.ItemChains.ReadBuiltInValue().ItemChains
            from link in chain.Links
            where link.ArchiveLevel > 0
            select (Chain: chain, Link: link)
        ).ToList();
        return FindPlayerLevelMismatchesBetweenChainVersions(archivedLinks).Concat(FindItemChainsWithSameArchiveLevel(archivedLinks));
    }

    private static IEnumerable<string> FindPlayerLevelMismatchesBetweenChainVersions(
        List<(ItemChainConfig Chain, ItemChainVersionConfig Link)> archivedVersions
    )
    {
        foreach (var (chain, link) in archivedVersions)
        {
            // The next link is found by its index and not by its place in the list, so the order
            // of the list is free. If link 0 has the ArchiveLevel 20, link 1 must have the
            // UnlockLevel 20. The last link has no next one and passes.
            var nextLink = chain.Links.Find(next => next.LinkIndex == link.LinkIndex + 1);
            if (nextLink != null && nextLink.UnlockLevel != link.ArchiveLevel)
                yield return $"Link {link.LinkIndex} of chain {chain.ChainIndex} has the ArchiveLevel {link.ArchiveLevel}, but the next link has the UnlockLevel {nextLink.UnlockLevel}: they must be equal";
        }
    }

    private static IEnumerable<string> FindItemChainsWithSameArchiveLevel(
        List<(ItemChainConfig Chain, ItemChainVersionConfig Link)> archivedVersions
    )
    {
        // Only these chains know their ChildChains; the configuration in archivedVersions doesn't.
        var chains = BoardDataLoader.ReadItemChains(Assets.ReadText);
        foreach (var (chain, link) in archivedVersions)
        foreach (var (otherChain, otherLink) in archivedVersions)
        {
            // The loops meet each pair of chains in both orders. For chains 2 and 5, only the
            // order 2, 5 goes on, so an error is reported once. Equal indices are links of the
            // same chain and are skipped.
            var isSameChainOrRepeatedPair = otherChain.ChainIndex <= chain.ChainIndex;
            if (isSameChainOrRepeatedPair || otherLink.ArchiveLevel != link.ArchiveLevel)
                continue;
            // A chain and its direct child may share a level, whichever of the two comes first.
            // Grandchildren and two children of one parent don't count as related.
            var areRelated = IsChildOf(otherChain.ChainIndex, chain.ChainIndex) || IsChildOf(chain.ChainIndex, otherChain.ChainIndex);
            if (!areRelated)
                yield return $"Chains {chain.ChainIndex} and {otherChain.ChainIndex} both have the ArchiveLevel {link.ArchiveLevel}, but players can trade in only one chain at a level";
        }

        // False as well if the parent is not among the chains.
        bool IsChildOf(int child, int parent) =>
            chains.Find(chain => chain.ChainIndex == parent)?.ChildChains.Exists(chain => chain.ChainIndex == child) == true;
    }

    [ContentCheck]
    internal static IEnumerable<string> FindMainBoardErrors()
    {
        if (Board is not { ColumnCount: 7, RowCount: 8 })
            yield return "The main board must have 7 columns and 8 rows";
        if (Board.GetEnergyRefillIntervalMs() <= 0)
            yield return "The main board fills up energy too fast: raise TotalEnergyFillTime";
        // The buttons are counted in the real view, so a new button in the tray also calls for a
        // new booster. With four buttons the IDs must be exactly 1, 2, 3, 4: a gap, a repeated ID
        // or another order fails.
        var buttons = ViewFactory.Create<BoosterTray>("BoosterTray", Node.Root).BoosterButtons.Count;
        if (!Board.BoosterItemList.Select(booster => booster.ID).SequenceEqual(Enumerable.Range(1, buttons)))
            yield return $"The main board must list the boosters 1 to {buttons}, in this order, as BoosterTray.xml has {buttons} buttons";
        foreach (int id in Board.DiscoveryBoxIdList)
            if (Board.GetItemData(id, 1, skipWarning: true) is not PerishableSpawnerBoardItem)
                yield return $"Discovery box {id} must be a perishable spawner";
    }

    [ContentCheck]
    internal static IEnumerable<string> FindMissingAndUnusedTexts()
    {
        // Limits the search for unused texts to the kinds of keys that GetNeededTextKeys builds.
        // The two must change together: a needed key that doesn't match this pattern is filtered
        // out of the existing keys, and would be reported as missing even if its text exists.
        const string ItemOrBoosterKey =
            @"^key_(item_|itemsetid|info_popup_desc_|warning_drag_|booster_name|booster_description|boosternotusable)[\d_]+$";
        var neededKeys = GetNeededTextKeys();
        var existingKeys = LocalizedTexts
            .GetAllTexts(LocalizedTexts.EnglishLanguageCode)
            .Keys.Where(key => Regex.IsMatch(key, ItemOrBoosterKey))
            .ToList();
        foreach (var key in neededKeys.Except(existingKeys))
            yield return $"There is no text {key}";
        foreach (var key in existingKeys.Except(neededKeys))
            yield return $"No item or booster uses the text {key}";
    }

    /// <summary>
    /// Collects the keys in a set, because both balance groups can contain the same item set and so
    /// ask for the same key.
    /// </summary>
    private static HashSet<string> GetNeededTextKeys()
    {
        HashSet<string> keys = [];
        foreach (var set in AllItemSets)
        {
            keys.UnionWith(set.Items.Select(item => $"key_item_{item}"));
            keys.Add($"key_itemsetid{set.SetID}");
        }
        foreach (var set in AllItemSets.Where(NeedsItemSetDescription))
            keys.Add($"key_info_popup_desc_{set.SetID}");
        foreach (var set in AllItemSets.Where(set => set.Items.Exists(item => item is ChargeableBoardItem)))
            keys.Add($"key_warning_drag_{set.SetID}");
        foreach (var booster in Board.BoosterItemList)
        {
            keys.Add($"key_booster_name{booster.ID}");
            keys.Add($"key_booster_description{booster.ID}");
            keys.Add($"key_boosternotusable{booster.ID}");
        }
        return keys;
    }

    /// <summary>
    /// Asks ItemTreePopup whether any item needs a description, so the check follows what the popup
    /// decides. Discovery boxes need one in any case.
    /// </summary>
    private static bool NeedsItemSetDescription(BoardItemSetData set) =>
        Board.DiscoveryBoxIdList.Contains(set.SetID) || set.Items.Exists(item => ItemTreePopup.NeedsDescriptionPanel(item, set));

    [ContentCheck]
    internal static IEnumerable<string> FindMissingPictures()
    {
        // A booster without an image gets a made-up name such as "booster 3", so that it shows up
        // in the message and isn't passed over. Pictures shared by several items count once.
        var missing = AllItemSets
            .SelectMany(set => set.Items)
            .Select(item => item.Picture)
            .Concat(Board.BoosterItemList.Select(booster => booster.BoosterImage?.Name ?? $"booster {booster.ID}"))
            .Distinct()
            .Where(name => !Sprite.Exists(name))
            .ToList();
        // One message covers all missing pictures. It gives the full count but only the first
        // eight names, to stay readable.
        if (missing.Count > 0)
            yield return $"{missing.Count} pictures of items are missing: {string.Join(", ", missing.Take(8))}";
    }
}
