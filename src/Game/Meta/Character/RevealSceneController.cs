/*
 * Runs the reveal from the stand in the spotlights to the return home. StartSpotlightAnimation
 * borrows the character's node from the home screen, shrinks it and starts the button, the lights
 * and the fireworks side by side. The first click on the button leads through a flash to the post,
 * and the second ends the show in SecondParentContinue, which settles the task and gives the
 * figure back. The current task and the page flag tell all of these steps where the show stands.
 */
namespace RibbonRoom;

/// <summary>The show of a finished character: first on a stand in the spotlights, then as a post that gathers likes.</summary>
public sealed partial class RevealSceneController : Component
{
    private const float StageScale = 0.9f,
        ButtonSeconds = 0.5f,
        FirstButtonDelay = 3;
    private const float SpotlightSeconds = 1.6f,
        SpotlightSwing = 16,
        FireworkInterval = 0.7f;

    public Node FirstRevealParent = null!,
        SecondRevealParent = null!;
    public Node ContinueContainerTransform = null!;
    public Button ContinueButton = null!;
    public Label EpisodeTitleText = null!,
        CharacterNameText = null!;
    public List<Node> Spotlights = [];
    public List<Node> FireworkPlaces = [];

    /// <summary>
    /// Null means that no show is running. While it is set, a second start is ignored; once it is
    /// cleared, clicks on the button do nothing.
    /// </summary>
    private MetaTaskItem? _metaTaskItem;
    private BoardEntity _boardEntity = null!;
    private HomeUIController _home = null!;
    private Node _charRect = null!;
    private Vector2 _homeScale;
    private bool _secondParentShown;

    private CharacterStageController Stage => _home.CharacterStageController;
    /// <summary>
    /// Reads through _home, so it can be used only after StartSpotlightAnimation has stored that.
    /// </summary>
    private CharacterItemController Item => Stage.CurrentCharacterItem!;

    public void StartSpotlightAnimation(MetaTaskItem metaTaskItem, BoardEntity boardEntity, HomeUIController home, Node charRect)
    {
        if (_metaTaskItem != null)
            return;
        (_metaTaskItem, _boardEntity, _home, _charRect) = (metaTaskItem, boardEntity, home, charRect);
        // Kept because the node belongs to the home screen and must get exactly this scale back at
        // the end.
        _homeScale = charRect.Scale;
        charRect.Scale *= StageScale;
        // The task and this page must be set before the lights and fireworks start, since their
        // loops test IsOnStand at once and would end without a single round.
        ShowPage(second: false);

        var character = MasterController.Instance.MainBoardData.MetaData.GetMetaCharacter(metaTaskItem.Level)!;
        CharacterNameText.Text = character.GetName();
        EpisodeTitleText.Text = character.GetStoryTitle();
        PreparePost(character);
        Item.React("reveal");
        SoundRaiser.Raise(SoundController.Sounds.PrizeScreen);
        ContinueContainerTransform.SetScale(0);
        ContinueButton.Interactable = true;
        OfferContinue(FirstButtonDelay).Forget();
        SwingSpotlights().Forget();
        LetOffFireworks().Forget();
    }

    public void ContinueClicked()
    {
        if (_metaTaskItem is not { } task)
            return;
        // Stops the growing or pulsing of the button, which would otherwise work against the
        // shrinking below.
        ContinueContainerTransform.KillTweens();
        if (_secondParentShown)
        {
            SecondParentContinue(task);
            return;
        }

        ContinueContainerTransform.ScaleTo(0, ButtonSeconds).With(Ease.InBack);
        _home.FlashInReveal(() => FlashInRevealRoutine().Forget());
    }

    /// <summary>
    /// Ends both stage loops. They look at it only after each delay, so a last round of up to 1.6
    /// seconds for the lights or 0.7 for the fireworks may still run out.
    /// </summary>
    private bool IsOnStand => _metaTaskItem != null && !_secondParentShown;

    private void ShowPage(bool second)
    {
        _secondParentShown = second;
        FirstRevealParent.SetActive(!second);
        SecondRevealParent.SetActive(second);
    }

    private async Task OfferContinue(float delay)
    {
        // Held until the button has grown to full size: on the first page 3 + 0.5 = 3.5 seconds.
        using var hold = ScreenInput.Hold();
        await ContinueContainerTransform.ScaleTo(1, ButtonSeconds).With(Ease.OutBack).Delay(delay).Wait(Life);
        _ = AnimationLoop.Named("Pulse").StartAnim(ContinueContainerTransform);
    }

    private async Task SwingSpotlights()
    {
        // The side flips each round, so the lights are sent to 16, then -16, then 16 again.
        for (var side = 1; IsOnStand; side = -side)
        {
            foreach (var light in Spotlights)
                _ = light.Rotate(side * SpotlightSwing, SpotlightSeconds).With(Ease.InOutSine);
            await Async.Delay(SpotlightSeconds, Life);
        }
    }

    private async Task LetOffFireworks()
    {
        for (var shot = 0; IsOnStand; shot++)
        {
            // Takes the places in turn: with three of them, shots 0 to 3 use places 0, 1, 2 and 0.
            // The list needs at least one place, as a remainder by zero throws.
            Effects.Attach("Firework", FireworkPlaces[shot % FireworkPlaces.Count]);
            await Async.Delay(FireworkInterval, Life);
        }
    }

    /// <summary>Only now is the task paid: whoever leaves during the show keeps the coins and sees it again.</summary>
    private void SecondParentContinue(MetaTaskItem task)
    {
        // Cleared first, so that another click can't settle the same task twice.
        _metaTaskItem = null;
        // Before her figure leaves the photo for the rug.
        var photo = PopupCloseAnimation.PictureOf(Node, Node.Parent!);
        AnimationLoop.Named("FullScreenClose").StartAnim(photo.Node, photo).OnComplete(photo.Node.Destroy);
        _boardEntity.Meta.WaitingNewCharacter = true;
        Stage.Settle(task, -1);

        // Undoes what the show did to her: the smaller scale, the frozen pose and the clip on
        // track 2.
        _charRect.Scale = _homeScale;
        Item.SkeletonGraphic.Frozen = false;
        Item.SkeletonGraphic.Play("blink", loop: true, track: 2);
        Stage.SetToFinalSkin(task, withShadow: true);
        EventBus<MetaEvent.RevealContinueClicked>.Raise(new());
        _home.LeaveReveal();
        Node.SetActive(false);
    }
}
