namespace RibbonRoom;

/// <summary>A visit to a finished character, in a room of her own above the home screen.</summary>
public sealed class CharacterEditScreenController : BaseSubscriber, IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private const float CurtainDelay = 0.25f;

    public CharacterStageController CharacterStageController = null!;
    public Figure Room = null!;

    /// <summary>For who has no room of her own.</summary>
    public Node CommonRoom = null!;
    public Picture Wall = null!,
        Rug = null!,
        PhotoBackdrop = null!;

    /// <summary>On her wall hangs what she looked like before.</summary>
    public Figure Photo = null!;

    private bool _isInitialized,
        _backClicked;

    public async Task Initialize(BoardEntity boardEntity, MetaData metaData, int metaLevel)
    {
        Furnish(metaData.GetMetaCharacter(metaLevel)!, metaData.GetCharacterData(metaLevel)!);
        CharacterStageController.Initialize(boardEntity.Meta, metaData, metaLevel, isVisit: true);
        EventBus<ReportEvent.EditClick>.Raise(new(boardEntity, "home"));

        await Async.Delay(CurtainDelay, Life);
        await MasterController.Instance.LoadingScreenController.Open(() =>
        {
            ScreenInput.EndScreenChange();
            _isInitialized = true;
        });
    }

    /// <summary>Whoever goes to the board has left her friend.</summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        CurrentGame.Home?.ShowMenuBar();
        Node.Destroy();
    }

    /// <summary>The back key closes the options first.</summary>
    public void GoBack()
    {
        if (CharacterStageController.MetaOptionPanel.IsActiveInTree)
            CharacterStageController.CancelOptionClicked();
        else
            OnHomeClicked();
    }

    public void OnHomeClicked()
    {
        if (_backClicked || !_isInitialized)
            return;
        _backClicked = true;
        SoundRaiser.RaiseButtonPress();
        var home = SceneController.Instance!.MetaContextService!;
        home.HomeUIController.ShowMenuBar();
        home.CloseCharacterEdit(Node);
    }

    private void Furnish(MetaVisitData character, MetaCharacterData staging)
    {
        staging.ShowRoomOn(Room);
        CommonRoom.SetActive(!staging.HasRoom);
        Wall.Color = Rug.Color = PhotoBackdrop.Color = character.MetaCollectionBackground;
        character.MetaCollectionUncompleteCharacterProfile.ShowOn(Photo);
    }
}
