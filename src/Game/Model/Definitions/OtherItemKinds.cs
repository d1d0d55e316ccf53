namespace RibbonRoom;

/// <summary>An item that does nothing but merge.</summary>
public class BoardItemPlain : BoardItemData;

/// <summary>An item that climbs its set by being fed one wished-for item after another.</summary>
public class BoardItemProgressive : BoardItemData
{
    public BalanceProgressiveConfigModel Config =>
        ItemConfigRegistry.Instance.FindConfig<BalanceProgressiveConfigModel>(SetID, level: 0) ?? new();

    /// <param name="taskIndex">Counted from 1.</param>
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

/// <summary>An item that becomes a perishable spawner once it has been given enough charges.</summary>
public class BoardItemChargeable : BoardItemData
{
    public int ChargeSetID;
    public int ChargeCountToCovertPerishable;
    public bool HasProgressText;
    public ProgressTextData ProgressTextDataValue;
}

/// <summary>An item that fills a chargeable one.</summary>
public class BoardItemCharge : BoardItemData
{
    public ChargeConfig Config => FindConfig<ChargeConfig>();
}

/// <summary>An event's currency, lying on the board.</summary>
public class BoardItemEventCurrency : BoardItemData;

/// <summary>An item that is used from the won-items area and never placed on the board.</summary>
public abstract class BoardItemNonSpawnable : BoardItemData
{
    public override bool IsSpawnableFromRewardArea() => false;
}

/// <summary>
/// Stands for an item that cannot be made, because its record has a gap. It can be moved and put away, its saved state stays as it
/// is, and the item itself is back as soon as it can be made.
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

/// <summary>An item that merely shows a reward.</summary>
public class BoardItemRewardHolder : BoardItemData
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool ShowsBadgeAtMaxLevel() => false;
}

/// <summary>A fixture of a board, such as a gate: it can be neither moved nor tapped.</summary>
public class BoardItemFixture : BoardItemNonSpawnable
{
    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeThrownOntoBoard() => false;

    public override bool IsDraggable() => false;

    public override bool IsClickable() => false;

    public override bool ShowsBadgeAtMaxLevel() => false;
}

/// <summary>A pack or a joker of the card collection.</summary>
public class BoardItemCardPack : BoardItemNonSpawnable
{
    public override bool IsCardAlbumItem() => true;

    public override bool IsMergeable(ItemEntityBase item) => false;

    public override bool CanBeThrownOntoBoard() => false;
}
