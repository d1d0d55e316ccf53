namespace RibbonRoom;

public partial class ItemController
{
    public ItemCountdownView? CountdownView => FindPartView<ItemCountdownView>();
    public ItemDialogueView? DialogueView => FindPartView<ItemDialogueView>();
    public ItemCheckMarkView? CheckMarkView => FindPartView<ItemCheckMarkView>();
    public ItemProgressBarView? ProgressBarView => FindPartView<ItemProgressBarView>();
    public ItemProgressTextView? ProgressTextView => FindPartView<ItemProgressTextView>();
    public ItemSpawnerEnergyView? SpawnerEnergyView => FindPartView<ItemSpawnerEnergyView>();
    public ItemUnopenedChestView? UnopenedChestView => FindPartView<ItemUnopenedChestView>();
    public ItemOpenChestRaysView? OpenChestRaysView => FindPartView<ItemOpenChestRaysView>();

    public ItemBubbleView ShowBubble() => AttachPartView<ItemBubbleView>(Node);

    public ItemDialogueView ShowDialogue() => AttachPartView<ItemDialogueView>(Node);

    public ItemProgressBarView ShowProgressBar() => AttachPartView<ItemProgressBarView>(Node);

    public ItemProgressTextView ShowProgressText() => AttachPartView<ItemProgressTextView>(IconNode);

    public ItemSpawnerEnergyView ShowSpawnerEnergy() => AttachPartView<ItemSpawnerEnergyView>(SpawnerMarksParent);

    public ItemCheckMarkView ShowCheckMark() => AttachPartView<ItemCheckMarkView>(Node);

    public ItemOpenChestRaysView ShowOpenChestRays() => AttachPartView<ItemOpenChestRaysView>(IconNode);

    public ItemOpenChestImageView ShowOpenChestImage() => AttachPartView<ItemOpenChestImageView>(IconNode);

    public ItemUnopenedChestView ShowUnopenedChestMark() => AttachPartView<ItemUnopenedChestView>(SpawnerMarksParent);

    public ItemCountdownView ShowCountdown() => AttachPartView<ItemCountdownView>(Node);

    public void HideBubble() => DetachPartView<ItemBubbleView>();

    public void HideDialogue() => DetachPartView<ItemDialogueView>();

    public void HideProgressBar() => DetachPartView<ItemProgressBarView>();

    public void HideSpawnerEnergy() => DetachPartView<ItemSpawnerEnergyView>();

    public void HideCheckMark() => DetachPartView<ItemCheckMarkView>();

    public void HideOpenChestImage() => DetachPartView<ItemOpenChestImageView>();

    public void HideUnopenedChestMark() => DetachPartView<ItemUnopenedChestView>();

    public void HideCountdown() => DetachPartView<ItemCountdownView>();

    public Node? FindDialogueNode() => DialogueView?.Node;

    public void MarkAsUnopenedChest() => ShowUnopenedChestMark();

    public void SetProgress(int amount) => ProgressBarView?.AnimateToAmount(amount);

    public override void SetSpawnerEnergyParticleShown(bool isShown) => SpawnerEnergyView?.SetEnergyParticleShown(isShown);

    public void UpdateProgressBar(bool isActive, int maxProgress, int currentProgress)
    {
        if (isActive)
            ShowProgressBar().SetMaxAndCurrentAmount(maxProgress, currentProgress);
        else
            HideProgressBar();
    }

    /// <summary>Shows which item a progressive item wants next.</summary>
    public void ShowWantedItem()
    {
        if (ItemRuntimeData.CurrentGoal is not { } goal)
            return;
        if (Board.BoardData.GetExactItemData(goal.SetID, goal.Level) is { } wanted)
            ShowDialogue().SetWantedItem(wanted);
    }

    /// <summary>Shows the particles, the energy mark or the countdown of a spawner, depending on its state.</summary>
    public void UpdateSpawnerMarks()
    {
        if (!IsSpawner() || Entity.IsInJellyBubbleOrBox())
        {
            ItemParticleController.HideSpawnerParticle();
            HideSpawnerEnergy();
            CountdownView?.SetShown(false);
            return;
        }
        if (ItemRuntimeData.IsMergeHintPlaying)
            return;

        var hasCapacity = Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        var (isReady, showsEnergy, isCharging) = Data switch
        {
            BoardItemPerishableSpawner perishable => (isReady: true, showsEnergy: perishable.Config.UsesEnergy, isCharging: false),
            BoardItemChestSpawner => (
                isReady: Entity.ChestState == ChestState.CHARGED,
                showsEnergy: false,
                isCharging: Entity.ChestState == ChestState.CHARGING
            ),
            BoardItemAutoSpawner => (isReady: hasCapacity, showsEnergy: false, isCharging: !hasCapacity),
            _ => (isReady: hasCapacity, showsEnergy: hasCapacity, isCharging: !hasCapacity),
        };
        if (showsEnergy)
            ShowSpawnerEnergy();
        else
            HideSpawnerEnergy();
        ItemParticleController.SetSpawnerParticleActive(isReady);
        if (isCharging)
            ShowCountdown().SetShown(true);
        else
            CountdownView?.SetShown(false);
    }

    private void ShowAsOpenChest()
    {
        if (Data is BoardItemChestSpawner { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        ShowOpenChestRays();
        Board.RegisterSpawner(this);
    }
}
