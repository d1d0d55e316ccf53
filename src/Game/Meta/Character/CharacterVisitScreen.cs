namespace RibbonRoom;

/// <summary>A visit to a finished character, in her own room above the home screen.</summary>
public sealed class CharacterVisitScreen : GameComponent, IEventReceiver<CameraEvents.CameraChangedRequest>
{
    private const float LoadingScreenDelaySeconds = 0.25f;

    public CharacterMakeoverController CharacterMakeoverController = null!;
    public Figure CharacterRoom = null!;

    /// <summary>Shown for characters without their own room.</summary>
    public Node DefaultRoom = null!;
    public Picture Wall = null!,
        Rug = null!,
        PhotoBackground = null!;

    /// <summary>A photo on the wall that shows the character before her makeover.</summary>
    public Figure PhotoBeforeMakeover = null!;

    private bool _isInitialized,
        _isHomeClicked;

    public async Task Initialize(BoardEntity boardEntity, MakeoverData metaData, int characterLevel)
    {
        SetUpRoom(metaData.FindCharacter(characterLevel)!, metaData.FindCharacterVisuals(characterLevel)!);
        CharacterMakeoverController.Initialize(boardEntity.Meta, metaData, characterLevel, isVisit: true);
        EventBus<AnalyticsEvents.CharacterEditClicked>.Raise(new(boardEntity, "home"));

        await Async.Delay(LoadingScreenDelaySeconds, DestroyToken);
        await MasterController.Instance.LoadingScreenController.UncoverScreen(() =>
        {
            ScreenInput.EndInputBlockOfScreenChange();
            _isInitialized = true;
        });
    }

    /// <summary>Going to the board ends the visit.</summary>
    public void OnEvent(CameraEvents.CameraChangedRequest e)
    {
        CurrentGame.HomeUI?.ShowBottomBar();
        Node.Destroy();
    }

    /// <summary>If the options are open, the back key closes them. Otherwise it ends the visit.</summary>
    public void OnBackPressed()
    {
        if (CharacterMakeoverController.OptionPanel.IsActiveInTree)
            CharacterMakeoverController.OnCancelOptionClicked();
        else
            OnHomeClicked();
    }

    public void OnHomeClicked()
    {
        if (_isHomeClicked || !_isInitialized)
            return;
        _isHomeClicked = true;
        SoundEffects.PlayButtonPress();
        var home = SceneController.Instance!.HomeScreenService!;
        home.HomeUIController.ShowBottomBar();
        home.CloseCharacterVisit(Node);
    }

    private void SetUpRoom(CharacterProfile character, CharacterVisuals characterData)
    {
        characterData.ShowRoomOnFigure(CharacterRoom);
        DefaultRoom.SetActive(!characterData.HasRoom);
        Wall.Color = Rug.Color = PhotoBackground.Color = character.CardColor;
        character.AppearanceBeforeMakeover.ShowOnFigure(PhotoBeforeMakeover);
    }
}
