/*
 * Runs the choice of a target from the opening of the panel until the booster is used or the
 * choice is cancelled. Open registers the board screen's instance, fills it and shows it, and
 * ClosePopup takes this back. _boosterButton is set while a choice runs; once it is null, item
 * clicks and StopChoosingTarget do nothing. A click on an allowed item leads through a short delay
 * with blocked input to BoosterActions, and a click on another may bring up a warning.
 */
namespace RibbonRoom;

/// <summary>Asks the player to choose the item on which a booster is used.</summary>
public sealed class BoosterTargetPopup : BasePopup, IEventReceiver<LockedItemClicked>
{
    private const float BoosterUseDelaySeconds = 0.1f,
        BackgroundAlpha = 0.5f,
        FadeSeconds = 0.2f;

    public Node Panel = null!;
    public Picture Background = null!,
        BoosterImage = null!;
    public Label BoosterNameText = null!,
        BoosterDescriptionText = null!;

    private BoosterButton? _boosterButton;
    private BoosterEntity _boosterEntity = null!;

    private Group PopupGroup => Node.GetOrAddComponent<Group>();

    /// <summary>
    /// The entity is null until the first Initialize, although its type doesn't say so; the name is
    /// then just "booster_".
    /// </summary>
    public override string GetNameForAnalytics() => $"booster_{_boosterEntity?.ID}";

    public override void OnCloseClicked() => ClosePopup();

    /// <summary>The only instance, which is part of the board screen.</summary>
    private static BoosterTargetPopup InstanceOnBoardScreen => BoardSceneController.Instance!.BoardScreenView.BoosterTargetPopup;

    public static void Open(BoosterButton boosterButton, BoosterEntity entity)
    {
        PopupManager.PopupStack.AddToActivePopups(InstanceOnBoardScreen);
        // Must come before Show, which uses the button stored here, and before the report, so that
        // the analytics name has the right booster ID.
        InstanceOnBoardScreen.Initialize(boosterButton, entity);
        InstanceOnBoardScreen.Show();
        InstanceOnBoardScreen.SetOpenReason(isOpenedByPlayer: true, CurrentGame.IsBoardShown);
        InstanceOnBoardScreen.ReportOpened();
    }

    public static void ClosePopup()
    {
        PopupManager.PopupStack.RemoveFromActivePopups(InstanceOnBoardScreen);
        InstanceOnBoardScreen.StopChoosingTarget();
        InstanceOnBoardScreen.ReportClosed();
    }

    public void Initialize(BoosterButton boosterButton, BoosterEntity entity)
    {
        _boosterButton = boosterButton;
        _boosterEntity = entity;
        var data = boosterButton.BoosterData;
        BoosterImage.Sprite = data.BoosterImage;
        BoosterNameText.Text = data.GetLocalizedName();
        BoosterDescriptionText.Text = data.GetLocalizedDescription();
    }

    public void Show()
    {
        _boosterButton!.SetChoosingTarget(true);
        // If the player reopens the popup within 0.2 seconds of closing it, the old fade-out is
        // still running. Left alone, it would go on lowering the alpha and then switch the node
        // off under the new choice.
        ActiveTweens.KillByTarget(PopupGroup);
        Node.SetActive(true);
        PopupGroup.Alpha = 1;
        PopupGroup.BlocksPointer = true;
        Background.Alpha = 0;
        Background.Fade(BackgroundAlpha, FadeSeconds);
        AnimationPreset.GetByName("BoosterPanel").StartAnimation(Panel);
    }

    /// <summary>The panel and its background are hidden during a tutorial, which has its own text and background.</summary>
    public void SetPanelAndBackgroundShown(bool isShown) => Panel.Active = Background.Node.Active = isShown;

    public void StopChoosingTarget()
    {
        // This can run again for a choice that has already ended: the finished fade-out switches
        // the node off, and OnDisable then calls ClosePopup. Returning here keeps the event below
        // from being raised twice.
        if (_boosterButton is not { } button)
            return;
        // Cleared before the calls below, so that anything they set off already finds the choice
        // ended. The local variable keeps the button for them.
        _boosterButton = null;
        button.SetChoosingTarget(false);
        // Input is let through at once, while the panel stays visible for the length of the fade.
        PopupGroup.BlocksPointer = false;
        PopupGroup.Fade(0, FadeSeconds).OnComplete(() => Node.SetActive(false));
        EventBus<BoardEvents.BoosterTargetingChanged>.Raise(new(button, TargetPositions: null, IsChoosingTarget: false));
    }

    public void OnEvent(LockedItemClicked e)
    {
        // Clicks that arrive during the fade-out, after the choice has ended, stop here.
        if (_boosterButton is not { } button)
            return;
        var item = e.Item;
        // What makes an item a target here is its allowed input, not a new test of the booster;
        // CanBeUsedOn serves the warning alone.
        if (item.AllowedInput != AllowedItemInput.Nothing)
            UseBoosterAfterDelay(item, button).FireAndForget();
        // No warning for items on which the booster works, but which can't be tapped right now: during a tutorial, or while another booster
        // flies to them.
        else if (item.Board.Tutorial.ActiveStep == null && !button.CanBeUsedOn(item.Entity))
            ShowNotUsableWarning(item, button.BoosterData);
    }

    private static void ShowNotUsableWarning(ItemController item, BoosterData booster)
    {
        var options = WarningText.Options.Default;
        var text = booster.GetNotUsableWarning();
        // A special task item gets a text of its own instead of the usual one for bubbles, wrapped
        // to a width of 400.
        if (booster is PopBubbleBoosterData && item.Entity.IsSpecialTaskItem(item.Board.BoardData))
        {
            text = booster.GetNotUsableWarning(PopBubbleBoosterData.SpecialTaskWarningTextKeySuffix);
            options.WrapsText = true;
            options.Size = options.Size with { X = 400 };
        }
        item.Board.WarningTextPresenter.ShowWithOptions(item.Node.WorldPosition, text, options);
    }

    /// <summary>If something else closes all popups, the choice of an item must end too, because the items would stay tinted.</summary>
    protected override void OnDisable()
    {
        // A node that is being destroyed is left alone, since closing would still fade it and
        // report on it.
        if (!Node.IsDestroyed && !Node.Active)
            ClosePopup();
    }

    /// <summary>
    /// The button is a parameter because the field may be cleared during the delay. The entity's
    /// field outlasts the end of the choice, so it can be read afterwards.
    /// </summary>
    private async Task UseBoosterAfterDelay(ItemController item, BoosterButton boosterButton)
    {
        try
        {
            // Input is released on leaving the block, whether the use succeeds, fails or is
            // cancelled.
            using var hold = InputBlocker.Block();
            await Async.Delay(BoosterUseDelaySeconds, DestroyToken);
            item.Board.BoosterActions.UseBooster(boosterButton, _boosterEntity, item);
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            // Cancellation through DestroyToken doesn't get here, because the filter lets it pass.
            // After another failure the use has to be called off, or the board would be left in
            // the middle of it.
            Log.Exception(failure);
            item.Board.BoosterActions.CancelBoosterUseAndUnblockInput();
        }
    }
}
