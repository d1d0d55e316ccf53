namespace RibbonRoom;

/// <summary>An item that can only be merged.</summary>
public class PlainBoardItem : BoardItemData;

/// <summary>A machine that reaches its next level when the player gives it the items that it requires.</summary>
public class MachineBoardItem : BoardItemData
{
    public MachineConfig Config => ItemConfigRegistry.Instance.FindConfig<MachineConfig>(SetID, level: 0) ?? new();

    /// <summary>Returns true if the machine wants this item next.</summary>
    public bool IsItemWanted(ItemEntity machine, ItemEntityBase item) =>
        GetWantedItem(machine) == item.ToItemInfo().ToOriginalOfArchivedItem();

    /// <summary>Returns the item that the machine wants next. An archived item of the same kind is also accepted.</summary>
    public ItemInfo GetWantedItem(ItemEntity machine)
    {
        var goal = GetGoalOfMachineTask(machine.CurrentTaskIndex);
        return new(goal.SetID, goal.Level);
    }

    /// <param name="taskNumber">The number of the machine's task, from 1. Each task requires one item.</param>
    public ProgressiveItemGoalData GetGoalOfMachineTask(int taskNumber)
    {
        var goal = Config.ProgressiveItemGoals[taskNumber - 1];
        return new()
        {
            Index = goal.Index,
            SetID = new ItemInfo(goal.SetID, goal.Level).ToVersionMadeBySpawner(SetID).SetID,
            Level = goal.Level,
        };
    }
}

/// <summary>An item that becomes a spawner with limited uses when it is charged with other items.</summary>
public class ChargeableBoardItem : BoardItemData
{
    public int ChargeSetID;
    public int ChargeCountToCovertPerishable;
    public bool HasProgressText;
    public ChargeProgressTextLayout ProgressTextDataValue;
}

/// <summary>An item that the player uses to charge a <see cref="ChargeableBoardItem"/>.</summary>
public class MachineChargeBoardItem : BoardItemData
{
    public ChargeItemConfig Config => FindItemConfig<ChargeItemConfig>();
}

/// <summary>An event's currency as an item on the board.</summary>
public class EventCurrencyBoardItem : BoardItemData;

/// <summary>An item that is used directly from the won items, and never placed on the board.</summary>
public abstract class NonSpawnableBoardItem : BoardItemData
{
    public override bool CanMoveFromRewardsAreaToBoard() => false;
}

/// <summary>
/// A placeholder for an item that can't be created because its config is incomplete. Its saved state does not change, and the original item
/// returns when the config is complete again.
/// </summary>
public class PlaceholderBoardItem : BoardItemData
{
    public PlaceholderBoardItem(BoardItemData original)
    {
        SetID = original.SetID;
        Level = original.Level;
        FeatureID = original.FeatureID;
        Name = original.Name;
        Picture = original.Picture;
        Image = original.Image;
    }

    public override bool IsMergeable(ItemEntityBase item) => false;
}

/// <summary>An item that is only used to show a reward and can't be merged.</summary>
public class RewardDisplayBoardItem : BoardItemData
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool ShowsMaxLevelBadge() => false;
}

/// <summary>A fixed part of a board, such as a gate. It can't be moved or tapped.</summary>
public class ImmovableBoardItem : NonSpawnableBoardItem
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeSpawnedOntoBoard() => false;

    public override bool IsDraggable() => false;

    public override bool IsClickable() => false;

    public override bool ShowsMaxLevelBadge() => false;
}

/// <summary>A card pack or a joker of the card album.</summary>
public class CardPackBoardItem : NonSpawnableBoardItem
{
    public override bool IsCardAlbumItem() => true;

    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeSpawnedOntoBoard() => false;
}
