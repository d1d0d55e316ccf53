/*
 * Answers taps on an item. OnTapped turns a tap into one of two events, depending on whether the
 * item is unlocked. OnItemClicked runs the common click response first and goes on to use the item
 * only if it was already selected, while a bubbled item gets highlighted buttons and perhaps a
 * warning instead.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public override void OnTapped(bool isUnlocked)
    {
        if (isUnlocked)
            EventBus<ItemClicked>.Raise(new(PointerInput));
        else
            EventBus<LockedItemClicked>.Raise(new(PointerInput));
    }

    public void OnItemClicked()
    {
        // Read before RespondToClick, which may change the selection: the tap that selects an item
        // must not use it as well.
        var wasSelectedBefore = IsSelected;
        Log.RunAndLogErrors(RespondToClick);
        if (!wasSelectedBefore)
            return;
        if (!Entity.IsBubbled)
        {
            new ItemUse(this, Board.CurrencyCollector, Board.ScreenParts).Start();
            return;
        }
        // An item in a bubble cannot be used. The info area has the buttons that remove the bubble.
        Log.RunAndLogErrors(() => Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons());
        if (SceneState == BoardSceneController.State.GAMEPLAY_ACTIVE)
            ShowWarning(BoardWarningType.BUBBLE);
    }

    public override bool OnLockedItemClicked()
    {
        var selects = base.OnLockedItemClicked();
        if (selects && IsSelected && Entity.IsJelly)
            Log.RunAndLogErrors(() => Board.ScreenParts.SelectedItemInfoController?.HighlightVisibleButtons());
        return selects;
    }

    protected override void RespondToClick()
    {
        base.RespondToClick();
        MachineProgress.ShowWantedItem();
    }
}
