/*
 * StartReveal borrows the character from the home screen, makes her smaller and starts the
 * spotlights, the fireworks and the delayed continue button side by side. The first click on
 * continue switches to the post behind a flash, and the second ends the reveal. _finalTask marks a
 * reveal in progress and _isSocialPostShown the current page, and together they steer the clicks
 * and stop the loops. FinishReveal gives her back with her old scale and a blinking face before it
 * reports the end.
 */
namespace RibbonRoom;

/// <summary>Presents a character after her makeover: first in spotlights, then in a social network post.</summary>
public sealed partial class MakeoverRevealController : Component
{
    private const float CharacterScaleInSpotlight = 0.9f,
        ButtonScaleAnimationSeconds = 0.5f,
        SpotlightButtonDelaySeconds = 3;
    private const float SpotlightSwingSeconds = 1.6f,
        SpotlightSwingDegrees = 16,
        SecondsBetweenFireworks = 0.7f;

    public Node SpotlightPage = null!,
        SocialPostPage = null!;
    public Node ContinueButtonParent = null!;
    public Button ContinueButton = null!;
    public Label StoryTitleText = null!,
        CharacterNameText = null!;
    public List<Node> Spotlights = [];
    public List<Node> FireworkPositions = [];

    private MakeoverTask? _finalTask;
    private CharacterMakeoverController _character = null!;
    private ScreenFlash _flash = null!;
    private Action _onFinished = null!;
    private Vector2 _characterScaleAtHome;
    private bool _isSocialPostShown;

    private Node CharacterNode => _character.CharacterParent;
    private AnimatedCharacterController AnimatedCharacter => _character.AnimatedCharacter!;

    /// <param name="flash">Hides the change between the two pages.</param>
    /// <param name="onFinished">Called when the player leaves the second page.</param>
    public void StartReveal(MakeoverTask task, CharacterMakeoverController character, ScreenFlash flash, Action onFinished)
    {
        Node.SetActive(true);
        // A reveal in progress goes on unchanged. Starting again would store the reduced scale as
        // the one from home and shrink her a second time, to 0.81.
        if (_finalTask != null)
            return;
        _finalTask = task;
        (_character, _flash, _onFinished) = (character, flash, onFinished);
        // Stored before the scaling below, as both the post and FinishReveal restore this value.
        _characterScaleAtHome = CharacterNode.Scale;
        CharacterNode.Scale *= CharacterScaleInSpotlight;
        // Set before the animations start, because their loops check the page at once and would
        // end immediately on the wrong one.
        ShowPage(isSocialPostPage: false);
        ShowCharacterTexts(task.Level);
        PlayRevealAnimations();
    }

    private void ShowCharacterTexts(int characterLevel)
    {
        var character = CurrentGame.MainBoardData.MakeoverData.FindCharacter(characterLevel)!;
        CharacterNameText.Text = character.GetCharacterName();
        StoryTitleText.Text = character.GetStoryTitle();
        InitializeSocialPost(character);
    }

    private void PlayRevealAnimations()
    {
        AnimatedCharacter.PlayGesture("reveal");
        SoundEffects.Play(SoundController.Sounds.PrizeScreen);
        ContinueButtonParent.SetScale(0);
        // She can be admired first: the button starts at scale 0 and the input stays blocked until
        // it has grown.
        ContinueButton.Interactable = true;
        ShowContinueButton(SpotlightButtonDelaySeconds).FireAndForget();
        SwingSpotlights().FireAndForget();
        PlayFireworks().FireAndForget();
    }

    public void OnContinueClicked()
    {
        // Between two reveals there is no task, and a click is ignored.
        if (_finalTask == null)
            return;
        // Stops the pulse, which would otherwise go on while the button shrinks.
        ContinueButtonParent.KillTweens();
        if (_isSocialPostShown)
        {
            FinishReveal();
            return;
        }

        ContinueButtonParent.ScaleTo(0, ButtonScaleAnimationSeconds).SetEase(Ease.InBack);
        // The page changes in the callback of the flash, so the player does not see the character
        // jump into the photo.
        _flash.Play(() => PlaySocialPostAnimation().FireAndForget()).FireAndForget();
    }

    /// <summary>
    /// Turns false on the change to the post as well as at the end, which lets both endless loops
    /// run out.
    /// </summary>
    private bool IsSpotlightPageShown => _finalTask != null && !_isSocialPostShown;

    private void ShowPage(bool isSocialPostPage)
    {
        _isSocialPostShown = isSocialPostPage;
        SpotlightPage.SetActive(!isSocialPostPage);
        SocialPostPage.SetActive(isSocialPostPage);
    }

    /// <summary>
    /// Serves both pages. With the growth of 0.5 seconds, the button is ready after 3.5 seconds in
    /// the spotlights and 2 seconds after the likes.
    /// </summary>
    private async Task ShowContinueButton(float delaySeconds)
    {
        using var inputBlock = InputBlocker.Block();
        await ContinueButtonParent
            .ScaleTo(1, ButtonScaleAnimationSeconds)
            .SetEase(Ease.OutBack)
            .SetDelay(delaySeconds)
            .WaitForEnd(DestroyToken);
        // The pulse waits for the growth to end, so the two do not run on the button at once.
        _ = AnimationPreset.GetByName("Pulse").StartAnimation(ContinueButtonParent);
    }

    private async Task SwingSpotlights()
    {
        // The lights turn to 16 degrees, then to -16, and so on, 1.6 seconds each way. The page is
        // checked once per swing, so a swing under way is finished.
        var side = 1;
        while (IsSpotlightPageShown)
        {
            foreach (var light in Spotlights)
                _ = light.RotateTo(side * SpotlightSwingDegrees, SpotlightSwingSeconds).SetEase(Ease.InOutSine);
            await Async.Delay(SpotlightSwingSeconds, DestroyToken);
            side = -side;
        }
    }

    private async Task PlayFireworks()
    {
        var fireworkCount = 0;
        while (IsSpotlightPageShown)
        {
            // The remainder walks through the positions in order and starts over: three positions
            // give 0, 1, 2, 0. The list must hold at least one, as a remainder by zero throws.
            VisualEffects.PlayAttachedTo("Firework", FireworkPositions[fireworkCount % FireworkPositions.Count]);
            await Async.Delay(SecondsBetweenFireworks, DestroyToken);
            fireworkCount++;
        }
    }

    private void FinishReveal()
    {
        // Cleared first, so further clicks are ignored and a later StartReveal begins afresh.
        _finalTask = null;
        // The closing animation needs a picture of this screen before the character moves back to the home screen.
        var photo = PopupCloseAnimation.CreatePictureOfNode(Node, Node.Parent!);
        // The picture closes in place of the page, which can therefore be switched off at once,
        // and is destroyed when the animation ends.
        AnimationPreset.GetByName("FullScreenClose").StartAnimation(photo.Node, photo).OnComplete(photo.Node.Destroy);
        CharacterNode.Scale = _characterScaleAtHome;
        AnimatedCharacter.Figure.IsFrozen = false;
        // Played on track 2, where it takes the place of the photo pose.
        AnimatedCharacter.Figure.PlayClip("blink", loop: true, track: 2);
        _onFinished();
        Node.SetActive(false);
    }
}
