namespace VevazAzovaz.Board;

public partial class ItemController
{
    private static readonly (string Step, float Factor)[] PressScales =
    [
        ("scale_0", 0.81f),
        ("scale_1", 1.13f),
        ("scale_2", 0.92f),
        ("scale_3", 1f),
    ];

    public AnimationLoop ClickLoop = null!;

    /// <summary>A second tap is a tap on the selected item, however long after the first.</summary>
    private bool IsSelected => Board.SelectedPosition?.Item == this;

    public void ProcessItemClick()
    {
        var data = ItemRuntimeData;
        CommonClickArrangement();
        if (!IsSelected)
            return;
        ProcessDoubleClick();
        if (Holds(data) && Entity.IsBubbled && GameState == SceneController.State.GAMEPLAY_ACTIVE)
            ThrowWarning(WarningType.BUBBLE);
    }

    /// <summary>Returns whether the board should select the item.</summary>
    public bool ProcessNonMovableItemClick()
    {
        if (Movable.GetInteractionStatus == Movable.InteractionStatus.TUTORIAL_NONCLICKABLE)
            return false;
        if (Movable.GetInteractionStatus == Movable.InteractionStatus.NONCLICKABLE)
        {
            ThrowBoosterWarning();
            return false;
        }
        if (Entity.IsBoxed)
        {
            GetBox().PlayNonMovableItemAnimation();
            SoundHapticRaiser.Raise(SoundController.Sounds.GrassOpen);
            return false;
        }
        CommonClickArrangement();
        if (IsSelected && Entity.IsJelly)
            EventBus<BoardEvent.InfoAreaHighlight>.Raise(new(this));
        return true;
    }

    /// <summary>The squash with which the item answers a tap.</summary>
    public void StartClickLoop()
    {
        var data = ItemRuntimeData;
        if (data.SpawnLock)
            return;
        Board.DezovHintAnimationController.DezovHintResetForClick(this);
        Kill(ref data.SpawnerHintSequence, false);
        Kill(ref data.ClickSequence, false);
        ItemIcon.DoKillTransform();

        var (target, rest) = Entity.IsBubbled ? (Node, 1f) : (IconTransform, RestScale);
        var press = Tween.Sequence(Node);
        foreach (var (step, factor) in PressScales)
            press.Append(ClickLoop.GetAnimationItem<DoScale>(step)!.StartSingle(target, default, rest * factor));
        data.ClickDownLock = true;
        data.ClickSequence = press.OnKill(() => data.ClickDownLock = false);
        ItemControllerLock?.Wobble();
    }

    private void CommonClickArrangement()
    {
        EventBus<HapticEvent.PlayHaptic>.Raise(new(CustomHapticController.Haptics.ItemSelect));
        ItemRuntimeData.PreviousIndexForSellable = Entity.BoardIndex;
        if (CanClickAnimation())
            StartClickLoop();
        OpenProgressiveDialogue();
    }

    private void ProcessDoubleClick()
    {
        switch (Data)
        {
            case BoardItemEventCurrency:
                EventBus<RecurringEvent.CurrencyClicked>.Raise(new(this));
                return;
            case BoardItemCollectable collectable:
                EventBus<BoardEvent.CollectCollectable>.Raise(new(this, collectable));
                return;
            case BoardItemPickBox:
                PopupManager.ShowPickBoxSelectionPopup(this);
                return;
            case BoardItemDailyChallengePickBox:
                PopupManager.ShowDailyChallengePickChestConceptReward(this);
                return;
        }

        EventBus<BoardEvent.InfoAreaHighlight>.Raise(new(this));
        var free = Board.GetAvailableCellCoordinates(Entity.BoardIndex);
        switch (Data)
        {
            case BoardItemChargeable when ActiveTutorialStepConfig == null:
                ThrowDragWarning();
                break;
            case BoardItemAutoSpawner when free.Count == 0 || !ItemSetConfig.UseVariantItemDictionary:
                break;
            case BoardItemSpawnerData when Entity.SpawnerState == SpawnerState.NO_CAPACITY:
                ThrowWarning(WarningType.RECHARGING);
                TriggerEmptySpawnerStep();
                break;
            case BoardItemChestSpawner when free.Count == 0 && Entity.ChestState == ChestState.WAITING:
                EventBus<BoardEvent.LockedChestDoubleClick>.Raise(new());
                break;
            case BoardItemSpawnerData or BoardItemChestSpawner or BoardItemPerishableSpawner when free.Count == 0:
                CheckSpawnTutorialFinish();
                ThrowWarning(WarningType.BOARD_FULL);
                break;
            case BoardItemSpawnerData
            or BoardItemChestSpawner
            or BoardItemPerishableSpawner
            or BoardItemTaskSupportChest when free.Count > 0:
                Spawn(free[0]);
                break;
        }
    }

    private void Spawn(Coordinate target)
    {
        var cost = Board.EnergyMultiplierHandler.GetEnergyConsumeAmount(Entity.SetID, Board.IsEventBoard);
        var hasSpawned = Data switch
        {
            BoardItemSpawnerData spawner => ProcessSpawn(spawner, cost),
            BoardItemPerishableSpawner perishable => ProcessSpawn(perishable, cost),
            BoardItemChestSpawner chest => ProcessSpawn(chest, cost),
            _ => ProcessSupportChestSpawn(cost),
        };
        if (!hasSpawned)
        {
            CheckSpawnTutorialFinish();
            if (IsEnergyShort(cost, Board.IsEventBoard))
                PopupManager.ShowPreEnergyPopup();
            return;
        }

        var usedEnergy = ItemRuntimeData.SpawnerUsedEnergy;
        // The spawn may use the item up.
        var tap = new EnergyConsumeResult(this, usedEnergy, cost, Entity.ToItemInfo(), Entity.BoardIndex);
        var (features, isMainBoard) = (Board.Features, !Board.IsEventBoard);
        RaiseSpawn(target, usedEnergy ? cost : 0);
        if (isMainBoard)
            features.TellOfTap(tap);
    }

    private void RaiseSpawn(Coordinate target, int paid)
    {
        switch (Data)
        {
            case BoardItemSpawnerData spawner:
                EventBus<BoardEvent.SpawnerSpawn>.Raise(
                    new(this, spawner as BoardItemDefaultSpawner, spawner as BoardItemAutoSpawner, target, paid)
                );
                break;
            case BoardItemPerishableSpawner perishable:
                EventBus<BoardEvent.PerishableSpawnerSpawn>.Raise(new(this, perishable, target, paid));
                break;
            case BoardItemChestSpawner chest:
                EventBus<BoardEvent.ChestSpawnerSpawn>.Raise(new(this, chest, target, paid));
                break;
            case BoardItemTaskSupportChest chest:
                EventBus<BoardEvent.TaskSupportChestSpawnerSpawn>.Raise(new(this, chest, target, paid));
                break;
        }
    }

    private void ThrowDragWarning()
    {
        var options = WarningText.Options.DefaultValue;
        options.IsDynamicSizeDelta = true;
        Board.WarningTextFactory.ThrowWithOptions(Node.WorldPosition, Localizer.Instance.GetLocalizedWarningDrag(Entity.SetID), options);
    }

    private void ThrowBoosterWarning()
    {
        if (!ItemRuntimeData.IsBoosterPanelActive || ItemRuntimeData.BoosterData is not { } booster)
            return;
        var options = WarningText.Options.DefaultValue;
        var text = booster.GetWarningText();
        if (booster is BubbleBoosterData && Entity.IsSpecialTaskItem(Board.BoardData))
        {
            text = booster.GetWarningText(BubbleBoosterData.BubbleBoosterWarningSuffix);
            options.EnableWrapping = true;
            options.SizeDelta = options.SizeDelta with { X = 400 };
        }
        Board.WarningTextFactory.ThrowWithOptions(Node.WorldPosition, text, options);
    }
}
