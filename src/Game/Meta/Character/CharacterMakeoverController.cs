/*
 * Creates the character of a level, dresses her from the saved progress, moves the camera to her
 * tasks and back, and plays their animations. Initialize must come before all else, as it sets the
 * progress, data and level that the other methods read. It can be called again and then replaces
 * the character. At home, a task goes through ZoomInForTask, perhaps a choice of options, an
 * animation and ZoomOutAfterTask. A visit starts in edit mode with the clothes tab open.
 */
namespace RibbonRoom;

/// <summary>Shows a character on her stage, plays her makeover tasks, and lets the player choose between their options.</summary>
public sealed partial class CharacterMakeoverController : GameComponent
{
    public Node CharacterParent = null!;

    private MetaEntity _savedMakeoverProgress = null!;
    private MakeoverData _makeoverData = null!;
    private bool _isEditing,
        _isVisitingCharacter;
    private int _characterLevel;

    /// <summary>
    /// Null before Initialize and after it has returned false. CharacterVisuals can be read only
    /// while this is set.
    /// </summary>
    public AnimatedCharacterController? AnimatedCharacter { get; private set; }

    public CharacterVisuals CharacterVisuals => AnimatedCharacter!.CharacterVisuals;

    /// <summary>
    /// Worked out from the saved progress at each read, so it includes a task or option as soon as
    /// that is saved.
    /// </summary>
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
        // Set directly, as SetEditMode would open the clothes tab before the new character exists.
        // A later SetEditMode(true) during a visit therefore changes nothing.
        _isEditing = startsInEditMode;
        // Complete ends the slide at once, so the edit screen doesn't move at the start and clicks
        // aren't held back by it.
        SetEditUIVisible(isVisible: isVisitingCharacter).Complete();
        AnimatedCharacter?.Node.Destroy();
        // Stays null if the level has no character, which makes IsCharacterHappy false and
        // SetEditMode do nothing.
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
        // The visuals must be set first, as both the outfit's skins and the posture's clip are
        // looked up with them.
        AnimatedCharacter.CharacterVisuals = visuals;
        AnimatedCharacter.ShowOutfit(SavedOutfit, hasShadow: true);
        // Being immediate, this doesn't count as becoming happy, so a character who was happy
        // before isn't reported as newly happy.
        UpdatePosture(isImmediate: true);
    }

    public bool IsCharacterHappy() => AnimatedCharacter?.IsHappy() == true;

    /// <summary>
    /// Takes the posture from the task itself, not from the saved progress as UpdatePosture does,
    /// and sets it without a blend.
    /// </summary>
    public void ShowOutfitAndPostureAfterTask(MakeoverTask task, bool hasShadow)
    {
        ShowOutfitAfterTask(task, hasShadow);
        AnimatedCharacter!.SetPosture(task.Posture, isImmediate: true);
    }

    public Task ZoomInForTask(MakeoverTask task)
    {
        if (!task.HasOptions())
            OptionPanel.SetActive(false);
        return BoardSceneController.Instance!.CameraController.ZoomIn(GetCameraSettings(task), FindOptionPanelForTask(task));
    }

    /// <returns>True if the task has made the character happy.</returns>
    public async Task<bool> ZoomOutAfterTask(MakeoverTask task)
    {
        // Read and cleared before the wait, so that each change to happy is reported once and one
        // that happens during the zoom is kept for the next call.
        var hasBecomeHappy = AnimatedCharacter!.HasBecomeHappyWithLastTask;
        AnimatedCharacter.HasBecomeHappyWithLastTask = false;
        await BoardSceneController.Instance!.CameraController.ZoomOut(GetCameraSettings(task), FindOptionPanelForTask(task));
        EventBus<HomeScreenEvents.MakeoverZoomOutFinished>.Raise(new(hasBecomeHappy));
        return hasBecomeHappy;
    }

    /// <summary>Plays the animation of a task that is already saved, and shows its result.</summary>
    public async Task PlayTaskAnimation(MakeoverTask task)
    {
        try
        {
            // ShowResult can run twice: during the animation, after the task's delay, and again at
            // the end. The second run covers tasks without an animation or with a negative delay.
            // Repeating it does no harm, as SetPosture ignores a posture that is already set.
            await PlayTaskAnimation(task.Visuals ?? new(), showResultDuringAnimation: ShowResult);
            ShowResult();
        }
        finally
        {
            // Also runs if the animation throws, so the option buttons and the choosing pose don't
            // stay behind.
            CloseTaskOptions();
        }

        void ShowResult()
        {
            ShowOutfitAfterTask(task, hasShadow: true);
            UpdatePosture();
        }
    }

    /// <summary>
    /// Returns at once if the character has no animation of that name. This is expected only for a
    /// task with options whose name is None, and is logged otherwise.
    /// </summary>
    private async Task PlayTaskAnimation(MakeoverTaskVisuals visuals, Action showResultDuringAnimation)
    {
        if (AnimatedCharacter!.FindTaskAnimation(visuals.TaskAnimationName) is not { } animation)
        {
            var needsNoAnimation = visuals.HasOptions && visuals.TaskAnimationName == MakeoverTaskAnimationName.None;
            if (!needsNoAnimation)
                LogManager.LogWarning("animation is none! Check scriptable!");
            return;
        }

        // A delay of 500 changes the skins after 0.5 seconds, while the animation plays. 0 still
        // counts as a delay, and a negative number leaves the change to the end.
        if (visuals.SkinChangeDelayMs >= 0)
            _ = Tween.CallAfter(visuals.SkinChangeDelayMs / 1000f, showResultDuringAnimation, Node);
        await animation.Play(AnimatedCharacter, visuals.TaskImage);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        CharacterParent.SetScale(GameRoot.GameConfig.MetaCharacterScale);
        // Has to happen here, before Initialize slides the nodes for the first time.
        CacheEditUIPositions();
    }

    private Node? FindOptionPanelForTask(MakeoverTask task) => task.HasOptions() ? OptionPanel : null;

    private static CameraController.MakeoverCameraSettings GetCameraSettings(MakeoverTask task)
    {
        // Any other camera name, or none, falls back to "Clothes".
        var name = task.Camera is "Makeup" or "Face" ? task.Camera : "Clothes";
        return GameRoot.GameConfig.CameraTypes.Find(type => type.Name == name);
    }

    private void ShowOutfitAfterTask(MakeoverTask task, bool hasShadow)
    {
        // A task without visuals adds and removes what an empty MakeoverTaskVisuals holds, on top
        // of the saved outfit.
        var data = task.Visuals ?? new();
        AnimatedCharacter!.ShowOutfit(SavedOutfit.WithSkinChanges(data.AddedSkins, data.RemovedSkins), hasShadow);
    }

    private void UpdatePosture(bool isImmediate = false)
    {
        // If the progress gives no posture, the character keeps her present one.
        if (_makeoverData.FindPosture(_savedMakeoverProgress, _characterLevel) is { } posture)
            AnimatedCharacter!.SetPosture(posture, isImmediate);
    }
}
