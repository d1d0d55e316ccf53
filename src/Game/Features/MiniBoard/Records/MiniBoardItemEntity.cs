namespace RibbonRoom;

/// <summary>The saved state of an item on an event's small board.</summary>
public class MiniBoardItemEntity : ItemEntityBase
{
    /// <summary>What a present holds.</summary>
    public GameMainReward? GameMainReward;

    public MiniBoardItemEntity() { }

    public MiniBoardItemEntity(ItemInfo kind, Coordinate boardIndex = default, GameMainReward? reward = null) =>
        (SetID, Level, BoardIndex, GameMainReward) = (kind.SetID, kind.Level, boardIndex, reward);
}
