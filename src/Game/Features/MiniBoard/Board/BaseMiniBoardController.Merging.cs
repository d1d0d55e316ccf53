namespace RibbonRoom;

public partial class BaseMiniBoardController
{
    /// <summary>No box with a higher level opens on a small board.</summary>
    public const int HighestUnboxLevel = 4;

    /// <summary>The extras of a merge lie nearest to it, plain ones before presents; what finds no room waits for some.</summary>
    public override void Merge(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        if (IsFrozen)
            return;
        var (source, hit) = ((MiniBoardItemController)item, (MiniBoardItemController)target);
        var (dragged, old, place) = (source.Entity, hit.Entity, GetPosition(hit.Entity.BoardIndex)!);
        var (from, record) = (source.Node.WorldPosition, Handler.MiniBoardEntity);
        MergeParticleController.StopPreMergeParticle();
        if (old.IsJelly)
            MergeParticleController.CreateJellyDestroyParticle(hit.Node.WorldPosition);
        Remove(source);
        Remove(hit);

        var created = Make(new(merged.ToItemInfo(), place.Index));
        record.ConvertAndAddToMergedRewardList([dragged, old], created.Entity);
        Put(place, created);
        PopUp(created, () => { });
        Select(created);
        if (!old.IsJelly)
            MergeParticleController.CreateAfterMergeParticle(created);
        SoundRaiser.Raise(old.IsJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, old.Level);
        foreach (var box in Items.Where(box => IsOpenedBeside(box.Entity, place.Index)).ToList())
            box.Unbox();

        var extras = ExtrasOf(old.ToItemInfo());
        var free = FreeNear(place.Index);
        foreach (var (i, extra) in extras.Index())
        {
            if (i < free.Count)
                ThrowTo(free[i], extra.ToItem(), from);
            else
                record.AddToMergedRewardList(created.Entity, extra);
        }
        PlaceWaitingRewards();
        Save();
        OnItemCreated(created);
    }

    private static bool IsOpenedBeside(MiniBoardItemEntity item, Coordinate place) =>
        item is { IsBoxed: true, UnboxLevel: <= HighestUnboxLevel } && (item.BoardIndex - place).GetSqrtMagnitude() == 1;

    private List<MiniBoardRewardEntity> ExtrasOf(ItemInfo merged) =>
        [
            .. Handler
                .GetItemMergeRewards(merged)
                .SelectMany(extra => Enumerable.Repeat(extra, extra.Quantity))
                .Select(extra => Wrap(StringUtils.ParseSetIDAndLevelItemInfo(extra.SetIDLevel), extra.Reward))
                .Where(extra =>
                    Data.GetBoardItemData(extra.Kind()) is { } kind
                    && (kind is not BoardItemRewardHolder || extra.GameMainReward.HoldsAnything())
                )
                .OrderBy(extra => extra.GameMainReward != null)
                .ThenByDescending(extra => extra.Level),
        ];

    /// <summary>What can't lie on this board comes as a present.</summary>
    private MiniBoardRewardEntity Wrap(ItemInfo kind, GameMainReward? reward) =>
        reward == null && Data.GetExactItemData(kind.SetID, kind.Level, skipWarning: true) == null
            ? new(Data.GetBoardItemData<BoardItemRewardHolder>().ToItemInfo(), new() { Items = [new() { SetIDLevel = $"{kind}" }] })
            : new(kind, Converted(reward));

    /// <summary>A feature that does not run pays with its stand-ins. The configuration stays as it is.</summary>
    public static GameMainReward? Converted(GameMainReward? reward)
    {
        if (reward?.Items is not { Count: > 0 } items || reward.Boosters is { Count: > 0 })
            return reward;
        List<GameItemReward> converted = [];
        foreach (var item in items)
        {
            if (!ItemRewardConvertHandler.TryGetConversionItem(StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel), out var standIn))
                return reward;
            converted.Add(new() { SetIDLevel = $"{standIn}", Quantity = item.Quantity });
        }
        return new() { Items = converted };
    }
}
