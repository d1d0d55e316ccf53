namespace RibbonRoom;

public partial class ItemController
{
    public ItemCountdownView? CountdownView => FindViewPart<ItemCountdownView>();
    public ItemSpeechBubbleView? SpeechBubbleView => FindViewPart<ItemSpeechBubbleView>();
    public ItemCheckMarkView? CheckMarkView => FindViewPart<ItemCheckMarkView>();
    public ItemProgressBarView? ProgressBarView => FindViewPart<ItemProgressBarView>();
    public ItemProgressTextView? ProgressTextView => FindViewPart<ItemProgressTextView>();
    public ItemSpawnerEnergyView? SpawnerEnergyView => FindViewPart<ItemSpawnerEnergyView>();
    public ItemUnopenedChestMarkView? UnopenedChestMarkView => FindViewPart<ItemUnopenedChestMarkView>();
    public ItemOpenedChestRaysView? OpenedChestRaysView => FindViewPart<ItemOpenedChestRaysView>();

    public ItemBubbleView ShowBubble() => AttachViewPart<ItemBubbleView>(Node);

    public ItemSpeechBubbleView ShowSpeechBubble() => AttachViewPart<ItemSpeechBubbleView>(Node);

    public ItemProgressBarView ShowProgressBar() => AttachViewPart<ItemProgressBarView>(Node);

    public ItemProgressTextView ShowProgressText() => AttachViewPart<ItemProgressTextView>(IconNode);

    public ItemSpawnerEnergyView ShowSpawnerEnergy() => AttachViewPart<ItemSpawnerEnergyView>(SpawnerIndicatorsParent);

    public ItemCheckMarkView ShowCheckMark() => AttachViewPart<ItemCheckMarkView>(Node);

    public ItemOpenedChestRaysView ShowOpenedChestRays() => AttachViewPart<ItemOpenedChestRaysView>(IconNode);

    public ItemOpenedChestImageView ShowOpenedChestImage() => AttachViewPart<ItemOpenedChestImageView>(IconNode);

    public ItemUnopenedChestMarkView ShowUnopenedChestMark() => AttachViewPart<ItemUnopenedChestMarkView>(SpawnerIndicatorsParent);

    public ItemCountdownView ShowCountdown() => AttachViewPart<ItemCountdownView>(Node);

    public void HideBubble() => DetachViewPart<ItemBubbleView>();

    public void HideSpeechBubble() => DetachViewPart<ItemSpeechBubbleView>();

    public void HideProgressBar() => DetachViewPart<ItemProgressBarView>();

    public void HideSpawnerEnergy() => DetachViewPart<ItemSpawnerEnergyView>();

    public void HideCheckMark() => DetachViewPart<ItemCheckMarkView>();

    public void HideOpenedChestImage() => DetachViewPart<ItemOpenedChestImageView>();

    public void HideUnopenedChestMark() => DetachViewPart<ItemUnopenedChestMarkView>();

    public void HideCountdown() => DetachViewPart<ItemCountdownView>();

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

    public void ShowAsOpenedChest()
    {
        if (Data is ChestBoardItem { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        ShowOpenedChestRays();
        Board.SpawnerControl.RegisterSpawner(this);
    }

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e)
    {
        if (IsOnBoard && !e.IsInteractive)
            ItemEffectsController.HideSpawnerParticle();
    }
}
