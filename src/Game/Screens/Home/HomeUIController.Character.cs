/*
 * Shows the current character on the home screen and takes her through a reveal and an unlock.
 * ShowCharacter initializes CharacterMakeoverController, then updates the backdrop and the edit
 * icon. StartRevealScene puts her canvas in the reveal layer and hands her to RevealController;
 * MakeoverRevealFinished brings her back and turns on the makeover button's effect if another
 * character follows. UnlockCharacterClicked advances the progress and turns that effect off.
 */
namespace RibbonRoom;

public partial class HomeUIController
    : IEventReceiver<HomeScreenEvents.CurrentCharacterChanged>,
        IEventReceiver<HomeScreenEvents.MakeoverTaskCompleted>,
        IEventReceiver<HomeScreenEvents.MakeoverRevealFinished>,
        IEventReceiver<HomeScreenEvents.UnlockCharacterClicked>
{
    private const float CharacterYInRevealScene = -110;
    private const int CharacterSortingOrderInRevealScene = 31;
    private const float NewCharacterEffectY = 2;

    public CharacterMakeoverController CharacterMakeoverController = null!;
    public Node CharacterCanvas = null!;
    public MakeoverRevealController RevealController = null!;
    public Picture MakeoverStudioBackground = null!;
    public Figure CharacterRoom = null!;
    public Picture WhiteFlash = null!;
    public AnimationPreset WhiteFlashAnimation = null!;
    public string NewCharacterEffectViewName = "Confetti";

    /// <summary>
    /// The canvas's layer and order from before the first reveal; null until then.
    /// </summary>
    private SortingLayerAndOrder? _defaultCharacterLayer;

    /// <summary>
    /// Compares the level with the number of characters: of five characters, level 4 has a next one
    /// and level 5 has none.
    /// </summary>
    private bool HasNextCharacter => MakeoverProgress.MetaLevel != _makeoverData.Characters.Count;

    public void OnEvent(HomeScreenEvents.CurrentCharacterChanged e)
    {
        ShowCharacter(e.NewCharacterLevel);
        // Downloads the content of the next character early, in case the player completes two makeovers in a row.
        CurrentGame.ContentDownloader.DownloadContentOfNextCharacter();
    }

    public void OnEvent(HomeScreenEvents.MakeoverTaskCompleted e) => UpdateEditCharacterIconVisibility(MakeoverProgress.MetaLevel);

    public void OnEvent(HomeScreenEvents.MakeoverRevealFinished e)
    {
        var character = CharacterMakeoverController.CharacterParent;
        // The reveal was handed this node, so it is attached to the home canvas again. The zero
        // position undoes the offset from StartRevealScene.
        character.SetParent(CharacterCanvas, keepWorldTransform: false);
        character.AnchoredPosition = Vector2.Zero;
        if (_defaultCharacterLayer is { } sorting)
            SortingLayerManager.SetLayerAndOrder(CharacterCanvas, sorting);
        MakeoverButton.SetNewCharacterEffectActive(HasNextCharacter);
    }

    public void OnEvent(HomeScreenEvents.UnlockCharacterClicked e)
    {
        // The new level and the cleared flag are set before the save is requested. Only a real
        // advance starts a cloud upload; the other steps run either way.
        var hasAdvanced = _makeoverData.TryAdvanceToNextCharacter(MakeoverProgress);
        MakeoverProgress.WaitingNewCharacter = false;
        MakeoverButton.SetNewCharacterEffectActive(false);
        PopupManager.Close<NewCharacterPopup>();
        EventRaiser.RequestPlayerDataSave();
        VisualEffects.Play(NewCharacterEffectViewName, Node.WorldPosition + new Vector2(0, NewCharacterEffectY));
        SoundEffects.Play(SoundController.Sounds.CardSuccess);
        MakeoverButton.UpdateUI();
        if (hasAdvanced)
            GameRoot.Instance.CloudSaves.StartSaveUpload(_playerSave!);
    }

    /// <summary>
    /// Fades the screen to white and back, with the input blocked. While the screen is white, <paramref name="onScreenWhite"/> can change
    /// the scene unseen.
    /// </summary>
    public Tween FlashScreen(Action onScreenWhite)
    {
        // Released by OnKill below, so a flash that is killed before its end gives the input back
        // too.
        var inputBlock = InputBlocker.Block(this);
        // Made transparent before it is activated, so that no white frame shows ahead of the
        // fade-in.
        WhiteFlash.Alpha = 0;
        WhiteFlash.Node.SetActive(true);
        // Timed by the fade-in: if that item lasts 0.3 seconds, the callback runs 0.3 seconds
        // after the start.
        Tween.CallAfter(WhiteFlashAnimation.AnimationItems["fadein"].Duration, onScreenWhite, Node);
        return WhiteFlashAnimation
            .StartAnimation(WhiteFlash.Node, fadeComponent: null, WhiteFlash)
            .OnComplete(() => WhiteFlash.Node.SetActive(false))
            .OnKill(inputBlock.Dispose);
    }

    private async Task ShowCharacterWhenContentIsReady()
    {
        await Async.WaitForNextFrame(DestroyToken);
        // Without a time limit: until the status is Valid, this method shows no one.
        await Async.WaitUntil(() => CurrentGame.ContentDownloader.StartupDownloadStatus == ContentDownloadStatus.Valid, DestroyToken);
        ShowCharacter(MakeoverProgress.MetaLevel);
    }

    private void ShowCharacter(int characterLevel)
    {
        bool doesCharacterExist = CharacterMakeoverController.Initialize(
            MakeoverProgress,
            _makeoverData,
            characterLevel,
            isVisitingCharacter: false
        );
        // A level without a character leaves the backdrop and the icon untouched. Otherwise both
        // are updated after Initialize, because they ask the controller about the character.
        if (!doesCharacterExist)
            return;
        UpdateCharacterBackground();
        UpdateEditCharacterIconVisibility(characterLevel);
    }

    private void UpdateEditCharacterIconVisibility(int characterLevel) =>
        EditCharacterIcon?.SetActive(CharacterMakeoverController.HasCompletedTaskWithOptions(characterLevel));

    private void UpdateCharacterBackground()
    {
        var character = CharacterMakeoverController.CharacterVisuals;
        // A happy character has left her room, so she gets the studio, as does one without a room.
        // The two SetActive calls below take opposite values, so one backdrop is always shown.
        var isInHerRoom = character.HasRoom && !CharacterMakeoverController.IsCharacterHappy();
        if (isInHerRoom)
            character.ShowRoom(CharacterRoom);
        CharacterRoom.Node.SetActive(isInHerRoom);
        MakeoverStudioBackground.Node.SetActive(!isInHerRoom);
        MakeoverStudioBackground.Sprite = Sprite.Get(CurrentGame.GameConfig.DefaultStudioBackground);
    }

    private void StartRevealScene(MakeoverTask task)
    {
        var character = CharacterMakeoverController.CharacterParent;
        CharacterMakeoverController.ShowOutfitAndPostureAfterTask(task, hasShadow: false);
        character.AnchoredPosition = new(0, CharacterYInRevealScene);
        // Stored once, before the layer changes, so that starting another reveal early can't save
        // the reveal layer as the one to return to.
        _defaultCharacterLayer ??= SortingLayerManager.GetLayerAndOrder(CharacterCanvas);
        SortingLayerManager.SetLayerAndOrder(CharacterCanvas, SortingLayer.Meta, CharacterSortingOrderInRevealScene);
        RevealController.Node.SetActive(true);
        RevealController.StartReveal(task, _playerSave!, this, character);
    }
}
