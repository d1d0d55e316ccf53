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
    private PlayerSave _playerSave = null!;
    private HomeUIController _homeUIController = null!;
    private Node _characterNode = null!;
    private Vector2 _characterScaleAtHome;
    private bool _isSocialPostShown;

    private CharacterMakeoverController CharacterMakeoverController => _homeUIController.CharacterMakeoverController;
    private AnimatedCharacterController AnimatedCharacter => CharacterMakeoverController.AnimatedCharacter!;

    public void StartReveal(MakeoverTask task, PlayerSave playerSave, HomeUIController homeUIController, Node characterNode)
    {
        if (_finalTask != null)
            return;
        _finalTask = task;
        _playerSave = playerSave;
        _homeUIController = homeUIController;
        _characterNode = characterNode;
        _characterScaleAtHome = characterNode.Scale;
        characterNode.Scale *= CharacterScaleInSpotlight;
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
        ContinueButton.Interactable = true;
        ShowContinueButton(SpotlightButtonDelaySeconds).FireAndForget();
        SwingSpotlights().FireAndForget();
        PlayFireworks().FireAndForget();
    }

    public void OnContinueClicked()
    {
        if (_finalTask is not { } task)
            return;
        ContinueButtonParent.KillTweens();
        if (_isSocialPostShown)
        {
            FinishReveal(task);
            return;
        }

        ContinueButtonParent.ScaleTo(0, ButtonScaleAnimationSeconds).SetEase(Ease.InBack);
        _homeUIController.FlashScreen(() => PlaySocialPostAnimation().FireAndForget());
    }

    private bool IsSpotlightPageShown => _finalTask != null && !_isSocialPostShown;

    private void ShowPage(bool isSocialPostPage)
    {
        _isSocialPostShown = isSocialPostPage;
        SpotlightPage.SetActive(!isSocialPostPage);
        SocialPostPage.SetActive(isSocialPostPage);
    }

    private async Task ShowContinueButton(float delaySeconds)
    {
        using var inputBlock = InputBlocker.Block();
        await ContinueButtonParent
            .ScaleTo(1, ButtonScaleAnimationSeconds)
            .SetEase(Ease.OutBack)
            .SetDelay(delaySeconds)
            .WaitForEnd(DestroyToken);
        _ = AnimationPreset.GetByName("Pulse").StartAnimation(ContinueButtonParent);
    }

    private async Task SwingSpotlights()
    {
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
            VisualEffects.PlayAttachedTo("Firework", FireworkPositions[fireworkCount % FireworkPositions.Count]);
            await Async.Delay(SecondsBetweenFireworks, DestroyToken);
            fireworkCount++;
        }
    }

    /// <summary>
    /// Ends the reveal and pays for the task. Because the task is paid for only now, a player who leaves during the reveal keeps the coins
    /// and sees the reveal again.
    /// </summary>
    private void FinishReveal(MakeoverTask task)
    {
        _finalTask = null;
        // The closing animation needs a picture of this screen before the character moves back to the home screen.
        var photo = PopupCloseAnimation.CreatePictureOfNode(Node, Node.Parent!);
        AnimationPreset.GetByName("FullScreenClose").StartAnimation(photo.Node, photo).OnComplete(photo.Node.Destroy);
        _playerSave.Meta.WaitingNewCharacter = true;
        CharacterMakeoverController.CompleteAndPayForTask(task, CharacterMakeoverController.NoSelectedOptionIndex);

        ReturnCharacterToHomeScreen(task);
        EventBus<HomeScreenEvents.MakeoverRevealFinished>.Raise(new());
        _homeUIController.ShowUIAfterReveal();
        Node.SetActive(false);
    }

    private void ReturnCharacterToHomeScreen(MakeoverTask task)
    {
        _characterNode.Scale = _characterScaleAtHome;
        AnimatedCharacter.Figure.IsFrozen = false;
        AnimatedCharacter.Figure.PlayClip("blink", loop: true, track: 2);
        CharacterMakeoverController.ShowOutfitAndPostureAfterTask(task, hasShadow: true);
    }
}
