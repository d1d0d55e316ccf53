namespace VevazAzovaz.Model;

/// <summary>The look of a board's cells.</summary>
public class BoardCellData
{
    public Sprite? BackgroundDark,
        BackgroundWarm;
}

/// <summary>The pictures with which an event's board replaces those of the views. What is left out keeps its usual picture.</summary>
public class BoardConfigurableUIData
{
    public Sprite? SceneBackground,
        AllBackgroundBoard;
    public BoardCellData? BoardCellData;
    public Sprite? Inventory,
        InventoryOpened;
    public Sprite? ProgressIconStar,
        ProgressInactiveStar,
        ProgressActiveStar,
        ProgressGrandPrizeStar;
}
