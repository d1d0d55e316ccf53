namespace RibbonRoom;

public partial class ItemController
{
    public ItemCountdownView? CountdownView => FindPartView<ItemCountdownView>();
    public ItemSpeechBubbleView? SpeechBubbleView => FindPartView<ItemSpeechBubbleView>();
    public ItemCheckMarkView? CheckMarkView => FindPartView<ItemCheckMarkView>();
    public ItemProgressBarView? ProgressBarView => FindPartView<ItemProgressBarView>();
    public ItemProgressTextView? ProgressTextView => FindPartView<ItemProgressTextView>();
    public ItemSpawnerEnergyView? SpawnerEnergyView => FindPartView<ItemSpawnerEnergyView>();
    public UnopenedChestMarkView? UnopenedChestMarkView => FindPartView<UnopenedChestMarkView>();
    public OpenChestRaysView? OpenChestRaysView => FindPartView<OpenChestRaysView>();

    public ItemBubbleView ShowBubble() => AttachPartView<ItemBubbleView>(Node);

    public ItemSpeechBubbleView ShowSpeechBubble() => AttachPartView<ItemSpeechBubbleView>(Node);

    public ItemProgressBarView ShowProgressBar() => AttachPartView<ItemProgressBarView>(Node);

    public ItemProgressTextView ShowProgressText() => AttachPartView<ItemProgressTextView>(IconNode);

    public ItemSpawnerEnergyView ShowSpawnerEnergy() => AttachPartView<ItemSpawnerEnergyView>(SpawnerIndicatorsParent);

    public ItemCheckMarkView ShowCheckMark() => AttachPartView<ItemCheckMarkView>(Node);

    public OpenChestRaysView ShowOpenChestRays() => AttachPartView<OpenChestRaysView>(IconNode);

    public OpenChestImageView ShowOpenChestImage() => AttachPartView<OpenChestImageView>(IconNode);

    public UnopenedChestMarkView ShowUnopenedChestMark() => AttachPartView<UnopenedChestMarkView>(SpawnerIndicatorsParent);

    public ItemCountdownView ShowCountdown() => AttachPartView<ItemCountdownView>(Node);

    public void HideBubble() => DetachPartView<ItemBubbleView>();

    public void HideSpeechBubble() => DetachPartView<ItemSpeechBubbleView>();

    public void HideProgressBar() => DetachPartView<ItemProgressBarView>();

    public void HideSpawnerEnergy() => DetachPartView<ItemSpawnerEnergyView>();

    public void HideCheckMark() => DetachPartView<ItemCheckMarkView>();

    public void HideOpenChestImage() => DetachPartView<OpenChestImageView>();

    public void HideUnopenedChestMark() => DetachPartView<UnopenedChestMarkView>();

    public void HideCountdown() => DetachPartView<ItemCountdownView>();

    public Node? FindSpeechBubbleNode() => SpeechBubbleView?.Node;

    public void MarkAsUnopenedChest() => ShowUnopenedChestMark();

    public void AnimateProgressBar(int progress) => ProgressBarView?.AnimateToProgress(progress);

    public override void SetSpawnerEnergyParticleShown(bool isShown) => SpawnerEnergyView?.SetEnergyParticleShown(isShown);

    public void UpdateProgressBar(bool isShown, int maxProgress, int currentProgress)
    {
        if (isShown)
            ShowProgressBar().SetMaxAndCurrentProgress(maxProgress, currentProgress);
        else
            HideProgressBar();
    }

    /// <summary>Shows a speech bubble with the item that this machine wants next.</summary>
    public void ShowItemWantedByMachine()
    {
        if (ItemRuntimeData.ItemWantedByThisMachine is not { } goal)
            return;
        if (Board.BoardData.GetItemData(goal.SetID, goal.Level) is { } wanted)
            ShowSpeechBubble().SetWantedItem(wanted);
    }

    /// <summary>Shows the particles, the energy mark or the countdown of a spawner.</summary>
    public void UpdateSpawnerIndicators()
    {
        if (!IsSpawner() || Entity.IsInJellyOrBubbleOrBox())
        {
            ItemEffectsController.HideSpawnerParticle();
            HideSpawnerEnergy();
            CountdownView?.SetShown(false);
            return;
        }
        if (ItemRuntimeData.IsMergeHintPlaying)
            return;

        var (isReady, showsEnergy, isCharging) = GetShownSpawnerState();
        if (showsEnergy)
            ShowSpawnerEnergy();
        else
            HideSpawnerEnergy();
        ItemEffectsController.SetSpawnerParticleActive(isReady);
        if (isCharging)
            ShowCountdown().SetShown(true);
        else
            CountdownView?.SetShown(false);
    }

    private (bool IsReady, bool ShowsEnergy, bool IsCharging) GetShownSpawnerState()
    {
        var hasCapacity = Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        return Data switch
        {
            PerishableSpawnerBoardItem perishable => (IsReady: true, ShowsEnergy: perishable.Config.UsesEnergy, IsCharging: false),
            ChestBoardItem => (
                IsReady: Entity.ChestState == ChestState.CHARGED,
                ShowsEnergy: false,
                IsCharging: Entity.ChestState == ChestState.CHARGING
            ),
            AutoSpawnerBoardItem => (IsReady: hasCapacity, ShowsEnergy: false, IsCharging: !hasCapacity),
            _ => (IsReady: hasCapacity, ShowsEnergy: hasCapacity, IsCharging: !hasCapacity),
        };
    }

    private void ShowAsOpenChest()
    {
        if (Data is ChestBoardItem { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        ShowOpenChestRays();
        Board.RegisterSpawner(this);
    }

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e)
    {
        if (IsOnBoard && !e.IsInteractive)
            ItemEffectsController.HideSpawnerParticle();
    }
}
