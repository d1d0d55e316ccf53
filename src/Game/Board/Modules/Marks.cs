namespace RibbonRoom;

/// <summary>The tick on a wanted item: green for a task, blue for a progressive item. The task wins.</summary>
public class ItemControllerCheckMark : ItemControllerModuleBase
{
    public Picture Picture = null!;
    public Vector2 DefaultPlace;
    public Vector2 ProgressivePlace;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.Data is BoardItemProgressive ? ProgressivePlace : DefaultPlace;
        PopIn();
    }

    public void SetTickSprite()
    {
        var config = MasterController.Instance.GameConfig;
        Picture.Sprite = Sprite.Get(ItemController.ItemRuntimeData.IsTaskTick ? config.GreenTickSprite : config.BlueTickSprite);
    }

    public void FadeOut() => Node.ScaleTo(0, 0.15f);
}

/// <summary>The star on an item of the top level.</summary>
public class ItemControllerMaxBadge : ItemControllerModuleBase
{
    public Picture Picture = null!;
    public Vector2 DefaultPlace;
    public Vector2 PlaceAboveBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.ProgressBarPresent ? PlaceAboveBar : DefaultPlace;
        Picture.Sprite = Sprite.Get(MasterController.Instance.GameConfig.MaxLevelBadgeSprite);
    }
}

/// <summary>The notice on a chest that waits to be opened.</summary>
public class ItemControllerTreasureBoxUnlock : ItemControllerModuleBase
{
    public Picture Lock = null!;
    public Picture Exclamation = null!;
    public Vector2 Place;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = Place;
        (Lock.Sprite, Exclamation.Sprite) = (
            ItemController.Board.BoardData.TreasureBoxLockNotif,
            ItemController.Board.BoardData.TreasureBoxExclamation
        );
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
