/*
 * Shows the charge of an item as a bar or a text, depending on its kind. Show sets up the views
 * and the runtime data, and UpdateCharge later changes the views that exist. ShowWantedItem relies
 * on the goal that ShowMachine stores, so Show has to run before it.
 */
namespace RibbonRoom;

/// <summary>Shows how far a machine is charged, and which item it wants next.</summary>
public sealed class MachineProgress(ItemRuntimeData item, ItemViewParts parts, BoardData boardData)
{
    private ItemEntity Entity => item.ItemEntity;

    /// <summary>Does nothing if the item cannot be charged.</summary>
    public void Show()
    {
        // The first matching kind wins. A perishable spawner with a ChargeSetID of 0 cannot be
        // charged and is not shown as a charged spawner.
        if (item.BoardItemData is MachineBoardItem machine)
            ShowMachine(machine);
        else if (item.BoardItemData is PerishableSpawnerBoardItem { ChargeSetID: not 0 } spawner)
            ShowChargedSpawner(spawner);
        else if (item.BoardItemData is ChargeableBoardItem chargeable)
            ShowChargeableItem(chargeable);
    }

    private void ShowMachine(MachineBoardItem machine)
    {
        item.ItemWantedByThisMachine = machine.GetGoalOfMachineTask(Entity.CurrentTaskIndex);
        item.HasProgressBar = true;
        // A missing set counts as one level, which gives a maximum of 0. With 5 levels and an item
        // of level 3, the bar shows 2 of 4.
        var levelCount = boardData.GetItemSet(Entity.SetID)?.Items.Count ?? 1;
        UpdateProgressBar(isShown: !Entity.IsBoxed, maxProgress: levelCount - 1, currentProgress: Entity.Level - 1);
    }

    private void ShowChargedSpawner(PerishableSpawnerBoardItem spawner)
    {
        // Set even if the bar itself stays hidden, for example while the item is in a box.
        item.HasProgressBar = true;
        // The cast drops the fraction, so a capacity of 7.9 is shown as 7.
        UpdateProgressBar(!Entity.IsBoxed && spawner.HasProgressBar, spawner.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (!Entity.IsBoxed && spawner.Config.HasProgressText)
            parts
                .ShowOnIcon<ItemProgressTextView>()
                .SetProgressText(spawner.ChargeCountToCovertPerishable, spawner.ChargeCountToCovertPerishable);
    }

    private void ShowChargeableItem(ChargeableBoardItem chargeable)
    {
        if (chargeable.HasProgressText && !Entity.IsBoxed)
            parts.ShowOnIcon<ItemProgressTextView>().SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }

    /// <summary>
    /// Uses Find instead of Show, so a bar or text that is hidden or was never created is not
    /// brought up by a new charge. The bar moves to its new value with an animation, while the text
    /// changes at once.
    /// </summary>
    public void UpdateCharge()
    {
        if (item.BoardItemData is PerishableSpawnerBoardItem)
            parts.Find<ItemProgressBarView>()?.AnimateToProgress((int)Entity.CurrentCapacity);
        else if (item.BoardItemData is ChargeableBoardItem chargeable)
            parts.Find<ItemProgressTextView>()?.SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
    }

    /// <summary>Shows a speech bubble with the item that this machine wants next.</summary>
    public void ShowWantedItem()
    {
        // Null for items that are not machines, and also for a machine without a goal for its
        // current task index.
        if (item.ItemWantedByThisMachine is not { } goal)
            return;
        // If the board data does not know the wanted item, no speech bubble appears.
        if (boardData.GetItemData(goal.SetID, goal.Level) is { } wanted)
            parts.Show<ItemSpeechBubbleView>().SetWantedItem(wanted);
    }

    /// <summary>
    /// Hides the bar explicitly when it is not wanted, so that one shown earlier does not stay on
    /// the item.
    /// </summary>
    private void UpdateProgressBar(bool isShown, int maxProgress, int currentProgress)
    {
        if (isShown)
            parts.Show<ItemProgressBarView>().SetMaxAndCurrentProgress(maxProgress, currentProgress);
        else
            parts.Hide<ItemProgressBarView>();
    }
}
