namespace RibbonRoom;

public partial class HomeUIController
    : IEventReceiver<MetaEvents.MetaLevelChanged>,
        IEventReceiver<MetaEvents.MetaTaskCompleted>,
        IEventReceiver<MetaEvents.RevealSceneContinueClicked>,
        IEventReceiver<MetaEvents.UnlockCharacterClicked>
{
    private const float CharacterYInRevealScene = -110;
    private const int CharacterOrderInRevealScene = 31;
    private const float NewCharacterEffectY = 2;

    public CharacterStage CharacterStage = null!;
    public Node CharacterCanvas = null!;
    public RevealSceneController RevealScene = null!;
    public Picture StudioBackground = null!;
    public Figure CharacterRoom = null!;
    public Picture WhiteFlash = null!;
    public AnimationLoop WhiteFlashLoop = null!;
    public string NewCharacterEffectView = "Confetti";

    private SortingData? _defaultCharacterSorting;

    private bool HasMoreCharacters => MetaEntity.MetaLevel != _metaData.Characters.Count;

    public void OnEvent(MetaEvents.MetaLevelChanged e)
    {
        ShowCharacter(e.NewLevel);
        // Downloads the next character early, in case the player completes two makeovers in a row.
        MasterController.Instance.ContentDownloader.DownloadNextCharacter();
    }

    public void OnEvent(MetaEvents.MetaTaskCompleted e) => UpdateEditCharacterIcon(MetaEntity.MetaLevel);

    public void OnEvent(MetaEvents.RevealSceneContinueClicked e)
    {
        var character = CharacterStage.CharacterParent;
        character.SetParent(CharacterCanvas, keepWorldTransform: false);
        character.AnchoredPosition = Vector2.Zero;
        if (_defaultCharacterSorting is { } sorting)
            SortingLayerManager.SetSortingData(CharacterCanvas, sorting);
        MakeoverButton.SetNewCharacterEffectActive(HasMoreCharacters);
    }

    public void OnEvent(MetaEvents.UnlockCharacterClicked e)
    {
        var hasAdvanced = _metaData.TryAdvanceToNextCharacter(MetaEntity);
        MetaEntity.WaitingNewCharacter = false;
        MakeoverButton.SetNewCharacterEffectActive(false);
        PopupManager.Close<NewCharacterPopup>();
        EventBusRaiser.SaveBoard();
        VisualEffects.Play(NewCharacterEffectView, Node.WorldPosition + new Vector2(0, NewCharacterEffectY));
        SoundEffects.Play(SoundController.Sounds.CardSuccess);
        MakeoverButton.UpdateUI();
        if (hasAdvanced)
            MasterController.Instance.StartSaveUpload(_boardEntity!);
    }

    /// <summary>
    /// Fades the screen to white and back, with the input blocked. While the screen is white, <paramref name="onScreenWhite"/> can change
    /// the scene unseen.
    /// </summary>
    public Tween FlashScreen(Action onScreenWhite)
    {
        var hold = ScreenInput.Block(this);
        WhiteFlash.Alpha = 0;
        WhiteFlash.Node.SetActive(true);
        Tween.CallAfter(WhiteFlashLoop.AnimationItems["fadein"].Duration, onScreenWhite, Node);
        return WhiteFlashLoop
            .StartAnimation(WhiteFlash.Node, spriteOrMaterial: null, WhiteFlash)
            .OnComplete(() => WhiteFlash.Node.SetActive(false))
            .OnKill(hold.Dispose);
    }

    private async Task ShowCharacterWhenContentIsReady()
    {
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => MasterController.Instance.GetContentStatus() == ContentStatus.Valid, DestroyToken);
        ShowCharacter(MetaEntity.MetaLevel);
    }

    private void ShowCharacter(int characterLevel)
    {
        bool doesCharacterExist = CharacterStage.Initialize(MetaEntity, _metaData, characterLevel, isVisit: false);
        if (!doesCharacterExist)
            return;
        UpdateBackground();
        UpdateEditCharacterIcon(characterLevel);
    }

    private void UpdateEditCharacterIcon(int characterLevel) =>
        EditCharacterIcon?.SetActive(CharacterStage.HasEditableTasks(characterLevel));

    /// <summary>Characters stand in their own room until their makeover has made them happy.</summary>
    private void UpdateBackground()
    {
        var character = CharacterStage.CharacterData;
        var isInHerRoom = character.HasRoom && !CharacterStage.IsCharacterHappy();
        if (isInHerRoom)
            character.ShowRoomOnFigure(CharacterRoom);
        CharacterRoom.Node.SetActive(isInHerRoom);
        StudioBackground.Node.SetActive(!isInHerRoom);
        StudioBackground.Sprite = Sprite.Get(MasterController.Instance.GameConfig.DefaultStudioBackground);
    }

    private void StartRevealScene(MetaTask task)
    {
        var character = CharacterStage.CharacterParent;
        CharacterStage.ShowFinishedCharacter(task, hasShadow: false);
        character.AnchoredPosition = new(0, CharacterYInRevealScene);
        _defaultCharacterSorting ??= SortingLayerManager.GetSortingData(CharacterCanvas);
        SortingLayerManager.SetSortingData(CharacterCanvas, nameof(SortingLayer.Meta), CharacterOrderInRevealScene);
        RevealScene.Node.SetActive(true);
        RevealScene.StartReveal(task, _boardEntity!, this, character);
    }
}
