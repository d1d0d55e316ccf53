namespace RibbonRoom;

public partial class BaseMiniBoardController
{
    /// <summary>No box with a higher level opens on a small board.</summary>
    public const int MaxUnboxLevel = 4;

    /// <summary>The extras of a merge lie nearest to it, plain ones before presents; what finds no room waits for some.</summary>
    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        if (AreMovesBlocked)
            return;
        var (source, hit) = ((MiniBoardItemController)item, (MiniBoardItemController)target);
        var (dragged, old, place) = (source.Entity, hit.Entity, GetPosition(hit.Entity.BoardIndex)!);
        var (from, record) = (source.Node.WorldPosition, Handler.MiniBoardEntity);
        MergeParticleController.HideMergePartnerRing();
        if (old.IsJelly)
            MergeParticleController.PlayJellyBreakEffect(hit.Node.WorldPosition);
        RemoveItem(source);
        RemoveItem(hit);

        var created = CreateItem(new(merged.ToItemInfo(), place.Index));
        record.MoveWaitingRewardsToMergedItem([dragged, old], created.Entity);
        PutItemOn(place, created);
        AnimateMergedItem(created, () => { });
        Select(created);
        if (!old.IsJelly)
            MergeParticleController.PlayMergeBurst(created);
        SoundEffects.Play(old.IsJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, old.Level);
        foreach (var box in Items.Where(box => IsBoxOpenedByMergeAt(box.Entity, place.Index)).ToList())
            box.Unbox();

        var extras = GetMergeRewards(old.ToItemInfo());
        var free = GetFreePositionsNear(place.Index);
        foreach (var (i, extra) in extras.Index())
        {
            if (i < free.Count)
                FlyNewItemTo(free[i], extra.ToItemEntity(), from);
            else
                record.AddWaitingMergeReward(created.Entity, extra);
        }
        PlaceWaitingRewards();
        Save();
        OnItemCreated(created);
    }

    private static bool IsBoxOpenedByMergeAt(MiniBoardItemEntity item, Coordinate place) =>
        item is { IsBoxed: true, UnboxLevel: <= MaxUnboxLevel } && (item.BoardIndex - place).GetSquaredMagnitude() == 1;

    private List<MiniBoardRewardEntity> GetMergeRewards(ItemInfo merged) =>
        [
            .. Handler
                .GetItemMergeRewards(merged)
                .SelectMany(extra => Enumerable.Repeat(extra, extra.Quantity))
                .Select(extra => CreateReward(ItemKeyParser.ParseItemInfo(extra.SetIDLevel), extra.Reward))
                .Where(extra =>
                    Data.GetBoardItemData(extra.ToItemInfo()) is { } kind
                    && (kind is not BoardItemRewardHolder || extra.GameMainReward.HasAnyReward())
                )
                .OrderBy(extra => extra.GameMainReward != null)
                .ThenByDescending(extra => extra.Level),
        ];

    /// <summary>What can't lie on this board comes as a present.</summary>
    private MiniBoardRewardEntity CreateReward(ItemInfo kind, GameMainReward? reward) =>
        reward == null && Data.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) == null
            ? new(Data.GetBoardItemData<BoardItemRewardHolder>().ToItemInfo(), new() { Items = [new() { SetIDLevel = $"{kind}" }] })
            : new(kind, ReplaceUnavailableItems(reward));

    /// <summary>A feature that does not run pays with its stand-ins. The configuration stays as it is.</summary>
    public static GameMainReward? ReplaceUnavailableItems(GameMainReward? reward)
    {
        if (reward?.Items is not { Count: > 0 } items || reward.Boosters is { Count: > 0 })
            return reward;
        List<GameItemReward> converted = [];
        foreach (var item in items)
        {
            if (!FeatureItemReplacer.TryGetCurrentItem(ItemKeyParser.ParseItemInfo(item.SetIDLevel), out var standIn))
                return reward;
            converted.Add(new() { SetIDLevel = $"{standIn}", Quantity = item.Quantity });
        }
        return new() { Items = converted };
    }
}
