namespace RibbonRoom;

/// <summary>
/// The speech bubble in which a progressive item shows what it wants; a tap on it explains that item. It goes at the next touch, which
/// still does what it was meant for.
/// </summary>
public class ItemControllerDialogue : ItemControllerModuleBase
{
    public Picture GoalImage = null!;
    public Button Button = null!;
    public Vector2 Place;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = Place;
        PopIn();
    }

    public void SetGoalData(BoardItemData itemData) => GoalImage.Sprite = itemData.Image;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button.Clicked += ShowGoalInfo;
    }

    protected override void UpdateTick()
    {
        if (Pointer.WentDown && ActiveTutorialStepConfig == null && Pointer.HitTest(Pointer.Position)?.IsWithin(Node) != true)
            ItemController.DestroyItemDialogue();
    }

    private void ShowGoalInfo()
    {
        if (ActiveTutorialStepConfig != null || ItemController.ItemRuntimeData.CurrentGoal is not { } goal)
            return;
        ItemController.DestroyItemDialogue();
        ItemTreePopup.Open(new ItemInfo(goal.SetID, goal.Level));
    }
}
