namespace RibbonRoom;

/// <summary>An item that can only be merged.</summary>
public class BoardItemPlain : BoardItemData;

/// <summary>A machine that reaches its next level when the player gives it the items that it requires.</summary>
public class BoardItemProgressive : BoardItemData
{
    public BalanceProgressiveConfigModel Config =>
        ItemConfigRegistry.Instance.FindConfig<BalanceProgressiveConfigModel>(SetID, level: 0) ?? new();

    /// <param name="taskIndex">The task's number, from 1.</param>
    public ProgressiveItemGoalData GetGoal(int taskIndex)
    {
        var goal = Config.ProgressiveItemGoals[taskIndex - 1];
        return new()
        {
            Index = goal.Index,
            SetID = new ItemInfo(goal.SetID, goal.Level).ToItemInfoSpawnedBy(SetID).SetID,
            Level = goal.Level,
        };
    }
}

/// <summary>An item that becomes a perishable spawner when it has received enough charges.</summary>
public class BoardItemChargeable : BoardItemData
{
    public int ChargeSetID;
    public int ChargeCountToCovertPerishable;
    public bool HasProgressText;
    public ProgressTextData ProgressTextDataValue;
}

/// <summary>An item that charges a chargeable one.</summary>
public class BoardItemCharge : BoardItemData
{
    public ChargeConfig Config => FindConfig<ChargeConfig>();
}

/// <summary>An event's currency as an item on the board.</summary>
public class BoardItemEventCurrency : BoardItemData;

/// <summary>An item that is used directly from the won items, and never placed on the board.</summary>
public abstract class BoardItemNonSpawnable : BoardItemData
{
    public override bool IsSpawnableFromRewardArea() => false;
}

/// <summary>
/// A placeholder for an item that can't be created because its config is incomplete. It can be moved and stored, and its saved state does
/// not change. The original item returns as soon as it can be created.
/// </summary>
public class BoardItemPlaceholder : BoardItemData
{
    public BoardItemPlaceholder(BoardItemData original)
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

/// <summary>An item that only shows a reward.</summary>
public class BoardItemRewardHolder : BoardItemData
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool ShowsBadgeAtMaxLevel() => false;
}

/// <summary>A fixed part of a board, such as a gate. It can't be moved or tapped.</summary>
public class BoardItemFixture : BoardItemNonSpawnable
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeSpawnedOntoBoard() => false;

    public override bool IsDraggable() => false;

    public override bool IsClickable() => false;

    public override bool ShowsBadgeAtMaxLevel() => false;
}

/// <summary>A card pack or a joker of the card album.</summary>
public class BoardItemCardPack : BoardItemNonSpawnable
{
    public override bool IsCardAlbumItem() => true;

    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeSpawnedOntoBoard() => false;
}
