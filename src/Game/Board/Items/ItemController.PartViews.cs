/*
 * Switches an item's part views on and off to match its data: the progress bar, the speech bubble,
 * the spawner indicators and the look of an opened chest.
 */
namespace RibbonRoom;

public partial class ItemController
{
    public void UpdateProgressBar(bool isShown, int maxProgress, int currentProgress)
    {
        if (isShown)
            Parts.Show<ItemProgressBarView>().SetMaxAndCurrentProgress(maxProgress, currentProgress);
        else
            Parts.Hide<ItemProgressBarView>();
    }

    /// <summary>Shows a speech bubble with the item that this machine wants next.</summary>
    public void ShowItemWantedByMachine()
    {
        if (ItemRuntimeData.ItemWantedByThisMachine is not { } goal)
            return;
        // Without item data for the goal, no bubble is shown and the views stay as they were.
        if (Board.BoardData.GetItemData(goal.SetID, goal.Level) is { } wanted)
            Parts.Show<ItemSpeechBubbleView>().SetWantedItem(wanted);
    }

    public void UpdateSpawnerIndicators() => SpawnerIndicators.Update(this);

    public void ShowAsOpenedChest()
    {
        // Such a chest keeps its icon, gets no rays and is not registered as a spawner here.
        if (Data is ChestBoardItem { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        Parts.Show<ItemOpenedChestRaysView>(IconNode);
        Board.SpawnerControl.RegisterSpawner(this);
    }

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e)
    {
        // Acts only when interactivity ends; its return brings no particle back here.
        if (IsOnBoard && !e.IsInteractive)
            ItemEffectsController.HideSpawnerParticle();
    }
}
