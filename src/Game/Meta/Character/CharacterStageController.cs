namespace RibbonRoom.Meta;

/// <summary>The stage of a character. It builds her from the record and carries out her makeover tasks.</summary>
public sealed partial class CharacterStageController : BaseSubscriber
{
    public Node Character = null!;

    private MetaEntity _metaEntity = null!;
    private MetaData _metaData = null!;
    private bool _isInEditMode,
        _isHomeScreen,
        _isVisit;
    private string _metaTaskDoneTrigger = "";
    private int _charLevel;

    public CharacterItemController? CurrentCharacterItem { get; private set; }

    /// <summary>The coins of the task at hand have flown out of the counter, which must not lose them again when they are spent.</summary>
    public bool HasPriceLeftCounter { get; set; }

    public MetaCharacterData CharacterData => CurrentCharacterItem!.CharacterData;

    private Outfit RecordedOutfit => _metaData.GetOutfit(_metaEntity, _charLevel);
    private static MasterController Master => MasterController.Instance;

    public void Initialize(MetaEntity metaEntity, MetaData metaData, bool isInEditMode, bool isHomeScreen, bool visit) =>
        (_metaEntity, _metaData, _isInEditMode, _isHomeScreen, _isVisit) = (metaEntity, metaData, isInEditMode, isHomeScreen, visit);

    public void InitializeCharacter(int charLevel, Action? callback, bool visit)
    {
        _charLevel = charLevel;
        ArrangeEditUI(hide: _isHomeScreen, isInit: true);
        CurrentCharacterItem?.Node.Destroy();
        CurrentCharacterItem = null;
        if (_metaData.GetCharacterData(charLevel) is not { } data)
        {
            LogManager.LogWarning("No more characters!! Game Over!!");
            return;
        }

        CurrentCharacterItem = Views.Create<CharacterItemController>("CharacterItem", Character);
        CurrentCharacterItem.CharacterData = data;
        CurrentCharacterItem.UpdateCharUI(RecordedOutfit, withShadow: true);
        ArrangePosture(init: true);
        if (_isInEditMode)
            ArrangeEditScreen(charLevel, isClothes: true, isTabChange: false);
        if (!visit)
            EventBus<CanvasEvent.CharacterInitialized>.Raise(new());
        callback?.Invoke();
    }

    public bool IsHappy() => CurrentCharacterItem?.IsHappy() == true;

    public bool IsEditOrVisit() => _isVisit || _isInEditMode;

    public void SetMetaTaskDoneTrigger(string trigger) => _metaTaskDoneTrigger = trigger;

    public void SetToFinalSkin(MetaTaskItem metaTaskItem, bool withShadow)
    {
        UpdateCharUI(metaTaskItem, withShadow);
        CurrentCharacterItem!.UpdatePosture(metaTaskItem.Posture, init: true);
    }

    public void ArrangeCamera(HomeUIController.ScreenType screenType, MetaTaskItem? metaTaskItem, bool zoomIn, bool triggerInterstitial)
    {
        var item = CurrentCharacterItem!;
        var panel = screenType == HomeUIController.ScreenType.OPTION_SELECT ? MetaOptionPanel : null;
        var framing = (metaTaskItem ?? new()).GetCameraType(Master.GameConfig);
        var camera = SceneController.Instance!.CameraController;
        if (zoomIn)
        {
            camera.ZoomIn(framing, item.CharacterData, panel, () => StartTask(metaTaskItem));
            return;
        }

        var showsAd = triggerInterstitial && metaTaskItem != null;
        camera.ZoomOut(framing, panel, new(item.ChangedToHappy, metaTaskItem, IsEditOrVisit(), showsAd)).Forget();
        item.ChangedToHappy = false;
    }

    /// <summary>
    /// Records the task, grants its reward and spends its price in one step, so that they are saved together or not at all.
    /// A task that is recorded already costs and pays nothing.
    /// </summary>
    /// <param name="task">The task to settle.</param>
    /// <param name="option">-1 for a task without options.</param>
    public void Settle(MetaTaskItem task, int option)
    {
        if (!Purse.Holds(CollectableType.Coin, task.CoinAmount))
            return;
        if (_metaEntity.AddCompletedMetaTask(task, Math.Max(option, 0), isAdShown: false) is not { } record)
            return;
        Master.MasterAnimationController.MakeoverPrizes = MetaCharacterHandler.Pay(task).Prizes;
        Master.AvatarPortraitController.GetCharacterPortraitSpriteFromScreenShot(task.Level, isVisit: false);
        ReportMetaTaskDone(record, option);
        LogManager.Log($"Coin Decreased after meta task complete {task.TaskNo}");
        Purse.Spend(CollectableType.Coin, task.CoinAmount, task.GetTrigger(), hasLeftCounter: HasPriceLeftCounter);
        HasPriceLeftCounter = false;
        EventBus<MetaEvent.UpdateHomeButton>.Raise(new());
        MasterController.Instance.SaveDataToCloud(Live.Player!);
    }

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
        RememberRestingPlaces();
    }

    /// <summary>A task without options needs no more than her near.</summary>
    private void StartTask(MetaTaskItem? task)
    {
        if (_isHomeScreen && task is { MetaTaskItemData: not { IsOptionalTask: true } })
            CompleteTask(task, -1).Forget();
    }

    private async Task CompleteTask(MetaTaskItem task, int option)
    {
        using var hold = ScreenInput.Hold();
        Settle(task, option);
        var data = task.MetaTaskItemData ?? new();
        if (CurrentCharacterItem!.GetAnimation(data.Animation) is { } animation)
        {
            if (data.AnimationSkinRemovalTimeMs >= 0)
                _ = Tween.After(data.AnimationSkinRemovalTimeMs / 1000f, Change, Node);
            await animation.Play(CurrentCharacterItem, data.TaskImage);
        }
        else if (!data.IsOptionalTask || data.Animation != CharacterAnimationName.None)
        {
            LogManager.LogWarning("animation is none! Check scriptable!");
        }

        Change();
        ClearOptions();
        SceneController.Instance!.MetaContextService!.HomeUIController.LeaveTask(task);

        void Change()
        {
            UpdateCharUI(task, withShadow: true);
            ArrangePosture(init: false);
        }
    }

    private void UpdateCharUI(MetaTaskItem task, bool withShadow)
    {
        var data = task.MetaTaskItemData ?? new();
        CurrentCharacterItem!.UpdateCharUI(RecordedOutfit.With(data.AnimationSkinListAddition, data.AnimationSkinListRemoval), withShadow);
    }

    private void ArrangePosture(bool init)
    {
        if (_metaData.GetPosture(_metaEntity, _charLevel) is { } posture)
            CurrentCharacterItem!.UpdatePosture(posture, init);
    }
}
