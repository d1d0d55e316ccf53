namespace RibbonRoom;

public sealed partial class MiniBoardProgressionController
{
    /// <summary>The highest level of a box that is opened by a merge next to it.</summary>
    public const int MaxBoxLevelOpenedByMerge = 4;

    /// <summary>
    /// Merges two items and places the rewards on the nearest free cells, presents last. Rewards without a free cell are placed later.
    /// </summary>
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        if (!AreItemMovesBlocked)
            ChangeRoomOrRestore(() => MergeItems((MiniBoardItemController)item, (MiniBoardItemController)target, merged));
    }

    private void MergeItems(MiniBoardItemController draggedItem, MiniBoardItemController targetItem, BoardItemData merged)
    {
        var targetEntity = targetItem.Entity;
        var dropPosition = draggedItem.Node.WorldPosition;
        MergeParticleController.HideMergePartnerRing();
        var wasTargetInJelly = targetEntity.IsJelly;
        if (wasTargetInJelly)
            MergeParticleController.PlayJellyBreakEffect(targetItem.Node.WorldPosition);
        var created = ReplaceItemsWithMergedItem(draggedItem, targetItem, merged);
        PlayMergedItemAppearance(created, onCompleted: () => { });
        SelectItem(created);
        PlayMergeBurstAndSound(created, targetEntity.Level, wasTargetInJelly);

        OpenBoxesAroundMerge(created.Entity.BoardIndex);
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
        var position = Grid.GetPosition(targetEntity.BoardIndex)!;
        RemoveItem(draggedItem);
        RemoveItem(targetItem);

        var created = CreateItem(new(merged.ToItemInfo(), position.Coordinate));
        Handler.SavedProgress.AssignMergeRewardsToCreatedItem([draggedEntity, targetEntity], created.Entity);
        PutItemAtPosition(position, created);
        return created;
    }

    private void PlayMergeBurstAndSound(MiniBoardItemController created, int mergedLevel, bool wasTargetInJelly)
    {
        if (!wasTargetInJelly)
            MergeParticleController.PlayMergeBurst(created);
        var sound = wasTargetInJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge;
        SoundEffects.Play(sound, mergedLevel);
    }

    private void OpenBoxesAroundMerge(Coordinate mergePosition)
    {
        foreach (var box in Grid.Items.Where(item => DoesMergeOpenBox(item.Entity, mergePosition)).ToList())
            box.RemoveBoxFromItem();
    }

    /// <param name="consumedItem">The kind of the two items that were merged.</param>
    private void PlaceOrQueueMergeRewards(ItemInfo consumedItem, MiniBoardItemEntity createdItem, Vector2 from)
    {
        var rewards = new MiniBoardMergeRewards(MiniBoardData).CreateRewards(Handler.GetItemMergeRewards(consumedItem));
        var freePositions = Grid.GetFreePositionsNear(createdItem.BoardIndex);
        foreach (var (i, reward) in rewards.Index())
        {
            if (i < freePositions.Count)
                CreateAndFlyItemToPosition(freePositions[i], reward.ToItemEntity(), from);
            else
                Handler.SavedProgress.AddMergeRewardWaitingForCell(createdItem, reward);
        }
    }

    private static bool DoesMergeOpenBox(MiniBoardItemEntity item, Coordinate mergePosition) =>
        item is { IsBoxed: true, UnboxLevel: <= MaxBoxLevelOpenedByMerge } && (item.BoardIndex - mergePosition).GetSquaredMagnitude() == 1;
}
