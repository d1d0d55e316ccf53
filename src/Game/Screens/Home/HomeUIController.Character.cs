namespace RibbonRoom;

public partial class HomeUIController
    : IEventReceiver<MetaEvent.MetaLevelUpdate>,
        IEventReceiver<MetaEvent.MetaTaskCompleted>,
        IEventReceiver<MetaEvent.RevealContinueClicked>,
        IEventReceiver<MetaEvent.UnlockCharacterClicked>
{
    private const float RevealDrop = -110;
    private const int RevealSortingOrder = 31;
    private const float NewCharacterBurstHeight = 2;

    public CharacterStageController CharacterStageController = null!;
    public Node CharacterCanvas = null!;
    public RevealSceneController RevealScene = null!;
    public Picture SceneBackground = null!;
    public Figure SceneBackgroundAnimation = null!;
    public Picture RevealFlash = null!;
    public AnimationLoop RevealFlashLoop = null!;
    public string NewCharacterParticle = "Confetti";

    private SortingData? _characterSorting;

    private bool HasMoreCharacters => MetaEntity.MetaLevel != _metaData.MetaCharacterList.Count;

    public void OnEvent(MetaEvent.MetaLevelUpdate e)
    {
        InitializeCharacters(e.NewLevel);
        // Who makes over two friends in one sitting need not wait for the third.
        MasterController.Instance.ContentDownloader.DownloadNextCharacter();
    }

    public void OnEvent(MetaEvent.MetaTaskCompleted e) => ArrangeEditableIcon(MetaEntity.MetaLevel);

    public void OnEvent(MetaEvent.RevealContinueClicked e)
    {
        var character = CharacterStageController.Character;
        character.SetParent(CharacterCanvas, keepWorld: false);
        character.AnchoredPosition = Vector2.Zero;
        if (_characterSorting is { } sorting)
            SortingLayerManager.SetObjectSortingData(CharacterCanvas, sorting);
        TaskButton.SetNewCharacterButtonParticle(HasMoreCharacters);
    }

    public void OnEvent(MetaEvent.UnlockCharacterClicked e)
    {
        var hasAdvanced = _metaData.UpdateMetaLevelIfRequired(MetaEntity);
        MetaEntity.WaitingNewCharacter = false;
        TaskButton.SetNewCharacterButtonParticle(false);
        PopupManager.Close<NewCharacterPopup>();
        EventBusRaiser.SaveBoard();
        Effects.Play(NewCharacterParticle, Node.WorldPosition + new Vector2(0, NewCharacterBurstHeight));
        SoundRaiser.Raise(SoundController.Sounds.CardSuccess);
        TaskButton.UpdateUI();
        if (hasAdvanced)
            MasterController.Instance.SaveDataToCloud(_boardEntity!);
    }

    /// <summary>Whites the screen out, with the input held; <paramref name="whenWhite"/> changes the scene unseen.</summary>
    public Tween FlashInReveal(Action whenWhite)
    {
        var hold = ScreenInput.Hold(this);
        RevealFlash.Alpha = 0;
        RevealFlash.Node.SetActive(true);
        Tween.After(RevealFlashLoop.AnimationItems["fadein"].Duration, whenWhite, Node);
        return RevealFlashLoop
            .StartAnim(RevealFlash.Node, spriteOrMaterial: null, RevealFlash)
            .OnComplete(() => RevealFlash.Node.SetActive(false))
            .OnKill(hold.Dispose);
    }

    private async Task StartCharacter()
    {
        await Async.NextFrame(Life);
        await Async.Until(() => MasterController.Instance.GetContentStatus() == ContentStatus.Valid, Life);
        InitializeCharacters(MetaEntity.MetaLevel);
    }

    private void InitializeCharacters(int metaLevel)
    {
        if (!CharacterStageController.Initialize(MetaEntity, _metaData, metaLevel, isVisit: false))
            return;
        ArrangeBackground();
        ArrangeEditableIcon(metaLevel);
    }

    private void ArrangeEditableIcon(int charLevel) => EditIcon?.SetActive(CharacterStageController.IsEditable(charLevel));

    /// <summary>A character stands in the room of her story until her makeover has made her happy.</summary>
    private void ArrangeBackground()
    {
        var character = CharacterStageController.CharacterData;
        var isInHerRoom = character.HasRoom && !CharacterStageController.IsHappy();
        if (isInHerRoom)
            character.ShowRoomOn(SceneBackgroundAnimation);
        SceneBackgroundAnimation.Node.SetActive(isInHerRoom);
        SceneBackground.Node.SetActive(!isInHerRoom);
        SceneBackground.Sprite = Sprite.Get(MasterController.Instance.GameConfig.DefaultStudioBackground);
    }

    private void StartReveal(MetaTaskItem task)
    {
        var character = CharacterStageController.Character;
        CharacterStageController.SetToFinalSkin(task, withShadow: false);
        character.AnchoredPosition = new(0, RevealDrop);
        _characterSorting ??= SortingLayerManager.GetSortingData(CharacterCanvas);
        SortingLayerManager.SetObjectSortingData(CharacterCanvas, nameof(SortingLayer.Meta), RevealSortingOrder);
        RevealScene.Node.SetActive(true);
        RevealScene.StartSpotlightAnimation(task, _boardEntity!, this, character);
    }
}
