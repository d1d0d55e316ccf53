/*
 * Initialize replaces the character on stage with the one of the given level and dresses her from
 * the record. At home, ZoomIn leads to StartTask, which completes a task without options by
 * itself, while a task with options waits for the player to apply one. Both ways meet in
 * CompleteTask, which settles the task, plays its animation, redraws her and leaves the task. Her
 * look and posture come from _metaEntity and _metaData, so a change must be recorded before she is
 * redrawn.
 */
namespace RibbonRoom;

/// <summary>The stage of a character. It builds her from the record and carries out her makeover tasks.</summary>
public sealed partial class CharacterStageController : BaseSubscriber
{
    public Node Character = null!;

    private MetaEntity _metaEntity = null!;
    private MetaData _metaData = null!;
    private bool _isInEditMode,
        _isVisit;
    private string _metaTaskDoneTrigger = "";
    private int _charLevel;

    public CharacterItemController? CurrentCharacterItem { get; private set; }

    /// <summary>The coins of the task at hand have flown out of the counter, which must not lose them again when they are spent.</summary>
    public bool HasPriceLeftCounter { get; set; }

    /// <summary>
    /// May be read only while there is a character, that is, after an Initialize that returned
    /// true.
    /// </summary>
    public MetaCharacterData CharacterData => CurrentCharacterItem!.CharacterData;

    /// <summary>
    /// Worked out from the record at each read, so it includes a choice that was recorded just
    /// before.
    /// </summary>
    private Outfit RecordedOutfit => _metaData.GetOutfit(_metaEntity, _charLevel);
    private static MasterController Master => MasterController.Instance;

    /// <param name="isVisit">On a visit her looks are for changing, at home for making.</param>
    /// <returns>Whether there is such a character.</returns>
    public bool Initialize(MetaEntity metaEntity, MetaData metaData, int charLevel, bool isVisit)
    {
        (_metaEntity, _metaData, _charLevel, _isInEditMode, _isVisit) = (metaEntity, metaData, charLevel, isVisit, isVisit);
        // Completed at once, so the edit UI starts from its end position and a slide left from an
        // earlier character is dropped.
        SlideEditUI(isShown: isVisit).Complete();
        CurrentCharacterItem?.Node.Destroy();
        // Cleared before the lookup, so when no character exists for the level, the property is
        // null and not a destroyed item.
        CurrentCharacterItem = null;
        if (_metaData.GetCharacterData(charLevel) is not { } data)
        {
            LogManager.LogWarning("No more characters!! Game Over!!");
            return false;
        }

        CurrentCharacterItem = Views.Create<CharacterItemController>("CharacterItem", Character);
        CurrentCharacterItem.CharacterData = data;
        CurrentCharacterItem.UpdateCharUI(RecordedOutfit, withShadow: true);
        ArrangePosture(atOnce: true);
        // A visit opens the edit screen directly, because _isInEditMode is already true and
        // ChangeToEditMode would return early.
        if (isVisit)
            OpenEditScreen();
        else
            EventBus<CanvasEvent.CharacterInitialized>.Raise(new());
        return true;
    }

    public bool IsHappy() => CurrentCharacterItem?.IsHappy() == true;

    public bool IsEditOrVisit() => _isVisit || _isInEditMode;

    public void SetMetaTaskDoneTrigger(string trigger) => _metaTaskDoneTrigger = trigger;

    /// <summary>
    /// Takes the posture from the task itself, whereas ArrangePosture asks the record for it.
    /// </summary>
    public void SetToFinalSkin(MetaTaskItem metaTaskItem, bool withShadow)
    {
        UpdateCharUI(metaTaskItem, withShadow);
        CurrentCharacterItem!.UpdatePosture(metaTaskItem.Posture, atOnce: true);
    }

    /// <summary>
    /// The options panel is passed along only for a task that has options. StartTask is handed over
    /// as a callback, so the camera controller decides when it runs.
    /// </summary>
    public void ZoomIn(MetaTaskItem task) =>
        SceneController.Instance!.CameraController.ZoomIn(FramingOf(task), PanelFor(task), () => StartTask(task));

    public void ZoomOut(MetaTaskItem task, bool showsAd = false)
    {
        // The event takes the flag before it is reset below, so one change to happy is reported by
        // one zoom-out only.
        var news = new MetaEvent.MetaZoomOutFinish(CurrentCharacterItem!.ChangedToHappy, task, IsEditOrVisit(), showsAd);
        SceneController.Instance!.CameraController.ZoomOut(FramingOf(task), PanelFor(task), news).Forget();
        CurrentCharacterItem.ChangedToHappy = false;
    }

    /// <summary>
    /// Records the task, grants its reward and spends its price in one step, so that they are saved together or not at all.
    /// A task that is recorded already costs and pays nothing.
    /// </summary>
    /// <param name="task">The task to settle.</param>
    /// <param name="option">-1 for a task without options.</param>
    public void Settle(MetaTaskItem task, int option)
    {
        // Checked before anything is recorded, as a task that cannot be paid for must leave the
        // record and the wallet as they are.
        if (!Wallet.Holds(CollectableType.Coin, task.CoinAmount))
            return;
        // A task without options comes in as -1 and is recorded as 0, while the report below still
        // gets the -1. A null result means there is nothing new to pay for.
        if (_metaEntity.AddCompletedMetaTask(task, Math.Max(option, 0)) is not { } record)
            return;
        Master.Flights.MakeoverPrizes = MetaCharacterHandler.Pay(task).Prizes;
        Master.AvatarPortraitController.GetCharacterPortraitSpriteFromScreenShot(task.Level, isVisit: false);
        ReportMetaTaskDone(record, option);
        LogManager.Log($"Coin Decreased after meta task complete {task.TaskNo}");
        Wallet.Spend(CollectableType.Coin, task.CoinAmount, task.GetTrigger(), hasLeftCounter: HasPriceLeftCounter);
        // The flag belongs to this one payment. Left set, it would make the next spending believe
        // its coins had already left the counter.
        HasPriceLeftCounter = false;
        CurrentGame.Home?.TaskButton.UpdateUI();
        MasterController.Instance.SaveDataToCloud(CurrentGame.Player!);
    }

    /// <summary>
    /// Option 0 is reported as A, 1 as B and 2 as C. Any other index, such as -1 for a task without
    /// options, gives an empty selection.
    /// </summary>
    public void ReportMetaTaskDone(MetaTaskItemEntity record, int selectedOptionIndex)
    {
        var selection = selectedOptionIndex switch
        {
            0 => "A",
            1 => "B",
            2 => "C",
            _ => "",
        };
        EventBus<ReportEvent.MetaTaskCompletion>.Raise(
            new(0, _metaEntity.MetaLevel, record.TaskNo, selection, IsAdShown: false, _metaTaskDoneTrigger)
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Character.SetScale(Master.GameConfig.MetaCharacterScale);
        // Has to come before the first Initialize, whose slide moves the nodes away from the
        // places remembered here.
        RememberRestingPlaces();
    }

    private Node? PanelFor(MetaTaskItem task) => task.HasOptions() ? MetaOptionPanel : null;

    private static CameraController.MetaCameraType FramingOf(MetaTaskItem task) => task.GetCameraType(Master.GameConfig);

    /// <summary>A task without options needs no more than her near.</summary>
    private void StartTask(MetaTaskItem task)
    {
        // On a visit nothing starts by itself, and a task with options waits for
        // ApplyOptionClicked.
        if (!_isVisit && !task.HasOptions())
            CompleteTask(task, -1).Forget();
    }

    private async Task CompleteTask(MetaTaskItem task, int option)
    {
        // Input is held until the method ends, even if it ends with an exception.
        using var hold = ScreenInput.Hold();
        // Settled before the animation, so the redraws below already find the choice in the
        // record.
        Settle(task, option);
        var data = task.MetaTaskItemData ?? new();
        if (CurrentCharacterItem!.GetAnimation(data.Animation) is { } animation)
        {
            // A negative time means no early change. A value of 1500 changes her look 1.5 seconds
            // into the animation, for instance while something covers her.
            if (data.AnimationSkinRemovalTimeMs >= 0)
                _ = Tween.After(data.AnimationSkinRemovalTimeMs / 1000f, Change, Node);
            await animation.Play(CurrentCharacterItem, data.TaskImage);
        }
        else if (!data.IsOptionalTask || data.Animation != CharacterAnimationName.None)
        {
            // Warned about only if the task is not optional or names an animation that the
            // character lacks. An optional task with None passes silently.
            LogManager.LogWarning("animation is none! Check scriptable!");
        }

        // Repeats the early change if there was one, which does no harm because both draw from the
        // same record.
        Change();
        ClearOptions();
        SceneController.Instance!.MetaContextService!.HomeUIController.LeaveTask(task);

        void Change()
        {
            UpdateCharUI(task, withShadow: true);
            ArrangePosture();
        }
    }

    private void UpdateCharUI(MetaTaskItem task, bool withShadow)
    {
        var data = task.MetaTaskItemData ?? new();
        // The additions and removals of the task are laid over the recorded outfit for this
        // drawing and are not written to the record.
        CurrentCharacterItem!.UpdateCharUI(RecordedOutfit.With(data.AnimationSkinListAddition, data.AnimationSkinListRemoval), withShadow);
    }

    private void ArrangePosture(bool atOnce = false)
    {
        // Without a posture for this level she keeps the one she has.
        if (_metaData.GetPosture(_metaEntity, _charLevel) is { } posture)
            CurrentCharacterItem!.UpdatePosture(posture, atOnce);
    }
}
