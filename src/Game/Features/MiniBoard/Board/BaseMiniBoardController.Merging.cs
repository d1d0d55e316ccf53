/*
 * Carries out a merge from the drop to the save. MergeItemInto runs MergeItems as one restorable
 * change: it replaces the two items, opens boxes next to the new one, places or queues the
 * configured rewards and saves. The rewards are built from the configuration, with substitutes for
 * items that this board or the running features do not have. The order matters, since each step
 * works on the cells that the one before has left.
 */
namespace RibbonRoom;

public partial class BaseMiniBoardController
{
    /// <summary>The highest level of a box that is opened by a merge next to it.</summary>
    public const int MaxBoxLevelOpenedByMerge = 4;

    /// <summary>
    /// Merges two items and places the rewards on the nearest free cells, presents last. Rewards without a free cell are placed later.
    /// </summary>
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        // While item moves are blocked, the merge is ignored and both items stay.
        if (!AreItemMovesBlocked)
            ChangeRoomOrRestore(() => MergeItems((MiniBoardItemController)item, (MiniBoardItemController)target, merged));
    }

    private void MergeItems(MiniBoardItemController draggedItem, MiniBoardItemController targetItem, BoardItemData merged)
    {
        var targetEntity = targetItem.Entity;
        var dropPosition = draggedItem.Node.WorldPosition;
        MergeParticleController.HideMergePartnerRing();
        // Jelly state and drop position are read first, because both items are removed during the
        // replacement.
        var wasTargetInJelly = targetEntity.IsJelly;
        if (wasTargetInJelly)
            MergeParticleController.PlayJellyBreakEffect(targetItem.Node.WorldPosition);
        var created = ReplaceItemsWithMergedItem(draggedItem, targetItem, merged);
        PlayMergedItemAppearance(created, onCompleted: () => { });
        SelectItem(created);
        PlayMergeBurstAndSound(created, targetEntity.Level, wasTargetInJelly);

        OpenBoxesAroundMerge(created.Entity.BoardIndex);
        // The new rewards get the free cells first; only then are the waiting ones tried. Saving
        // follows, so that the save holds the result of both.
        PlaceOrQueueMergeRewards(consumedItem: targetEntity.ToItemInfo(), created.Entity, dropPosition);
        PlaceMergeRewardsWaitingForCell();
        SavePlayerData();
        OnItemCreated(created);
    }

    private MiniBoardItemController ReplaceItemsWithMergedItem(
        MiniBoardItemController draggedItem,
        MiniBoardItemController targetItem,
        BoardItemData merged
    )
    {
        var draggedEntity = draggedItem.Entity;
        var targetEntity = targetItem.Entity;
        var position = GetPosition(targetEntity.BoardIndex)!;
        RemoveItem(draggedItem);
        RemoveItem(targetItem);

        var created = CreateItem(new(merged.ToItemInfo(), position.Coordinate));
        // Rewards still waiting under either old item pass to the created one, so they are not
        // lost with the items that earned them. This needs the created entity, so it follows
        // CreateItem.
        MiniBoardHandler.SavedMiniBoard.AssignMergeRewardsToCreatedItem([draggedEntity, targetEntity], created.Entity);
        PutItemAtPosition(position, created);
        return created;
    }

    /// <summary>
    /// The sound gets the level of the consumed items, not that of the created one: two items of
    /// level 2 play it with 2.
    /// </summary>
    private void PlayMergeBurstAndSound(MiniBoardItemController created, int mergedLevel, bool wasTargetInJelly)
    {
        if (!wasTargetInJelly)
            MergeParticleController.PlayMergeBurst(created);
        var sound = wasTargetInJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge;
        SoundEffects.Play(sound, mergedLevel);
    }

    private void OpenBoxesAroundMerge(Coordinate mergePosition)
    {
        // The list is a snapshot, so that opening a box may change the items during the loop.
        foreach (var box in Items.Where(item => DoesMergeOpenBox(item.Entity, mergePosition)).ToList())
            box.RemoveBoxFromItem();
    }

    /// <param name="consumedItem">The kind of the two items that were merged.</param>
    private void PlaceOrQueueMergeRewards(ItemInfo consumedItem, MiniBoardItemEntity createdItem, Vector2 from)
    {
        var rewards = GetMergeRewards(consumedItem);
        // The cells are listed after the replacement, so the cell that the dragged item left can
        // be used. With 3 rewards and 2 free cells, the first two are placed and the third waits
        // under the created item.
        var freePositions = GetFreePositionsNear(createdItem.BoardIndex);
        foreach (var (i, reward) in rewards.Index())
        {
            if (i < freePositions.Count)
                CreateAndFlyItemToPosition(freePositions[i], reward.ToItemEntity(), from);
            else
                MiniBoardHandler.SavedMiniBoard.AddMergeRewardWaitingForCell(createdItem, reward);
        }
    }

    /// <summary>
    /// A squared distance of 1 means the four cells that share a side; a diagonal neighbour has 1 +
    /// 1 = 2 and stays closed. A box of level 4 opens, one of level 5 does not.
    /// </summary>
    private static bool DoesMergeOpenBox(MiniBoardItemEntity item, Coordinate mergePosition) =>
        item is { IsBoxed: true, UnboxLevel: <= MaxBoxLevelOpenedByMerge } && (item.BoardIndex - mergePosition).GetSquaredMagnitude() == 1;

    private List<MiniBoardRewardEntity> GetMergeRewards(ItemInfo consumedItem)
    {
        var rewards = new List<MiniBoardRewardEntity>();
        foreach (var config in MiniBoardHandler.GetItemMergeRewards(consumedItem))
        {
            for (var i = 0; i < config.Quantity; i++)
            {
                var reward = CreateMergeReward(ItemKeyConverter.ParseItemInfo(config.SetIDLevel), config.Reward);
                if (IsValidMergeReward(reward))
                    rewards.Add(reward);
            }
        }
        // False sorts before true, so presents come last and are the first to go without a cell. A
        // present and items of levels 1 and 3 become 3, 1, present.
        var presentsLast = rewards.OrderBy(reward => reward.GameMainReward != null).ThenByDescending(reward => reward.Level);
        return [.. presentsLast];
    }

    /// <summary>
    /// Drops rewards of a kind unknown to this board and presents with nothing in them, which would
    /// only take up cells.
    /// </summary>
    private bool IsValidMergeReward(MiniBoardRewardEntity reward)
    {
        var data = MiniBoardData.GetItemData(reward.ToItemInfo());
        var isEmptyPresent = data is RewardDisplayBoardItem && !reward.GameMainReward.HasAnyReward();
        return data != null && !isEmptyPresent;
    }

    /// <summary>Creates the saved reward for a merge. An item that does not exist on this board is wrapped in a present.</summary>
    private MiniBoardRewardEntity CreateMergeReward(ItemInfo itemInfo, CombinedReward? reward)
    {
        // A missing item is an expected case here, so the lookup gives no warning. Only an item
        // that is missing and has no reward of its own is wrapped; one with a reward keeps its
        // kind and may be dropped later by IsValidMergeReward.
        var existsOnThisBoard = MiniBoardData.GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning: true) != null;
        if (reward != null || existsOnThisBoard)
            return new(itemInfo, ReplaceItemsOfInactiveFeatures(reward));
        var present = MiniBoardData.GetItemData<RewardDisplayBoardItem>().ToItemInfo();
        return new(present, new() { Items = [new() { SetIDLevel = $"{itemInfo}" }] });
    }

    /// <summary>
    /// Returns the reward, with replacements for items whose event or feature is not running. The configuration itself is not changed.
    /// Rewards that contain boosters or ordinary items are returned unchanged.
    /// </summary>
    public static CombinedReward? ReplaceItemsOfInactiveFeatures(CombinedReward? reward)
    {
        // A null reward fails this test too and is returned as null.
        var consistsOfItems = reward is { Items.Count: > 0, Boosters: null or { Count: 0 } };
        if (!consistsOfItems)
            return reward;
        List<ConfiguredItemReward> currentItems = [];
        foreach (var item in reward!.Items!)
        {
            var isFeatureItem = InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(
                ItemKeyConverter.ParseItemInfo(item.SetIDLevel),
                out var currentItem
            );
            // One ordinary item is enough to return the whole reward as it was; replacements
            // collected up to then are discarded.
            if (!isFeatureItem)
                return reward;
            currentItems.Add(new() { SetIDLevel = $"{currentItem}", Quantity = item.Quantity });
        }
        return new() { Items = currentItems };
    }
}
