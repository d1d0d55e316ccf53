namespace RibbonRoom;

/// <summary>Shows a character on her stage, and lets the player complete her makeover tasks.</summary>
public sealed partial class CharacterMakeoverController : GameComponent
{
    public Node CharacterParent = null!;

    private MetaEntity _metaEntity = null!;
    private MakeoverData _makeoverData = null!;
    private bool _isEditing,
        _isVisitingCharacter;
    private string _paymentScreenForReports = "";
    private int _characterLevel;

    public AnimatedCharacterController? AnimatedCharacter { get; private set; }

    /// <summary>True if the price of the current task has already flown out of the coin counter, which must not decrease again.</summary>
    public bool IsPriceDeductedFromCoinCounter { get; set; }

    public CharacterVisuals CharacterVisuals => AnimatedCharacter!.CharacterVisuals;

    private Outfit SavedOutfit => _makeoverData.GetOutfit(_metaEntity, _characterLevel);
    private static GameRoot GameRoot => GameRoot.Instance;

    /// <param name="isVisitingCharacter">
    /// True for a visit, in which finished tasks can be changed. False at home, where the makeover takes place.
    /// </param>
    /// <returns>True if the character exists.</returns>
    public bool Initialize(MetaEntity metaEntity, MakeoverData makeoverData, int characterLevel, bool isVisitingCharacter)
    {
        _metaEntity = metaEntity;
        _makeoverData = makeoverData;
        _characterLevel = characterLevel;
        _isVisitingCharacter = isVisitingCharacter;
        var startsInEditMode = isVisitingCharacter;
        _isEditing = startsInEditMode;
        SetEditUIVisible(isVisible: isVisitingCharacter).Complete();
        AnimatedCharacter?.Node.Destroy();
        AnimatedCharacter = null;
        if (_makeoverData.FindCharacterVisuals(characterLevel) is not { } data)
        {
            LogManager.LogWarning("No more characters!! Game Over!!");
            return false;
        }

        CreateAnimatedCharacter(data);
        if (isVisitingCharacter)
            OpenClothesTab();
        else
            EventBus<ScreenEvents.HomeCharacterInitialized>.Raise(new());
        return true;
    }

    private void CreateAnimatedCharacter(CharacterVisuals visuals)
    {
        AnimatedCharacter = ViewFactory.Create<AnimatedCharacterController>("CharacterItem", CharacterParent);
        AnimatedCharacter.CharacterVisuals = visuals;
        AnimatedCharacter.ShowOutfit(SavedOutfit, hasShadow: true);
        UpdatePosture(isImmediate: true);
    }

    public bool IsCharacterHappy() => AnimatedCharacter?.IsHappy() == true;

    public bool IsEditingOrVisitingCharacter() => _isVisitingCharacter || _isEditing;

    public void SetPaymentScreenForReports(string screenName) => _paymentScreenForReports = screenName;

    public void ShowOutfitAndPostureAfterTask(MakeoverTask task, bool hasShadow)
    {
        ShowOutfitAfterTask(task, hasShadow);
        AnimatedCharacter!.SetPosture(task.Posture, isImmediate: true);
    }

    public void ZoomInForTask(MakeoverTask task) =>
        BoardSceneController.Instance!.CameraController.ZoomIn(GetCameraSettings(task), FindOptionPanelForTask(task), () =>
            CompleteTaskIfItHasNoOptions(task)
        );

    public void ZoomOutAfterTask(MakeoverTask task, bool showsAdAfterwards = false)
    {
        var zoomOutEvent = new HomeScreenEvents.MakeoverZoomOutFinished(
            AnimatedCharacter!.HasBecomeHappyWithLastTask,
            IsEditingOrVisitingCharacter(),
            showsAdAfterwards
        );
        BoardSceneController
            .Instance!.CameraController.ZoomOut(GetCameraSettings(task), FindOptionPanelForTask(task), zoomOutEvent)
            .FireAndForget();
        AnimatedCharacter.HasBecomeHappyWithLastTask = false;
    }

    /// <summary>
    /// Saves the task, grants its reward and spends its price in one save. Does nothing if the task is already completed.
    /// </summary>
    /// <param name="optionIndex">-1 for a task without options.</param>
    public void CompleteAndPayForTask(MakeoverTask task, int optionIndex)
    {
        if (!Wallet.CanAfford(CollectableType.Coin, task.CoinAmount))
            return;
        var savedOptionIndex = optionIndex == NoSelectedOptionIndex ? 0 : optionIndex;
        var completedTask = _metaEntity.TryAddCompletedTask(task, savedOptionIndex);
        if (completedTask == null)
            return;
        GameRoot.RewardFlights.PendingMakeoverRewards = MakeoverRewardHandler.GrantTaskRewards(task).Rewards;
        GameRoot.AvatarPortraitController.RenderPortraitAgain(task.Level, isVisitingCharacter: false);
        ReportTaskCompleted(completedTask, optionIndex);
        PayForTask(task);
        CurrentGame.HomeUI?.MakeoverButton.UpdateUI();
        GameRoot.Instance.StartSaveUpload(CurrentGame.Player!);
    }

    private void PayForTask(MakeoverTask task)
    {
        LogManager.Log($"Coin Decreased after meta task complete {task.TaskNo}");
        Wallet.TrySpend(
            CollectableType.Coin,
            task.CoinAmount,
            task.GetReportedPaymentAndRewardReason(),
            isCounterAlreadyUpdated: IsPriceDeductedFromCoinCounter
        );
        IsPriceDeductedFromCoinCounter = false;
    }

    public void ReportTaskCompleted(CompletedMakeoverTaskEntity completedTask, int selectedOptionIndex)
    {
        var selection = selectedOptionIndex switch
        {
            0 => "A",
            1 => "B",
            2 => "C",
            _ => "",
        };
        EventBus<AnalyticsEvents.MakeoverTaskCompleted>.Raise(
            new(EventIndex: 0, _metaEntity.MetaLevel, completedTask.TaskNo, selection, IsAdShown: false, _paymentScreenForReports)
        );
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        CharacterParent.SetScale(GameRoot.GameConfig.MetaCharacterScale);
        CacheEditUIPositions();
    }

    private Node? FindOptionPanelForTask(MakeoverTask task) => task.HasOptions() ? OptionPanel : null;

    private static CameraController.MakeoverCameraSettings GetCameraSettings(MakeoverTask task) =>
        task.GetCameraSettings(GameRoot.GameConfig);

    /// <summary>A task without options is completed as soon as the camera has zoomed in.</summary>
    private void CompleteTaskIfItHasNoOptions(MakeoverTask task)
    {
        if (!_isVisitingCharacter && !task.HasOptions())
            CompleteTask(task, -1).FireAndForget();
    }

    private async Task CompleteTask(MakeoverTask task, int optionIndex)
    {
        using var inputBlock = InputBlocker.Block();
        CompleteAndPayForTask(task, optionIndex);
        await PlayTaskAnimation(task.Visuals ?? new(), showResultDuringAnimation: ShowResult);
        ShowResult();
        CloseTaskOptions();
        BoardSceneController.Instance!.HomeScreenService!.HomeUIController.EndMakeoverTask(task);

        void ShowResult()
        {
            ShowOutfitAfterTask(task, hasShadow: true);
            UpdatePosture();
        }
    }

    private async Task PlayTaskAnimation(MakeoverTaskVisuals visuals, Action showResultDuringAnimation)
    {
        if (AnimatedCharacter!.FindTaskAnimation(visuals.TaskAnimationName) is not { } animation)
        {
            var needsNoAnimation = visuals.HasOptions && visuals.TaskAnimationName == MakeoverTaskAnimationName.None;
            if (!needsNoAnimation)
                LogManager.LogWarning("animation is none! Check scriptable!");
            return;
        }

        if (visuals.SkinChangeDelayMs >= 0)
            _ = Tween.CallAfter(visuals.SkinChangeDelayMs / 1000f, showResultDuringAnimation, Node);
        await animation.Play(AnimatedCharacter, visuals.TaskImage);
    }

    private void ShowOutfitAfterTask(MakeoverTask task, bool hasShadow)
    {
        var data = task.Visuals ?? new();
        AnimatedCharacter!.ShowOutfit(SavedOutfit.WithSkinChanges(data.AddedSkins, data.RemovedSkins), hasShadow);
    }

    private void UpdatePosture(bool isImmediate = false)
    {
        if (_makeoverData.FindPosture(_metaEntity, _characterLevel) is { } posture)
            AnimatedCharacter!.SetPosture(posture, isImmediate);
    }
}
