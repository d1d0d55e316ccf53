namespace RibbonRoom;

/// <summary>The check mark on a required item: green for a task, blue if only a machine on the board wants the item.</summary>
public class ItemCheckMarkView : ItemViewPart
{
    public Picture Picture = null!;
    public Vector2 DefaultPosition;
    public Vector2 PositionOnMachine;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.Data is MachineBoardItem ? PositionOnMachine : DefaultPosition;
        PlayAppearAnimation();
    }

    public void UpdateSprite()
    {
        var config = CurrentGame.GameConfig;
        Picture.Sprite = Sprite.Get(ItemController.ItemRuntimeData.IsWantedByTask ? config.GreenTickSprite : config.BlueTickSprite);
    }

    public void FadeOut() => Node.ScaleTo(0, 0.15f);
}

/// <summary>The star on an item of the highest level.</summary>
public class ItemMaxLevelBadgeView : ItemViewPart
{
    public Picture Picture = null!;
    public Vector2 DefaultPosition;
    public Vector2 PositionAboveProgressBar;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = itemController.ItemRuntimeData.HasProgressBar ? PositionAboveProgressBar : DefaultPosition;
        Picture.Sprite = Sprite.Get(CurrentGame.GameConfig.MaxLevelBadgeSprite);
    }
}

/// <summary>The mark on a chest that waits to be opened.</summary>
public class ItemUnopenedChestMarkView : ItemViewPart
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

/// <summary>The item's set id and level, for testers.</summary>
public class ItemDebugTextView : ItemViewPart
{
    public Label Text = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        UpdateEveryFrame();
    }

    // Updated in every tick, because the item can change while it is on the board.
    protected override void UpdateEveryFrame() => Text.Text = $"{Item.Entity.SetID}_{Item.Entity.Level}";
}
