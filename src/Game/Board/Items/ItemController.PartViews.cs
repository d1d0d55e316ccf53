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

    public void UpdateSpawnerIndicators() => SpawnerIndicators.Update(this);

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
