/*
 * Initialize dresses the room, starts the makeover controller in its visiting mode and uncovers
 * the screen after a short delay. From then on the home button, or back when no options are open,
 * closes the visit through the home screen service. A screen change removes the visit directly.
 * The two flags let the home button work only after the uncovering and only once.
 */
namespace RibbonRoom;

/// <summary>A visit to a finished character, whose room covers the home screen.</summary>
public sealed class CharacterVisitScreen : GameComponent, IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    private const float LoadingScreenDelaySeconds = 0.25f;

    public CharacterMakeoverController CharacterMakeoverController = null!;
    public Figure AnimatedCharacterRoom = null!;

    /// <summary>Shown for characters without their own room.</summary>
    public Node FallbackRoom = null!;
    public Picture Wall = null!,
        Rug = null!,
        PhotoBackground = null!;

    /// <summary>A photo on the wall that shows the character before her makeover.</summary>
    public Figure PhotoBeforeMakeover = null!;

    private bool _isInitialized,
        _isHomeButtonClicked;

    public async Task Initialize(PlayerSave playerSave, MakeoverData makeoverData, int characterLevel)
    {
        // Both lookups must succeed, so the level has to belong to a character known to the
        // makeover data.
        SetUpRoom(makeoverData.FindCharacter(characterLevel)!, makeoverData.FindCharacterVisuals(characterLevel)!);
        CharacterMakeoverController.Initialize(playerSave.Meta, makeoverData, characterLevel, isVisitingCharacter: true);
        EventBus<AnalyticsEvents.CharacterEditButtonClicked>.Raise(new(playerSave, "home"));

        await Async.Delay(LoadingScreenDelaySeconds, DestroyToken);
        // The callback ends the input block of the screen change and opens the way for
        // OnHomeClicked, which ignores clicks until then.
        await GameRoot.Instance.LoadingScreenController.UncoverScreen(() =>
        {
            InputBlocker.EndInputBlockOfScreenChange();
            _isInitialized = true;
        });
    }

    /// <summary>Going to the board ends the visit.</summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e)
    {
        // The node is destroyed here without the home service, so the bottom bar has to be brought
        // back first.
        CurrentGame.HomeUI?.ShowBottomBar();
        Node.Destroy();
    }

    /// <summary>Closes the options if they are open. Otherwise ends the visit.</summary>
    public void OnBackPressed()
    {
        // The visibility of the panel decides, so back takes one step at a time: first out of the
        // options, then out of the visit.
        if (CharacterMakeoverController.OptionPanel.IsActiveInTree)
            CharacterMakeoverController.OnCancelOptionClicked();
        else
            OnHomeClicked();
    }

    public void OnHomeClicked()
    {
        if (_isHomeButtonClicked || !_isInitialized)
            return;
        // Not reset anywhere, since the screen closes once and a second click must not close it
        // again.
        _isHomeButtonClicked = true;
        // The sound and the bottom bar are extras: an error in either is logged, and the visit
        // still closes.
        Log.RunAndLogErrors(SoundEffects.PlaySoundOfButtonPress);
        var home = BoardSceneController.Instance!.HomeScreenService!;
        Log.RunAndLogErrors(() => home.HomeUIController.ShowBottomBar());
        home.CloseCharacterVisit(Node);
    }

    private void SetUpRoom(CharacterProfile character, CharacterVisuals characterVisuals)
    {
        characterVisuals.ShowRoom(AnimatedCharacterRoom);
        // The fallback and the character's own room exclude each other, so exactly one of them is
        // meant to be seen.
        FallbackRoom.SetActive(!characterVisuals.HasRoom);
        Wall.Color = Rug.Color = PhotoBackground.Color = character.CardColor;
        character.AppearanceBeforeMakeover.ShowOnFigure(PhotoBeforeMakeover);
    }
}
