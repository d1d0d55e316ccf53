namespace RibbonRoom;

/// <summary>The tick on a wanted item: green for a task, blue for a progressive item. The task wins.</summary>
public class ItemCheckMarkView : ItemPartView
{
    public Picture Picture = null!;
    public Vector2 DefaultPosition;
    public Vector2 PositionOnProgressiveItem;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.Data is BoardItemProgressive ? PositionOnProgressiveItem : DefaultPosition;
        PlayAppearAnimation();
    }

    public void UpdateSprite()
    {
        var config = MasterController.Instance.GameConfig;
        Picture.Sprite = Sprite.Get(ItemController.ItemRuntimeData.IsWantedByTask ? config.GreenTickSprite : config.BlueTickSprite);
    }

    public void FadeOut() => Node.ScaleTo(0, 0.15f);
}

/// <summary>The star on an item of the top level.</summary>
public class ItemMaxLevelBadgeView : ItemPartView
{
    public Picture Picture = null!;
    public Vector2 DefaultPosition;
    public Vector2 PositionAboveProgressBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.HasProgressBar ? PositionAboveProgressBar : DefaultPosition;
        Picture.Sprite = Sprite.Get(MasterController.Instance.GameConfig.MaxLevelBadgeSprite);
    }
}

/// <summary>The notice on a chest that waits to be opened.</summary>
public class ItemUnopenedChestView : ItemPartView
{
    public Picture LockPicture = null!;
    public Picture ExclamationMarkPicture = null!;
    public Vector2 MarkPosition;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = MarkPosition;
        LockPicture.Sprite = ItemController.Board.BoardData.TreasureBoxLockNotif;
        ExclamationMarkPicture.Sprite = ItemController.Board.BoardData.TreasureBoxExclamation;
        PlayAppearAnimation();
    }
}

/// <summary>Set and level, for testers.</summary>
public class ItemDebugTextView : ItemPartView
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
