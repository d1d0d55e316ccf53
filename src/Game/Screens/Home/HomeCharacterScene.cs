/*
 * Reacts to board, makeover and unlock events by showing the character of the current level and
 * choosing her backdrop. ShowCharacter is the common path: it initializes
 * CharacterMakeoverController, then updates the backdrop and the edit icon. For a reveal,
 * MoveCharacterToRevealScene lifts her canvas to another sorting layer and
 * ReturnCharacterFromRevealScene puts it back, with the old layer held in _defaultCharacterLayer
 * between them. Edit mode hides the home UI while the controller is editing and shows it again
 * afterwards.
 */
namespace RibbonRoom;

/// <summary>Shows the current character in her room on the home screen. In a separate mode, the player changes her finished tasks.</summary>
public sealed class HomeCharacterScene
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<HomeScreenEvents.CurrentCharacterChanged>,
        IEventReceiver<HomeScreenEvents.MakeoverTaskCompleted>,
        IEventReceiver<HomeScreenEvents.UnlockCharacterClicked>
{
    private const float CharacterYInRevealScene = -110;
    private const int CharacterSortingOrderInRevealScene = 31;
    private const float NewCharacterEffectY = 2;

    public HomeUIController HomeUIController = null!;
    public CharacterMakeoverController CharacterMakeoverController = null!;
    public Node CharacterCanvas = null!;
    public Picture MakeoverStudioBackground = null!;
    public Figure CharacterRoom = null!;
    public ScreenFlash WhiteFlash = null!;
    public string NewCharacterEffectViewName = "Confetti";

    /// <summary>
    /// Null until the first reveal. It keeps the canvas's layer and order from before that reveal,
    /// and later reveals reuse it.
    /// </summary>
    private SortingLayerAndOrder? _defaultCharacterLayer;

    private static MetaEntity MakeoverProgress => CurrentGame.Player!.Meta;

    private static MakeoverData MakeoverData => CurrentGame.MainBoardData.MakeoverData;

    public void OnEvent(BoardEvents.BoardInitialized e) => ShowCharacterWhenContentIsReady().FireAndForget();

    public void OnEvent(HomeScreenEvents.CurrentCharacterChanged e)
    {
        ShowCharacter(e.NewCharacterLevel);
        // Downloads the content of the next character early, in case the player completes two makeovers in a row.
        GameRoot.Instance.CharacterContent.DownloadNextCharacter();
    }

    public void OnEvent(HomeScreenEvents.MakeoverTaskCompleted e) => UpdateEditCharacterIcon(MakeoverProgress.MetaLevel);

    public void OnEvent(HomeScreenEvents.UnlockCharacterClicked e)
    {
        // The progress changes and the waiting flag is cleared before the save is requested, so
        // that the save has both. The cloud upload starts only if the player has really moved on
        // to another character.
        var hasAdvanced = MakeoverData.TryAdvanceToNextCharacter(MakeoverProgress);
        MakeoverProgress.WaitingNewCharacter = false;
        PopupManager.Close<NewCharacterPopup>();
        EventRaiser.RequestPlayerDataSave();
        VisualEffects.Play(NewCharacterEffectViewName, Node.WorldPosition + new Vector2(0, NewCharacterEffectY));
        SoundEffects.Play(SoundController.Sounds.CardSuccess);
        HomeUIController.MakeoverButton.UpdateUI();
        if (hasAdvanced)
            GameRoot.Instance.CloudSaves.StartSaveUpload(CurrentGame.Player!);
    }

    public void OnEditCharacterClicked()
    {
        SoundEffects.PlaySoundOfButtonPress();
        CharacterMakeoverController.SetEditMode(true);
        HomeUIController.HideUI().FireAndForget();
    }

    public void OnCloseCharacterEditModeClicked()
    {
        SoundEffects.PlaySoundOfButtonPress();
        CharacterMakeoverController.SetEditMode(false);
        HomeUIController.ShowUI(HomeUIController.UISlideSeconds).FireAndForget();
    }

    /// <summary>If the character has left her room, shows her in the studio. The background changes during a white flash.</summary>
    public Task MoveHappyCharacterToStudio() => CharacterRoom.Node.Active ? WhiteFlash.Play(UpdateBackground) : Task.CompletedTask;

    /// <summary>Puts the character in front of the reveal scene.</summary>
    public void MoveCharacterToRevealScene(MakeoverTask finalTask)
    {
        CharacterMakeoverController.ShowOutfitAndPostureAfterTask(finalTask, hasShadow: false);
        CharacterMakeoverController.CharacterParent.AnchoredPosition = new(0, CharacterYInRevealScene);
        // Reads the layer only while none is stored, and before the next line replaces it. A
        // second call without a return in between therefore can't store the reveal layer as the
        // default.
        _defaultCharacterLayer ??= SortingLayerManager.GetLayerAndOrder(CharacterCanvas);
        SortingLayerManager.SetLayerAndOrder(CharacterCanvas, SortingLayer.Meta, CharacterSortingOrderInRevealScene);
    }

    public void ReturnCharacterFromRevealScene(MakeoverTask finalTask)
    {
        CharacterMakeoverController.ShowOutfitAndPostureAfterTask(finalTask, hasShadow: true);
        var character = CharacterMakeoverController.CharacterParent;
        // Reattaches her without keeping her world transform, then zeroes the position, which
        // undoes the -110 offset of the reveal.
        character.SetParent(CharacterCanvas, keepWorldTransform: false);
        character.AnchoredPosition = Vector2.Zero;
        if (_defaultCharacterLayer is { } sorting)
            SortingLayerManager.SetLayerAndOrder(CharacterCanvas, sorting);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        HomeUIController.EditCharacterIcon.GetComponent<Button>()!.Clicked += OnEditCharacterClicked;
    }

    private async Task ShowCharacterWhenContentIsReady()
    {
        await Async.WaitForNextFrame(DestroyToken);
        // This wait has no time limit: until the status is Valid, this path shows no character.
        // DestroyToken ends it together with the component.
        await Async.WaitUntil(() => CurrentGame.ContentDownloader.StartupDownloadStatus == ContentDownloadStatus.Valid, DestroyToken);
        ShowCharacter(MakeoverProgress.MetaLevel);
    }

    private void ShowCharacter(int characterLevel)
    {
        bool doesCharacterExist = CharacterMakeoverController.Initialize(
            MakeoverProgress,
            MakeoverData,
            characterLevel,
            isVisitingCharacter: false
        );
        // UpdateBackground reads the visuals and the mood from the controller, so it has to follow
        // Initialize. If Initialize returns false, the backdrop and the edit icon stay as they
        // were.
        if (!doesCharacterExist)
            return;
        UpdateBackground();
        UpdateEditCharacterIcon(characterLevel);
    }

    private void UpdateEditCharacterIcon(int characterLevel) =>
        HomeUIController.EditCharacterIcon.SetActive(MakeoverData.HasCompletedTaskWithOptions(MakeoverProgress, characterLevel));

    private void UpdateBackground()
    {
        var character = CharacterMakeoverController.CharacterVisuals;
        // Exactly one of the two backdrops is active afterwards: the room for a character who has
        // one and isn't happy yet, the studio for one who is happy or has no room.
        var isInHerRoom = character.HasRoom && !CharacterMakeoverController.IsCharacterHappy();
        if (isInHerRoom)
            character.ShowRoom(CharacterRoom);
        CharacterRoom.Node.SetActive(isInHerRoom);
        MakeoverStudioBackground.Node.SetActive(!isInHerRoom);
        MakeoverStudioBackground.Sprite = Sprite.Get(CurrentGame.GameConfig.DefaultStudioBackground);
    }
}
