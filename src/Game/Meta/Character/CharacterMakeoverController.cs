namespace RibbonRoom;

/// <summary>Shows a character on her stage, and lets the player complete her makeover tasks.</summary>
public sealed partial class CharacterMakeoverController : GameComponent
{
    public Node CharacterParent = null!;

    private MetaEntity _savedMakeoverProgress = null!;
    private MakeoverData _makeoverData = null!;
    private bool _isEditing,
        _isVisitingCharacter;
    private string _paymentScreenForAnalytics = "";
    private int _characterLevel;

    public AnimatedCharacterController? AnimatedCharacter { get; private set; }

    /// <summary>
    /// True if the coin counter has already been reduced by the price of the current task, so that it must not decrease again.
    /// </summary>
    public bool IsPriceDeductedFromCoinCounter { get; set; }

    public CharacterVisuals CharacterVisuals => AnimatedCharacter!.CharacterVisuals;

    private Outfit SavedOutfit => _makeoverData.GetOutfit(_savedMakeoverProgress, _characterLevel);
    private static GameRoot GameRoot => GameRoot.Instance;

    /// <param name="isVisitingCharacter">
    /// True for a visit, in which finished tasks can be changed. False at home, where the makeover takes place.
    /// </param>
    /// <returns>True if the character exists.</returns>
    public bool Initialize(MetaEntity savedMakeoverProgress, MakeoverData makeoverData, int characterLevel, bool isVisitingCharacter)
    {
        _savedMakeoverProgress = savedMakeoverProgress;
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

    public void SetPaymentScreenForAnalytics(string screenName) => _paymentScreenForAnalytics = screenName;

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

    protected override void OnCreate()
    {
        base.OnCreate();
        CharacterParent.SetScale(GameRoot.GameConfig.MetaCharacterScale);
        CacheEditUIPositions();
    }

    private Node? FindOptionPanelForTask(MakeoverTask task) => task.HasOptions() ? OptionPanel : null;

    private static CameraController.MakeoverCameraSettings GetCameraSettings(MakeoverTask task)
    {
        var name = task.Camera is "Makeup" or "Face" ? task.Camera : "Clothes";
        return GameRoot.GameConfig.CameraTypes.Find(type => type.Name == name);
    }

    private void ShowOutfitAfterTask(MakeoverTask task, bool hasShadow)
    {
        var data = task.Visuals ?? new();
        AnimatedCharacter!.ShowOutfit(SavedOutfit.WithSkinChanges(data.AddedSkins, data.RemovedSkins), hasShadow);
    }

    private void UpdatePosture(bool isImmediate = false)
    {
        if (_makeoverData.FindPosture(_savedMakeoverProgress, _characterLevel) is { } posture)
            AnimatedCharacter!.SetPosture(posture, isImmediate);
    }
}
