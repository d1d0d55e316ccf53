namespace VevazAzovaz.Board;

/// <summary>The tick on a wanted item: green for a task, blue for a progressive item. The task wins.</summary>
public class ItemControllerTick : ItemControllerModuleBase
{
    public Picture Picture = null!;
    public Sprite GreenTickSprite = null!;
    public Sprite BlueTickSprite = null!;
    public Vector2 DefaultPlace;
    public Vector2 ProgressivePlace;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.Data is BoardItemProgressive ? ProgressivePlace : DefaultPlace;
        PopIn();
    }

    public void SetTickSprite() => Picture.Sprite = ItemController.ItemRuntimeData.IsTaskTick ? GreenTickSprite : BlueTickSprite;

    public void FadeOut() => Node.ScaleTo(0, 0.15f);
}

/// <summary>The star on an item of the top level.</summary>
public class ItemControllerMaxBadge : ItemControllerModuleBase
{
    public Vector2 DefaultPlace;
    public Vector2 PlaceAboveBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.ProgressBarPresent ? PlaceAboveBar : DefaultPlace;
    }
}

/// <summary>The notice on a chest that waits to be opened.</summary>
public class ItemControllerTreasureBoxUnlock : ItemControllerModuleBase
{
    public Vector2 Place;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = Place;
        PopIn();
    }
}

/// <summary>Set and level, for testers.</summary>
public class ItemControllerDebug : ItemControllerModuleBase
{
    public Label Text = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        UpdateTick();
    }

    // A booster can change an item where it lies.
    protected override void UpdateTick() => Text.Text = $"{Item.Entity.SetID}_{Item.Entity.Level}";
}
