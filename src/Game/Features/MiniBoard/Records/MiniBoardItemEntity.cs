namespace RibbonRoom;

/// <summary>The saved state of an item on a mini board.</summary>
public class MiniBoardItemEntity : ItemEntityBase
{
    /// <summary>The rewards inside the item if it is a present, otherwise null.</summary>
    public CombinedReward? GameMainReward;

    public MiniBoardItemEntity() { }

    public MiniBoardItemEntity(ItemInfo kind, Coordinate boardIndex = default, CombinedReward? reward = null) =>
        (SetID, Level, BoardIndex, GameMainReward) = (kind.SetID, kind.Level, boardIndex, reward);
}
